#include "tour/unreliable_network.h"

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "net/http_agent.h"
#include "rules/errors.h"
#include "server/refusal.h"

using namespace engine;

namespace {

constexpr const char* fault = "the network is unreliable";
// In seconds.
constexpr int longestDelay = 15;  // long enough for the message that the connection is slow
constexpr int silence = 60;       // long enough for the client's timeout

constexpr Error refusals[] = {Error::BadRequest, Error::NotFound,     Error::NotEnoughGold, Error::NotOwned,
                              Error::NotReached, Error::AlreadyTaken, Error::DailyLimit,    Error::NoBattle,
                              Error::OfferOver,  Error::NoSession,    Error::AnotherDevice};

std::function<bool()> after(double seconds) {
  return [end = gameClock().realTime + seconds] { return gameClock().realTime >= end; };
}

bool isToGame(const std::string& address) {
  return address.find("/Game/") != address.npos && !address.ends_with("/Login");
}

// Logs an error if no popup tells the player that the session has ended.
void expectBox(const std::string& error) {
  const auto isTold = [](const Ref<PopupMessage>& box) {
    const std::string text = box->Desc->text();
    return text == Lang::ERROR_MSG(int(Error::NoSession)) || text == Lang::ERROR_MSG(int(Error::AnotherDevice));
  };
  if (error == fault && std::ranges::none_of(findAll<PopupMessage>(), isTold))
    logError("nobody tells the player that the connection is lost");
}

}  // namespace

UnreliableNetwork::UnreliableNetwork(std::uint64_t seed)
    : dice_(seed), listener_(HttpAgent::OnNetworkError.add(expectBox)) {
  exists_ = true;
  http::setNetworkFaults(
      [this](const std::string& address) { return isBad && isToGame(address) ? drawFault() : http::NetworkFault(); });
}

UnreliableNetwork::~UnreliableNetwork() {
  exists_ = false;
  http::setNetworkFaults({});
  HttpAgent::OnNetworkError.remove(listener_);
}

bool UnreliableNetwork::explains(std::string_view logLine) {
  return exists_ && (logLine.find(fault) != logLine.npos || logLine.find(" must wait: ") != logLine.npos);
}

http::NetworkFault UnreliableNetwork::drawFault() {
  const int draw = dice_.between(1, 100);
  if (draw <= 45) return {};
  if (draw <= 70) return {.isDue = after(longestDelay * dice_.fraction())};
  if (draw <= 76) return {.reachesServer = dice_.chance(50), .error = fault, .isDue = after(silence)};
  if (draw <= 88) return {.reachesServer = dice_.chance(50), .error = fault};
  const Error refusal = refusals[dice_.between(0, int(std::size(refusals)) - 1)];
  return {.reachesServer = false, .body = format(R"({{"E": "{0}"}})", int(refusal))};
}

SlowNetwork::SlowNetwork(double seconds) {
  http::setNetworkFaults([seconds](const std::string& address) {
    return isToGame(address) ? http::NetworkFault{.isDue = after(seconds)} : http::NetworkFault();
  });
}

SlowNetwork::~SlowNetwork() { http::setNetworkFaults({}); }
