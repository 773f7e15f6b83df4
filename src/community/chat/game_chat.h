// A line of the world chat. Another player's line can be reported; a review or a weekly reward opens its page.
#pragma once

#include "community/chat/chatting_popup_manager.h"

class GameChat : public engine::Component {
  COMPONENT(GameChat, engine::Component)

  void SetData(const ChattingPopupManager::ChatData& line);

  void OnClickNickname();
  void OnClickChat();
  void OnClickDeclare();
  OPERATIONS(OnClickNickname, OnClickChat, OnClickDeclare)

  engine::Ref<engine::Text> Nickname, Contents, Time;
  GameObject Declare;
  GameObject Lead;  // marks a line that opens a page
  FIELDS(Nickname, Contents, Time, Declare, Lead)

 private:
  bool isOwn() const;
  bool leadsSomewhere() const;
  void offerReport(bool isOffered);

  ChattingPopupManager::ChatData chatData;
};
