// The list of clans, with the player's own at the top, and the form for founding one. From the list's replies the
// client also learns that a master has accepted the player, or removed the player from the clan.
#pragma once

#include <optional>
#include <vector>

#include "community/clan/clan_requests.h"
#include "core/base/game_object.h"

class ClanGuestView : public engine::Component {
  COMPONENT(ClanGuestView, engine::Component)

  // Called by the rows.
  void onClickClan(std::int64_t seq);
  void onClickClanJoin(const ListedClan& clan);
  void onClickInfo(const ListedClan& clan);
  void onClickShowGreeting(const ListedClan& clan);
  void onClickJoinCancel();

  void ClickClanCreate();
  void ClickChangeGreeting();
  void OnChangeInputGreetingMsg();
  OPERATIONS(ClickClanCreate, ClickChangeGreeting, OnChangeInputGreetingMsg)

  engine::Ref<engine::List> ClanListContent;
  GameObject JoinHint, NoClans;
  engine::Ref<engine::Button> ClanCreateButton, GreetingMsgChangeYesButton;
  GameObject GreetingMsg;
  engine::Ref<engine::TextInput> GreetingMsgInput, inputClanName;
  engine::Ref<engine::Text> GreetingTitle, GreetingMsgCount, CreatePrice, CreateHint;
  engine::Ref<engine::Toggle> VisibleToggle;  // on: the master decides about applicants
  FIELDS(ClanListContent, JoinHint, NoClans, ClanCreateButton, GreetingMsgChangeYesButton, GreetingMsg,
         GreetingMsgInput, inputClanName, GreetingTitle, GreetingMsgCount, CreatePrice, CreateHint, VisibleToggle)

  void onCreated() override;
  void onEnabled() override { reload(); }
  void onDisabled() override;

 private:
  void reload();
  void ListChangeHandler();
  void requestPage(std::int64_t behind);
  void addClanList(const ClanList& page);
  void setMyClanData(const std::optional<ListedClan>& own);
  void showClans();
  void showFounding();

  std::vector<ListedClan> clanList;  // in the order of the server's pages
  std::optional<ListedClan> myClan;
  std::optional<std::int64_t> selected;  // seq of the selected clan
};
