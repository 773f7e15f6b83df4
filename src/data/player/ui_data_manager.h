// Loads the texts and the data tables for the login, and keeps a few things that the server told the lobby.
#pragma once

#include <string>

#include "core/base/singleton.h"
#include "engine/base/date.h"
#include "engine/base/event.h"

class UIDataManager : public Singleton<UIDataManager> {
  COMPONENT(UIDataManager, Singleton<UIDataManager>)

  void Init();
  // False when texts or tables are missing without which nobody can log in.
  bool CheckInitSuccess() const { return isInitSuccess; }

  // Tells the server under which name push messages reach the player, once both are known.
  void fcmRegister() const;

  // Unread mail.
  static inline engine::Event<> MessageCountChangeEvent;
  int messageCount() const { return messageCount_; }
  void setMessageCount(int count);
  void messageCame() { setMessageCount(messageCount_ + 1); }

  // The hero that the shop offers today.
  int TodayHeroID = 0;
  int TodayHeroPrice = 0;
  engine::Date TodayHeroExpirationTime;
  void setTodayHero(int id, int price, const std::string& serverTime);

  int SuperBallOpenCount = 0;
  void SetSuperBallOpenCount(int count) { SuperBallOpenCount = count; }

  std::string battleLog = "bl";  // the commands of the last battle

 private:
  bool isInitSuccess = false;
  int messageCount_ = 0;
};
