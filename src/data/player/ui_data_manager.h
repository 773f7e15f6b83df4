// Loads the texts and data tables at login, and stores some data that the server sends for the lobby.
#pragma once

#include <string>

#include "core/base/singleton.h"
#include "engine/base/date.h"
#include "engine/base/event.h"

class UIDataManager : public Singleton<UIDataManager> {
  COMPONENT(UIDataManager, Singleton<UIDataManager>)

  void Init();
  // Whether `Init` has loaded all texts and tables that the login needs.
  bool CheckInitSuccess() const { return isInitSuccess; }

  // Sends the player's nickname and the device's id for push messages to the server, if both are known.
  void fcmRegister() const;

  // The number of unread mails.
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
