// Requests of the events, whose dates are in calendar.cpp, and the gift for a review of the app.
#include <numeric>

#include "events/event_requests.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/battles.h"
#include "server/calendar.h"
#include "server/contains.h"
#include "server/requests.h"

using Call = GameServer::Call;
using engine::Date;
using Place = RecordTypes::Place;
using Words = EventWordCompletionInfo;

namespace {

template <class State>
State& running(const Account& account, int event, std::optional<State>& state) {
  require(state && isRunning(account, event), Error::OfferOver);
  return *state;
}
Words& wordsOf(Account& account) { return running(account, EventList::WORD, account.event_word_completion); }
EventFoolsDay& foolsDayOf(Account& account) { return running(account, EventList::APRIL_FOOL, account.event_fools_day); }

int indexBelow(const Call& call, std::size_t count) {
  const int index = call.number("index");
  require(index >= 0 && index < int(count), Error::BadRequest);
  return index;
}

void exchangePoints(const Call& call, EventWordExchange&) {
  Words& words = wordsOf(call.account());
  const int index = indexBelow(call, Words::EXCHANGE_NEED_POINTS.size());
  words.t_p -= Words::EXCHANGE_NEED_POINTS[std::size_t(index)];
  require(words.t_p >= 0, Error::NotReached);
  ++words.e_c;
  call.account().send(Place::EventWordPoint, rewards::wordExchange(index));
}

void completeWord(const Call& call, EventWordCompletion&) {
  Words& words = wordsOf(call.account());
  const auto& letters = Words::WORD_LETTER_COUNTS;
  const int index = indexBelow(call, letters.size());
  require(!contains(words.w_c_l, index), Error::AlreadyTaken);
  require(words.e_c >= std::accumulate(letters.begin(), letters.begin() + index + 1, 0), Error::NotReached);
  words.w_c_l.push_back(index);
  call.account().send(Place::EventWord, rewards::word(index));
}

void openFoolsBox(const Call& call, EventFoolsDayBox& reply) {
  Account& account = call.account();
  foolsDayOf(account).p_t = int(reply.time = std::chrono::seconds(foolsBoxPause).count());
  require(Date::utcNow() >= account.foolsBoxOpens, Error::NotReached);
  account.foolsBoxOpens = Date::utcNow() + foolsBoxPause;
  const Goods goods = rewards::foolsBox(luckOf(call));
  account.gain(goods, call.game.tables);
  reply.r_gold_1 = goods.gold;
  reply.r_chip_1 = goods.chip;
  reply.r_spray_id_1 = firstOf(goods.spray);
  reply.r_mod_id_1 = firstOf(goods.mod);
  reply.r_item_id_1 = firstOf(goods.item);
}

void sendFoolsGift(const Call& call, EventFoolsDayLulu&) {
  EventFoolsDay& fools = foolsDayOf(call.account());
  require(fools.l_p >= EventFoolsDay::battlesForGift, Error::NotReached);
  require(!std::exchange(fools.l_b, true), Error::AlreadyTaken);
  call.account().send(Place::EventAprilFoolLulu, rewards::foolsGift());
}

void thankForReview(const Call& call, AppReview&) {
  require(std::exchange(call.account().app_review, "ENABLE").empty(), Error::AlreadyTaken);
  call.account().send(Place::EventReview, rewards::review());
}

}  // namespace

void registerEventRequests(GameServer& game) {
  game.answer<EventWordExchange>(exchangePoints);
  game.answer<EventWordCompletion>(completeWord);
  game.answer<EventFoolsDayBox>(openFoolsBox);
  game.answer<EventFoolsDayLulu>(sendFoolsGift);
  game.answer<AppReview>(thankForReview);
}
