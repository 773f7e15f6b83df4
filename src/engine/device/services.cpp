#include "engine/device/services.h"

namespace engine {

namespace {

constexpr const char* notAvailable = "not available";

}  // namespace

void GamesService::signIn(bool, std::function<void(bool, const std::string&)> answer) { answer(false, notAvailable); }
void GamesService::reportScore(const std::string&, std::int64_t) {}
void GamesService::loadScore(const std::string&, std::function<void(std::optional<std::int64_t>)> answer) {
  answer(std::nullopt);
}
void GamesService::showBoard(const std::string&) {}
std::optional<bool> GamesService::isUnlocked(const std::string&) const { return std::nullopt; }
void GamesService::unlock(const std::string&) {}

void SocialLogin::logIn(std::function<void(const std::string&)> answer) { answer(notAvailable); }
void SocialLogin::get(const std::string&, std::function<void(std::optional<std::string>)> answer) {
  answer(std::nullopt);
}
void SocialLogin::invite(const Invitation&) {}

void Analytics::start(std::function<void(bool, const std::string&)> answer) { answer(false, notAvailable); }
void Analytics::send(const std::string&, const std::optional<Parameter>&) {}

void PushMessages::subscribe(std::function<void(const std::string&)>, std::function<void(const Message&)>) {}

Services& services() {
  static Services all;
  return all;
}

}  // namespace engine
