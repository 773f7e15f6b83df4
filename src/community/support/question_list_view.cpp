#include "community/support/question_list_view.h"

#include "community/support/customer_requests.h"
#include "community/support/question_detail_view.h"
#include "core/assets/resources.h"
#include "core/base/time_util.h"
#include "core/ui/plain_text.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"

using namespace engine;
using SubView = QuestionView::SubView;

REGISTER(QuestionListView)

namespace {

constexpr float lastTenth = 0.1f;  // position in the list from which the next page is requested

struct InquiryRow : Component {
  LOCAL_COMPONENT(InquiryRow, Component)

  void SetData(const CustomerList::ListItem& inquiry) {
    using enum QuestionDefine::QuestionState;
    seq = inquiry.seq;
    Title->setText(plainText(inquiry.subject));
    WriteDate->setText(plainText(TimeUtil::localTimeText(inquiry.wr_time)));
    State->object().setActive(inquiry.action_kind != NoCheck);
    State->setSprite(Resources::Load<Sprite>(inquiry.action_kind == answer ? "etc/q_answer" : "etc/q_check"));
  }
  void OnClick() {
    QuestionView::of(*this).pushView(SubView::Detail, QuestionDetailView::BuildInitData(SubView::List, seq));
  }
  OPERATIONS(OnClick)

  Ref<Text> Title, WriteDate;
  Ref<Image> State;
  FIELDS(Title, (WriteDate, "Date"), State)

 private:
  int seq = 0;
};

}  // namespace

void QuestionListView::onCreated() {
  listen(Inquiries->moved, &QuestionListView::ListChangeHandler);
  listen(Inquiries->pulledPastEnd, &QuestionListView::requestNextPage);
}

void QuestionListView::onEnabled() {
  page = 0;
  max_page = 1;
  NotHaveQeustion->setActive(false);
  Inquiries->setRows<InquiryRow>(std::vector<CustomerList::ListItem>());
  Inquiries->setVertical(1);
  requestNextPage();
}

void QuestionListView::ListChangeHandler(Vec2 position) {
  if (!hasFailed && position.y <= lastTenth) requestNextPage();
}

void QuestionListView::requestNextPage() {
  if (page >= max_page || HttpAgent::awaited<CustomerList>()) return;  // called repeatedly while the list scrolls
  CustomerList::Request(page + 1, whileAlive([this](const CustomerList& reply) { pageCame(reply); }));
}

void QuestionListView::pageCame(const CustomerList& reply) {
  hasFailed = !reply.IsSucceed();
  if (hasFailed) return;
  ++page;
  max_page = reply.max_page;
  Inquiries->append(reply.list);
  NotHaveQeustion->setActive(Inquiries->rowCount() == 0);
}

void QuestionListView::OnClickButton() { QuestionView::of(*this).pushView(SubView::Send); }
void QuestionListView::OnClickBackButton() { QuestionView::of(*this).popView(); }
