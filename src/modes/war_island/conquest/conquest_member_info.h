// Shows a member of the party, with buttons for the party's master. There are two forms: a panel (ConquestMemberInfo)
// and a card (ConquestPartyUser).
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_party_manager.h"

// Common base of the panel and the card. It knows its member by nickname alone, so show() must
// have run before a button is used: ask() takes the name from there.
class ConquestMemberDisplay : public engine::Component {
  COMPONENT(ConquestMemberDisplay, engine::Component)

  void OnClickBanish();
  void OnClickDelegate();
  OPERATIONS(OnClickBanish, OnClickDelegate)

  std::vector<engine::Ref<engine::Image>> Face;
  engine::Ref<engine::Text> Nickname, Contribute, Clanname;
  FIELDS(Face, Nickname, Contribute, Clanname)

 protected:
  void show(const ConquestPartyManager::PartyUserData& member);
  // Called after "yes", just before the command goes to the party manager. The panel overrides it
  // to close itself; the card keeps this empty version.
  virtual void confirmed() {}

  std::string shown;  // nickname of the member

 private:
  void ask(const char* titleKey, const char* questionKey, void (ConquestPartyManager::*action)(const std::string&));
};

class ConquestMemberInfo : public ConquestMemberDisplay {
  COMPONENT(ConquestMemberInfo, ConquestMemberDisplay)

  void SetData(const ConquestPartyManager::PartyUserData& member);

  GameObject Banish, Delegate;
  FIELDS_WITH(ConquestMemberDisplay, Banish, Delegate)

  void onCreated() override;
  // Switches its own object off as well, so that the panel doesn't stay marked as active when it
  // is disabled along with its surroundings.
  void onDisabled() override { object().setActive(false); }

 private:
  void followParty();
  void confirmed() override;
};

class ConquestPartyUser : public ConquestMemberDisplay {
  COMPONENT(ConquestPartyUser, ConquestMemberDisplay)

  void SetUser(const ConquestPartyManager::PartyUserData* member);  // nullptr: a free place
  // Also darkens the faces while the buttons are shown, and restores their colour afterwards.
  void ActionPanelActive(bool on);
  void OnClickPanel();
  void OnChat(const std::string& text);
  OPERATIONS(OnClickPanel, OnChat)

  GameObject UserPanel, Master, ChatPanel, ActionPanel, InvitePanel;
  engine::Ref<engine::Image> Ready;
  engine::Ref<engine::Text> ChatText;
  engine::Ref<engine::Material> grayMaterial;
  FIELDS_WITH(ConquestMemberDisplay, UserPanel, Master, ChatPanel, ActionPanel, InvitePanel, Ready, ChatText,
              grayMaterial)
};
