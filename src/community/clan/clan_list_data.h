// A row in the list of clans. Its buttons act on the clan that it shows.
#pragma once

#include "community/clan/clan_requests.h"
#include "core/base/game_object.h"

class ClanGuestView;

class ClanListData : public engine::Component {
  COMPONENT(ClanListData, engine::Component)

  void setData(const ListedClan& clan, bool isSelected);
  static std::string noGreeting(const ListedClan& clan);  // replaces a missing greeting

  void OnClickClan();
  void OnClickJoin();
  void OnClickCancel();
  void OnClickInfo();
  void OnClickGreeting();
  OPERATIONS(OnClickClan, OnClickJoin, OnClickCancel, OnClickInfo, OnClickGreeting)

  GameObject ClanMark;
  engine::Ref<engine::Image> Crest;
  engine::Ref<engine::Text> ClanName, Greeting, Owner, Condition, PersonCount, PersonCountMax;
  GameObject Join, Cancel, Select;
  FIELDS(ClanMark, Crest, ClanName, Greeting, Owner, Condition, PersonCount, PersonCountMax, Join, Cancel, Select)

 private:
  ClanGuestView& view() const;

  ListedClan clanData;
};
