// The page of one clan: its applicants and members, the profile of the selected one, and buttons for what the player
// may do about that person or the clan.
#pragma once

#include <string>
#include <vector>

#include "community/clan/clan_requests.h"
#include "core/base/game_object.h"

class UserBanner;

class ClanInfoView : public engine::Component {
  COMPONENT(ClanInfoView, engine::Component)

  struct InitData {
    std::string clanname;
    FIELDS(clanname)
  };
  static std::string BuildInitData(const std::string& clanname);

  enum class ButtonKind { Secession, Destory, Reject, Approve, Banish, Delegate, JoinCancel, Join };

  void OnClickAction(int button);
  void OnClickJoinCondition();
  OPERATIONS(OnClickAction, OnClickJoinCondition)

  GameObject Page, Profile;
  engine::Ref<engine::Text> SyncText, RepresentHeroText, JoinDateText, LastLoginText;
  engine::Ref<engine::Image> RepresentHero, Crest;
  engine::Ref<UserBanner> UserBannerPanel;
  GameObject WorldLineUpFace, LeagueLineUpFace, DefenceLineUpFace, SummonLineUpFace, ConquestLineUpFace,
      CompetitionLineUpFace;  // the first five children of each row are faces
  engine::Ref<engine::List> ScrollViewContent;
  engine::Ref<engine::Text> MemberCountText, ClanName;
  GameObject Button1, Button2;
  engine::Ref<engine::Button> JoinConditionButton;
  GameObject JoinConditionCheckmark;  // shown if the master decides about applicants
  FIELDS(Page, Profile, SyncText, RepresentHeroText, JoinDateText, LastLoginText, RepresentHero, Crest, UserBannerPanel,
         WorldLineUpFace, LeagueLineUpFace, DefenceLineUpFace, SummonLineUpFace, ConquestLineUpFace,
         CompetitionLineUpFace, ScrollViewContent, MemberCountText, ClanName, Button1, Button2, JoinConditionButton,
         JoinConditionCheckmark)

  void onCreated() override;

 private:
  using MemberData = ClanIntroduce::MemberData;

  void InitAction(const std::string& data);
  void reqClanIntroduce();
  void init(const ClanIntroduce& reply);
  void onClickMember(const std::string& nickname);
  void showPeople();
  void showProfile(const MemberData& person);
  std::vector<ButtonKind> buttonsFor(const std::string& nickname) const;
  void setButton();
  bool isOwnClan() const;
  bool isMaster() const;

  void act(ButtonKind kind, const std::string& nickname);
  template <class Request>
  void leaveAfterAsking(const char* question);
  auto reloading();

  InitData initData;
  IntroducedClan clan;
  std::vector<MemberData> applicants, members;
  std::string selectedMemberName;
};
