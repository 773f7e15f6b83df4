// The panel that slides in beside the conquest's map. Its tabs show the party's box, the records, the buffs, clan
// members to invite, and phrases to send.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"

class AnimatedPanel;
class TabBar;

class ConquestRightPanel : public engine::Component {
  COMPONENT(ConquestRightPanel, engine::Component)

  enum PanelDivision { Box = 0, Record = 1, Buff = 2, Invite = 3, Macro = 4 };

  void Show();
  void Hide();
  void OnClickRight();
  void OnClickTab(int division) { OnClickDivisionButton(PanelDivision(division), true); }
  void OnClickDivisionButton(PanelDivision division, bool isShow);
  void OnClickBox();  // removes the lock from its picture
  OPERATIONS(Hide, OnClickRight, OnClickTab, OnClickBox)

  engine::Ref<AnimatedPanel> Sheet;
  engine::Ref<TabBar> Tabs;
  engine::Ref<engine::Text> Title, PartyBuff3, PartyBuff4, PartyBuff5;
  engine::Ref<engine::Image> BoxImage;
  std::vector<engine::Ref<engine::Sprite>> BoxSprite;  // pictures of the boxes; the first one belongs to reward 1
  GameObject BoxLock, RecordPrototype, RecordScrollContent, MacroPrototype, MacroScrollContent;
  GameObject InvitePrototype, InviteScrollContent, InviteNoClan, InviteNobody;
  FIELDS(Sheet, Tabs, Title, PartyBuff3, PartyBuff4, PartyBuff5, BoxImage, BoxSprite, BoxLock, RecordPrototype,
         RecordScrollContent, MacroPrototype, MacroScrollContent, InvitePrototype, InviteScrollContent, InviteNoClan,
         InviteNobody)

  void onCreated() override;
  void onEnabled() override;

 private:
  void setMacro();
  void setUserData();
  void OnChangeClanMember(const std::string& nickname, bool connect);
  void showGuests();
  void OnAddRecordData(const ConquestGameManager::Record& record);

  std::set<std::string> guests;  // clan members who are online
};

class ConquestRecord : public engine::Component {
  COMPONENT(ConquestRecord, engine::Component)

  void SetData(int id, bool isWin, const std::string& nickname, engine::Date time);

  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Text> Title, Stage, Result, Nickname, Time;
  FIELDS(Icon, Title, Stage, Result, Nickname, Time)
};
