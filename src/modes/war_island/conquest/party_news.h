// Queue of the party's news: members who leave, invitations, stars for a battle that the player has left, and phrases
// and signals that he can't see on the conquest's map. A PartyToast shows them in battle and at the top of the lobby.
// They wait during tutorials, cut-scenes and power saving, while a scene loads, and on the result screen.
#pragma once

#include <deque>
#include <string>

#include "core/base/singleton.h"

class ChattingAlarm;

class PartyNews : public Singleton<PartyNews> {
  COMPONENT(PartyNews, Singleton<PartyNews>)

  void tell(const std::string& text);  // ignored if the same text is waiting already
  const std::string* next();           // nullptr if no text is waiting
  void forgetNext();
  void clear() { waiting.clear(); }

 private:
  struct Words {
    std::string text;
    double since;  // real time, in seconds
  };
  std::deque<Words> waiting;  // oldest first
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
