// Requests of the customer support. Inquiries are stored in the database, where the server's operator can read them. If
// there is no answer after a minute, the player is shown a standard answer by the librarian.
#include "community/support/customer_requests.h"
#include "engine/base/utf16.h"
#include "rules/errors.h"
#include "server/calendar.h"
#include "server/community/community_requests.h"
#include "server/game_server.h"
#include "server/letters.h"

using namespace engine;
using Call = GameServer::Call;

namespace {

constexpr int inquiriesOfAPage = 10;
constexpr std::size_t longestInquiry = 10'000;  // characters of the whole record as JSON
constexpr std::chrono::minutes timeToAnswer(1);

using Inquiries = std::vector<CustomerContent>;  // of one player, numbered from 1

CustomerContent inquiryIn(const Call& call) {
  using Sort = QuestionDefine::QuestionSort;
  CustomerContent inquiry;
  inquiry.nickname = call.nickname();
  inquiry.subject = call.text("subject");
  inquiry.contents = call.text("contents");
  inquiry.kind = Sort(call.number("kind"));
  inquiry.model = call.text("model");
  inquiry.os_info = call.text("os_info");
  inquiry.run_time = call.text("run_time");
  inquiry.wr_time = serverTime(Date::utcNow());
  inquiry.action_kind = QuestionDefine::QuestionState::NoCheck;
  require(!inquiry.subject.empty() && !inquiry.contents.empty(), Error::BadRequest);
  require(utf16Length(toJson(inquiry)) <= longestInquiry, Error::BadRequest);
  require(inquiry.kind >= Sort::Account && inquiry.kind <= Sort::Etc, Error::BadRequest);
  return inquiry;
}

Inquiries withAnswers(const Call& call, Inquiries all) {
  for (CustomerContent& inquiry : all) {
    const Date due = parseDate(inquiry.wr_time, Zone::Utc).value_or(Date()) + timeToAnswer;
    if (!inquiry.list.empty() || Date::utcNow() < due) continue;
    inquiry.list.push_back({1, inLanguageOf(call.account(), call.game.tables.words.answerToInquiry), serverTime(due)});
    inquiry.action_kind = QuestionDefine::QuestionState::answer;
  }
  return all;
}

}  // namespace

void registerSupportRequests(GameServer& game) {
  const auto store = std::make_shared<Store<Inquiries>>(game.database, "inquiries");
  game.beforeErasing.push_back([store](const std::string& nickname) { store->erase(nickname); });
  const auto inquiriesOf = [store](const Call& call) {
    const Inquiries* const stored = store->find(call.nickname());
    return stored ? *stored : Inquiries();
  };

  game.answer<CustomerWrite>([store, inquiriesOf](const Call& call, CustomerWrite&) {
    Inquiries all = inquiriesOf(call);
    all.push_back(inquiryIn(call));
    all.back().seq = int(all.size());
    store->save(call.nickname(), all);
  });
  // Lists one page of the player's inquiries, the newest first.
  game.answer<CustomerList>([inquiriesOf](const Call& call, CustomerList& reply) {
    const Inquiries all = withAnswers(call, inquiriesOf(call));
    const int count = int(all.size());
    reply.max_page = std::max(1, (count + inquiriesOfAPage - 1) / inquiriesOfAPage);
    for (auto inquiry = all.rbegin(); inquiry != all.rend(); ++inquiry)
      if ((count - inquiry->seq) / inquiriesOfAPage + 1 == call.number("page"))
        reply.list.push_back({inquiry->seq, inquiry->subject, inquiry->wr_time, inquiry->action_kind});
  });
  game.answer<CustomerContent>([inquiriesOf](const Call& call, CustomerContent& reply) {
    const Inquiries all = withAnswers(call, inquiriesOf(call));
    const auto inquiry = std::ranges::find(all, call.number("seq"), &CustomerContent::seq);
    require(inquiry != all.end(), Error::NotFound);
    reply = *inquiry;
  });
}
