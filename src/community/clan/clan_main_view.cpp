#include "community/clan/clan_main_view.h"

#include "app/game_master.h"
#include "community/clan/clan_crest.h"
#include "community/clan/clan_info_view.h"
#include "community/clan/clan_mission_script.h"
#include "community/clan/clan_person_row.h"
#include "core/base/capped_sum.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "core/ui/tab_bar.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/ui/gauge.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "lobby/main_views.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "rewards/popup_reward.h"
#include "rules/clans.h"
#include "rules/errors.h"
#include "tutorial/guides.h"

using namespace engine;

REGISTER(ClanGoalTile)
REGISTER(ClanMainView)

namespace {

std::string remark(const char* key) { return format("({0})", Lang::MSG(key)); }

bool isAttendanceComplete(const OwnClan& clan) { return clan.a_c >= clan::attendanceGoal; }

bool isMissionComplete(const OwnClan& clan) {
  const auto mission = ClanMissionScript::GET(clan.mission_id);
  return mission && clan.mission_count >= mission->GetClanMissionCount();
}

void openReward(PopupReward::OpenType type, PopupReward::ResourceType resource, int amount,
                const std::function<void()>& whenClosed) {
  PopupReward::OPEN({}, type, false, "", {PopupRewardItem::GET_REWARD(resource, amount)}, whenClosed);
}

// Whether the request succeeded. If it was refused because the player isn't a member any more, ends the membership.
bool isGranted(const HttpHandler& reply) {
  if (reply.E == codeOf(Error::NotInClan)) ClanData::Instance()->endMembership();
  return reply.IsSucceed();
}

}  // namespace

void ClanGoalTile::SetData(const Goal& goal) {
  Icon->setMaterial(goal.isTaken ? grayColor : nullptr);
  Text1->setText(goal.text1);
  Text2->setText(goal.text2);
  Progress->setFill(goal.needed > 0 ? float(goal.count) / float(goal.needed) : 0);
  Complete->setActive(goal.isMarked);
}

void ClanMainView::onCreated() {
  heroLineupController->SetData(LineupManager::FRIENDLY);
  listen(ClanData::OnChangeClanMember, &ClanMainView::OnChangeMemberList);
  listen(ClanData::OnChangeStateEvent, &ClanMainView::ClanChangeState);
}

void ClanMainView::onEnabled() {
  const ClanData& own = *ClanData::Instance();
  if (own.state != ClanData::Join) return void(start(leave()));
  ClanName->setText(plainText(own.clan_name));
  Crest->setSprite(crestOf(own.clan_name));
  ClanInfoMark->setActive(own.joinWaitCount > 0);
  Panels->select(0);
  clan.reset();
  memberinfoList.clear();
  const std::string chosen = selectedMember;
  challenge(nullptr);
  selectedMember = chosen;  // keeps the opponent for a friendly battle while the player changes the line-up
  showGoals();
  reqClanInfo();
}

void ClanMainView::onDisabled() {
  if (const Ref<ClanData> own = ClanData::Instance()) own->ExistNewChat = false;
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (!views || views->NowView() != View::main) return;
  selectedMember.clear();  // the player's next visit starts without an opponent
  // The lobby has opened while this view still faded out, so it shows a mark for lines that the player has read here.
  if (const Ref<MainViews> lobby = findFirst<MainViews>()) lobby->showLocksAndMarks();
}

void ClanMainView::reqClanInfo() {
  ClanInfo::Request(whileAlive([this](const ClanInfo& reply) {
    if (isGranted(reply) && reply.my_clan) show(reply);
  }));
}

void ClanMainView::show(const ClanInfo& reply) {
  clan = reply.my_clan;
  ClanName->setText(plainText(clan->name));
  setMembers(reply.user_list);
  const auto opponent = std::ranges::find(reply.user_list, selectedMember, &ClanInfo::ClanUserName::nickname);
  challenge(opponent == reply.user_list.end() ? nullptr : &*opponent);
  showGoals();
  if (!std::exchange(ClanData::Instance()->IsAddNotice, true)) addNotices();
}

// Leaves the view when the membership ends.
void ClanMainView::ClanChangeState(ClanData::State state) {
  if (state != ClanData::Join) start(leave());
}

Sequence ClanMainView::leave() {
  const Ref<UIViewManager> views = UIViewManager::Instance();
  co_await until([=] { return !views->IsChangingView(); });
  views->GoView(View::clan_guest);
}

void ClanMainView::ClickInfo() {
  UIViewManager::Instance()->PushView(View::clan_info, ClanInfoView::BuildInitData(ClanData::Instance()->clan_name));
}

void ClanMainView::ClickList() { UIViewManager::Instance()->PushView(View::clan_guest); }

void ClanMainView::OnclickSituationConquest() { guide(Tutorial::GUIDE_CONQUEST_COMPETITION); }

// ---- Members

void ClanMainView::setMembers(const std::vector<ClanInfo::ClanUserName>& all) {
  memberinfoList.clear();
  for (const ClanInfo::ClanUserName& member : all) {
    const bool isThere = member.nickname == UserData::Instance()->Nickname ||
                         std::ranges::count(ClanData::Instance()->connect_member_list, member.nickname) > 0;
    if (member.nickname == clan->master_nickname)
      memberinfoList.insert(memberinfoList.begin(), {member, ZQColor::YELLOW});
    else
      memberinfoList.push_back({member, isThere ? ZQColor::NORMAL : ZQColor::NORMAL_DARK});
  }
  showMembers();
}

void ClanMainView::showMembers() {
  std::vector<ClanPersonRow::Person> rows;
  for (const Member& member : memberinfoList) {
    const std::string& name = member.info.nickname;
    rows.push_back(
        {name, member.color, name == clan->master_nickname ? "CLAN_MASTER" : "", name == selectedMember,
         [this, info = member.info] { challenge(info.nickname == UserData::Instance()->Nickname ? nullptr : &info); }});
  }
  MemberListContent->setRows<ClanPersonRow>(std::move(rows));
}

void ClanMainView::OnChangeMemberList(const std::string& nickname, bool connected) {
  const auto isSame = [&](const Member& one) { return one.info.nickname == nickname; };
  if (connected && !memberinfoList.empty() && std::ranges::none_of(memberinfoList, isSame)) return reqClanInfo();
  for (Member& member : memberinfoList)
    if (member.info.nickname == nickname) member.color = connected ? ZQColor::NORMAL : ZQColor::NORMAL_DARK;
  showMembers();
}

// Prepares a friendly battle against the member; nullptr hides the panel that starts it.
void ClanMainView::challenge(const ClanInfo::ClanUserName* member) {
  selectedMember = member ? member->nickname : "";
  heroLineupController->object().setActive(member != nullptr);
  heroLineupControllerClose->setActive(member != nullptr);
  showMembers();
  if (!member) return;
  GameMaster::Instance()->friendlyEnemyName = member->nickname;
  heroLineupController->SetEnemyClanFriendly(member->l_friendly, member->s_friendly);
  Opponent->setText(format(Lang::MSG("CLAN_FRIENDLY_AGAINST"), plainText(member->nickname)));
}

// ---- Attendance and mission

void ClanMainView::showGoals() {
  for (const Ref<ClanGoalTile>& tile : {SituationAttendance, SituationClanMission}) tile->SetData({});
  if (!clan) return;
  setClanAttendace();
  setClanMission();
}

void ClanMainView::setClanAttendace() {
  ClanGoalTile::Goal goal{Lang::MSG("ATTENDANCE"), remark("COMPLETED"), clan->a_c, clan::attendanceGoal};
  goal.isTaken = clan->a_c_r;
  goal.isMarked = !goal.isTaken && (isAttendanceComplete(*clan) || !clan->u_a_c);
  if (!goal.isTaken && !isAttendanceComplete(*clan)) {
    goal.text1 = format("{0}/{1}", goal.count, goal.needed);
    goal.text2 = remark(clan->u_a_c ? "ATTENDANCE_COMPLELTE" : "ATTENDANCE_POSSIBLE");
  }
  SituationAttendance->SetData(goal);
}

void ClanMainView::setClanMission() {
  const auto mission = ClanMissionScript::GET(clan->mission_id);
  if (!mission) return;
  ClanGoalTile::Goal goal{mission->name, remark("COMPLETED"), clan->mission_count, mission->GetClanMissionCount()};
  goal.isTaken = clan->m_r;
  goal.isMarked = !goal.isTaken && isMissionComplete(*clan);
  if (!goal.isMarked) {
    goal.text1 = format("{0} {1}", mission->name, Lang::MSG("PARTY_IN"));
    goal.text2 = format("{0}/{1}", goal.count, goal.needed);
  }
  SituationClanMission->SetData(goal);
}

void ClanMainView::addNotices() const {
  ClanData& own = *ClanData::Instance();
  if (!clan->a_c_r && !clan->u_a_c && !isAttendanceComplete(*clan))
    own.AddNoticeChat(Lang::MSG("CLAN_NOTICE_ATTENDANCE"));
  const auto mission = ClanMissionScript::GET(clan->mission_id);
  if (mission && !clan->m_r && !isMissionComplete(*clan))
    own.AddNoticeChat(format(Lang::MSG("CLAN_NOTICE_MISSION"), mission->name));
}

// Checks first whether a new day has begun while the view was open: players can attend once a day.
void ClanMainView::OnclickSituationAttendance() {
  if (!clan || !TopPanel::Instance->CheckStandardTime(true) || clan->a_c_r) return;
  if (!clan->u_a_c)
    return ClanAttendance::Request(whileAlive([this](const ClanAttendance& reply) {
      if (!isGranted(reply)) return;
      clan->a_c = cappedSum(clan->a_c, 1);
      clan->u_a_c = true;
      showGoals();
    }));
  if (!isAttendanceComplete(*clan)) return void(PopupMessage::MSG_WARNING({}, Lang::MSG("CLAN_ATTENDANCE_ERROR")));
  ClanAttendanceReward::Request(whileAlive([this](const ClanAttendanceReward& reply) {
    const auto taken = [this] {
      clan->a_c_r = true;
      showGoals();
    };
    if (isGranted(reply))
      openReward(PopupReward::OpenType::clan_attendance, PopupReward::ResourceType::Gold, reply.r_gold,
                 whileAlive(taken));
  }));
}

void ClanMainView::OnClickSituationClanMission() {
  if (!clan || !TopPanel::Instance->CheckStandardTime(true) || clan->m_r || !isMissionComplete(*clan)) return;
  ClanMissionReward::Request(clan->mission_id, whileAlive([this](const ClanMissionReward& reply) {
                               const auto taken = [this] {
                                 clan->m_r = true;
                                 showGoals();
                               };
                               if (isGranted(reply))
                                 openReward(PopupReward::OpenType::clan_mission, PopupReward::ResourceType::BallSuper,
                                            reply.r_ball_super, whileAlive(taken));
                             }));
}
