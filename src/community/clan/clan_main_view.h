// The main view of a clan for its members: attendance and mission, the members, and friendly battles against them. The
// chat beside it is a separate component.
#pragma once

#include <string>
#include <vector>

#include "community/clan/clan_data.h"
#include "community/clan/clan_requests.h"
#include "core/base/game_object.h"
#include "core/ui/zq_color.h"

class HeroLineupController;
class TabBar;

// Tile for a common goal of the members, with a reward.
class ClanGoalTile : public engine::Component {
  COMPONENT(ClanGoalTile, engine::Component)

  struct Goal {
    std::string text1, text2;
    int count = 0, needed = 0;
    bool isMarked = false;  // the player can attend, or claim the reward
    bool isTaken = false;
  };
  void SetData(const Goal& goal);

  engine::Ref<engine::Material> grayColor;
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Text> Text1, Text2;
  engine::Ref<engine::Gauge> Progress;
  GameObject Complete;
  FIELDS(grayColor, Icon, Text1, Text2, Progress, Complete)
};

class ClanMainView : public engine::Component {
  COMPONENT(ClanMainView, engine::Component)

  void ClickInfo();
  void ClickList();
  void OnclickSituationAttendance();
  void OnClickSituationClanMission();
  void OnclickSituationConquest();
  void OnclickSituationCompetition() { OnclickSituationConquest(); }
  void OnClickCloseLineup() { challenge(nullptr); }
  OPERATIONS(ClickInfo, ClickList, OnclickSituationAttendance, OnClickSituationClanMission, OnclickSituationConquest,
             OnclickSituationCompetition, OnClickCloseLineup)

  engine::Ref<engine::Text> ClanName, Opponent;
  engine::Ref<engine::Image> Crest;
  engine::Ref<TabBar> Panels;  // the clan's goals, the members, and the phrases
  engine::Ref<ClanGoalTile> SituationAttendance, SituationClanMission;
  engine::Ref<engine::List> MemberListContent;
  GameObject ClanInfoMark, heroLineupControllerClose;
  engine::Ref<HeroLineupController> heroLineupController;
  FIELDS(ClanName, Opponent, Crest, Panels, SituationAttendance, SituationClanMission, MemberListContent, ClanInfoMark,
         heroLineupControllerClose, (heroLineupController, "HeroLineupController"))

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;

 private:
  struct Member {
    ClanInfo::ClanUserName info;
    ZQColor::Color color;
  };

  void reqClanInfo();
  void show(const ClanInfo& reply);
  void ClanChangeState(ClanData::State state);
  engine::Sequence leave();

  void setMembers(const std::vector<ClanInfo::ClanUserName>& all);
  void showMembers();
  void OnChangeMemberList(const std::string& nickname, bool connected);
  void challenge(const ClanInfo::ClanUserName* member);

  void showGoals();
  void setClanAttendace();
  void setClanMission();
  void addNotices() const;

  std::optional<OwnClan> clan;  // nullopt until the reply has arrived
  std::vector<Member> memberinfoList;
  std::string selectedMember;
};
