#include "community/support/question_faq_view.h"

#include "community/support/faq_script.h"
#include "community/support/question_detail_view.h"
#include "engine/scene/world.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

using namespace engine;
using SubView = QuestionView::SubView;

REGISTER(QuestionFAQView)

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

}  // namespace

void QuestionFAQView::onCreated() {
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

void QuestionFAQView::choose(int position) {
  if (std::exchange(toggleIndex, position) == position) return;
  std::vector<TableRow<FAQScript>> entries = FAQScript::GET_LIST();
  std::erase_if(entries, [position](const TableRow<FAQScript>& entry) { return entry->kind != position + 1; });
  ItemContent->setRows<FAQRow>(entries);
  ItemContent->setVertical(1);
}

void QuestionFAQView::OnClickListButton() { QuestionView::of(*this).pushView(SubView::List); }
void QuestionFAQView::OnClickSendViewButton() { QuestionView::of(*this).pushView(SubView::Send); }
