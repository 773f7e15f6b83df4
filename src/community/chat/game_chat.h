// A line of the world chat. Another player's can be reported; a review and a weekly reward lead to their pages.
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
  GameObject Lead;  // shows that the line leads somewhere
  FIELDS(Nickname, Contents, Time, Declare, Lead)

 private:
  bool isOwn() const;
  bool leadsSomewhere() const;
  void offerReport(bool isOffered);

  ChattingPopupManager::ChatData chatData;
};
