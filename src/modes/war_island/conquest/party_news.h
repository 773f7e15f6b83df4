// What friends say and signal while the player can't see the conquest's map, and who is invited or leaves. A PartyToast
// tells it, in battle and on the lobby's upper edge; what comes during a cut-scene, a loading or on the result page
// waits for that.
#pragma once

#include <deque>
#include <string>

#include "core/base/singleton.h"

class ChattingAlarm;

class PartyNews : public Singleton<PartyNews> {
  COMPONENT(PartyNews, Singleton<PartyNews>)

  void tell(const std::string& text);  // once, however often it is said before it has been seen
  const std::string* next();           // none when nothing is new
  void forgetNext();
  void clear() { waiting.clear(); }

 private:
  struct Words {
    std::string text;
    double since;  // real time, in seconds
  };
  std::deque<Words> waiting;  // the oldest first
};

class PartyToast : public engine::Component {
  COMPONENT(PartyToast, engine::Component)

  engine::Ref<ChattingAlarm> Toast;
  FIELDS(Toast)

  void onFrame() override;
  void onDisabled() override { hide(); }

 private:
  void hide();

  float seenFor = 0;  // seconds
};
