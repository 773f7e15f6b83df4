// A place in the party: a member's card, or the button that invites the next member.
#pragma once

#include <optional>

#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_party_manager.h"

class ConquestGameUser : public engine::Component {
  COMPONENT(ConquestGameUser, engine::Component)

  enum UserState { None = 0, Master = 1, Normal = 2, Ready = 3, BadConnect = 4 };

  // `member`: nullptr for a free place, which is visible only if `isPlus` is set.
  void SetData(const ConquestPartyManager::PartyUserData* member, bool isPlus);
  bool shows(const std::string& nickname) const { return userData && userData->nickname == nickname; }
  void OnReciveMacro(int macroId);

  int index = 0;
  GameObject IconMaster, IconError, IconPlus, IconReady, ReadyPanel, MacroPanel;
  engine::Ref<engine::Graphic> IconBorder;
  engine::Ref<engine::Text> IconNumber, UserName, UserContribute, MacroText, ReadyCount;
  FIELDS(index, IconMaster, IconError, IconPlus, IconReady, ReadyPanel, MacroPanel, IconBorder, IconNumber, UserName,
         UserContribute, MacroText, ReadyCount)

  void onCreated() override;
  void onDisabled() override { hideMacro(); }

 private:
  bool isOwn() const;
  UserState state() const;
  void setIcon();
  void OnChangeNoAction(int time, bool isOn);
  void hideMacro();

  std::optional<ConquestPartyManager::PartyUserData> userData;
};
