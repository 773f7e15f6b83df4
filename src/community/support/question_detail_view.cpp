#include "community/support/question_detail_view.h"

#include <sstream>

#include "community/support/customer_requests.h"
#include "community/support/faq_script.h"
#include "core/base/time_util.h"
#include "core/ui/plain_text.h"
#include "core/ui/ui_view.h"
#include "engine/data/json.h"
#include "engine/scene/world.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(QuestionDetailView)

namespace {

constexpr int linesOfALetter = 60;

void clearRows(const SceneObject& area) {
  while (area.childCount() > 1) destroy(area.child(1));
}

void addRow(const GameObject& area, const std::string& text) {
  const GameObject row = copy(area->child(0), area);
  row->findByName("Text")->get<Text>()->setText(text);
  row->setActive(true);
}

}  // namespace

std::string QuestionDetailView::BuildInitData(QuestionView::SubView view, int seq) {
  return toJson(InitData{view, seq}, {.names = true});
}

void QuestionDetailView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
}

void QuestionDetailView::InitAction(const std::string& data) {
  InitData init;
  if (fromJson(data, init)) return;
  clearRows(*Reply);
  clearRows(*FAQ);
  for (const Ref<Text>& label : {Subject, WriteDate, Contents}) label->setText("");
  const bool isEntry = init.view == QuestionView::SubView::FAQ;
  FAQ->setActive(isEntry);
  Inquiry->setActive(!isEntry);
  Sheet->setVertical(1);
  if (isEntry) return showEntry(init.seq);
  CustomerContent::Request(init.seq, whileAlive([this](const CustomerContent& reply) {
                             if (reply.IsSucceed()) showInquiry(reply);
                           }));
}

void QuestionDetailView::showEntry(int id) {
  const TableRow<FAQScript> entry = FAQScript::GET(id);
  if (!entry) return;
  Subject->setText(entry->title);
  std::istringstream lines(entry->description);
  for (std::string line; std::getline(lines, line);) {
    std::erase(line, '\r');
    addRow(FAQ, line.empty() ? " " : line);
  }
}

void QuestionDetailView::showInquiry(const CustomerContent& inquiry) {
  Subject->setText(plainText(inquiry.subject));
  WriteDate->setText(plainText(TimeUtil::localTimeText(inquiry.wr_time)));
  Contents->setText(plainText(inquiry.contents, linesOfALetter));
  for (const CustomerContent::ListItem& answer : inquiry.list)
    addRow(Reply, plainText(answer.contents, linesOfALetter));
}
