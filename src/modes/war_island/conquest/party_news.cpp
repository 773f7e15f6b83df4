#include "modes/war_island/conquest/party_news.h"

#include <algorithm>

#include "community/chat/chatting_alarm.h"
#include "core/base/interruptions.h"
#include "engine/scene/clock.h"

using namespace engine;

REGISTER(PartyNews)
REGISTER(PartyToast)

namespace {

// Durations in seconds.
constexpr float showTime = 3;
constexpr float readTime = 1.5f;  // a text that is interrupted later than that isn't shown again
constexpr double newsTime = 60;

}  // namespace

void PartyNews::tell(const std::string& text) {
  if (std::ranges::find(waiting, text, &Words::text) == waiting.end()) waiting.push_back({text, gameClock().realTime});
}

const std::string* PartyNews::next() {
  std::erase_if(waiting, [](const Words& words) { return gameClock().realTime - words.since > newsTime; });
  return waiting.empty() ? nullptr : &waiting.front().text;
}

// The queue may have been cleared while its first text was shown.
void PartyNews::forgetNext() {
  if (!waiting.empty()) waiting.pop_front();
}

void PartyToast::onFrame() {
  if (!mayInterrupt(Interruption::Announcement)) return hide();
  if (Toast->object().active() && (seenFor += gameClock().realFrameTime) < showTime) return;
  hide();
  const std::string* const words = PartyNews::Instance()->next();
  if (!words) return;
  seenFor = 0;
  Toast->object().setActive(true);
  Toast->SetText(*words);
}

void PartyToast::hide() {
  if (!Toast || !Toast->object().active()) return;
  Toast->object().setActive(false);
  if (const Ref<PartyNews> news = PartyNews::Instance(); news && seenFor >= readTime) news->forgetNext();
}
