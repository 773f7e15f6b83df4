// The FAQ's view: a list of questions for each category.
#include <vector>

#include "community/support/faq_script.h"
#include "community/support/question_detail_view.h"
#include "core/base/game_object.h"
#include "engine/scene/world.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

using namespace engine;
using SubView = QuestionView::SubView;

namespace {

struct FAQRow : Component {
  LOCAL_COMPONENT(FAQRow, Component)

  void SetData(const TableRow<FAQScript>& entry) {
    id = entry->id;
    Title->setText(entry->title);
  }
  void OnClick() {
    QuestionView::of(*this).pushView(SubView::Detail, QuestionDetailView::BuildInitData(SubView::FAQ, id));
  }
  OPERATIONS(OnClick)

  Ref<Text> Title;
  FIELDS(Title)

 private:
  int id = 0;
};

class QuestionFAQView : public Component {
  LOCAL_COMPONENT(QuestionFAQView, Component)

  GameObject MenuGroup, MenuItem;
  Ref<List> ItemContent;
  FIELDS(MenuGroup, MenuItem, ItemContent)

  void onCreated() override {
    for (int position = 0; const std::string& name : FAQScript::GET_KIND_NAMES()) {
      const GameObject item = copy(MenuItem, MenuGroup);
      item->name = "Kind" + std::to_string(position + 1);
      item->getInChildren<Text>()->setText(name);
      item->setActive(true);
      const Ref<Toggle> toggle = item->get<Toggle>();
      toggle->changed.add([this, position](bool on) {
        if (on) choose(position);
      });
      if (position++ == 0) toggle->setOn(true);
    }
  }

  void choose(int position) {
    if (std::exchange(toggleIndex, position) == position) return;
    std::vector<TableRow<FAQScript>> entries = FAQScript::GET_LIST();
    std::erase_if(entries, [position](const TableRow<FAQScript>& entry) { return entry->kind != position + 1; });
    ItemContent->setRows<FAQRow>(entries);
    ItemContent->setVertical(1);
  }

  void OnClickListButton() { QuestionView::of(*this).pushView(SubView::List); }
  void OnClickSendViewButton() { QuestionView::of(*this).pushView(SubView::Send); }
  OPERATIONS(OnClickListButton, OnClickSendViewButton)

  int toggleIndex = -1;
};

}  // namespace
