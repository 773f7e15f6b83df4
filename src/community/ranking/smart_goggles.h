// The player's record card: battles, wins, defeated enemies and fallen heroes in each mode since the account was
// created. Beside it are the leaderboards of the games service.
#pragma once

#include <string>

#include "core/base/game_object.h"

class UserBanner;

class SmartGoggles : public engine::Component {
  COMPONENT(SmartGoggles, engine::Component)

  static constexpr const char* path = "/UI/PopCanvas/SmartGoggles";
  static void SHOW();
  void OnClickBack();

  GameObject GooglePlayLeaderBoardButton, Sections;
  engine::Ref<UserBanner> banner;
  FIELDS(GooglePlayLeaderBoardButton, Sections, (banner, "UserBanner"))

  void onEnabled() override;

 private:
  // round: replaces the wins, unless it is -1.
  void setText(const char* section, const std::string& title, int played, int wins, int kills, int deaths,
               int round = -1) const;
};

class SmartGogglesLeaderboard : public engine::Component {
  COMPONENT(SmartGogglesLeaderboard, engine::Component)

  void OnToggle();
  void OnClickOn();
  void OnClickOff();
  void Close() { object().setActive(false); }
  OPERATIONS(OnToggle, OnClickOn, OnClickOff, Close)

  engine::Ref<engine::Animator> animator;
  GameObject ScrollViewContent, Prototype;
  FIELDS(animator, ScrollViewContent, Prototype)

  void onCreated() override;

 private:
  void FreeLock() { isLock = false; }

  bool isLock = false;  // true while the panel opens or closes
};
