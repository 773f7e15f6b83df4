#include "community/clan/clan_info_view.h"

#include "community/clan/clan_crest.h"
#include "community/clan/clan_data.h"
#include "community/clan/clan_joining.h"
#include "community/clan/clan_person_row.h"
#include "core/base/time_util.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "core/ui/prefer_no.h"
#include "data/player/lineup_manager.h"
#include "data/player/user_data.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/data/json.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "lobby/ui_view_manager.h"
#include "lobby/user_banner.h"

using namespace engine;

REGISTER(ClanInfoView)

namespace {

using Ids = std::vector<int>;
using People = std::vector<ClanIntroduce::MemberData>;

// Keys of the buttons' texts; index: ButtonKind.
constexpr std::array labels{"Seceesion", "ClanDestroy", "Reject",      "Approve",
                            "BANISH",    "DELEGATE",    "JOIN_CANCEL", "PartIn"};

const std::string& player() { return UserData::Instance()->Nickname; }

const ClanIntroduce::MemberData* findIn(const People& people, const std::string& nickname) {
  const auto found = std::ranges::find(people, nickname, &ClanIntroduce::MemberData::nickname);
  return found == people.end() ? nullptr : &*found;
}

void setFace(const GameObject& row, Ids heroes, Ids skins) {
  heroes.resize(LineupManager::MEMBEM_MAX);
  skins.resize(heroes.size());
  for (std::size_t i = 0; i < heroes.size(); ++i)
    row->child(int(i))->get<Image>()->setSprite(HeroFace::GET_FACE_SPRITE(HeroFace::keyOf(heroes[i], skins[i])));
}

void ask(const std::string& question, const std::function<void()>& yes) {
  preferNo(PopupMessage::QUESTION({}, "", question, "", true, yes));
}

std::string questionAbout(const char* key, const std::string& nickname) {
  return format(Lang::MSG(key), ZQColor::SetColorHtml(ZQColor::YELLOW, plainText(nickname)),
                Lang::ToHangleConsonant3(nickname));
}

}  // namespace

std::string ClanInfoView::BuildInitData(const std::string& clanname) { return toJson(InitData{clanname}); }

void ClanInfoView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
}

// Hides the page until the clan's data has arrived, as it still shows the previous clan.
void ClanInfoView::InitAction(const std::string& data) {
  Page->setActive(false);
  ScrollViewContent->setVertical(1);
  if (!data.empty() && !fromJson(data, initData)) reqClanIntroduce();
}

void ClanInfoView::reqClanIntroduce() {
  ClanIntroduce::Request(initData.clanname, whileAlive([this](const ClanIntroduce& reply) {
                           if (reply.IsSucceed() && reply.clan) init(reply);
                         }));
}

bool ClanInfoView::isOwnClan() const { return clan.name == ClanData::Instance()->clan_name; }
bool ClanInfoView::isMaster() const { return isOwnClan() && clan.master_nickname == player(); }

// ---- Showing

void ClanInfoView::init(const ClanIntroduce& reply) {
  clan = *reply.clan;
  applicants = reply.wait_user_list;
  members = reply.user_list;
  Page->setActive(true);
  Crest->setSprite(crestOf(clan.name));
  ClanName->setText(plainText(clan.name));
  MemberCountText->setText(format("{0} / {1}", clan.user_count, ClanData::CLAN_JOIN_COUNT_MAX));
  JoinConditionCheckmark->setActive(!clan.visible);
  JoinConditionButton->setInteractable(isMaster());
  onClickMember(isOwnClan() ? player() : clan.master_nickname);
}

void ClanInfoView::onClickMember(const std::string& nickname) {
  selectedMemberName = nickname;
  const MemberData* const applicant = findIn(applicants, nickname);
  const MemberData* const person = applicant ? applicant : findIn(members, nickname);
  Profile->setActive(person != nullptr);
  if (person) showProfile(*person);
  showPeople();
  setButton();
}

void ClanInfoView::showPeople() {
  std::vector<ClanPersonRow::Person> rows;
  const auto add = [&](const std::string& nickname, ZQColor::Color color, const char* role) {
    rows.push_back(
        {nickname, color, role, nickname == selectedMemberName, [this, nickname] { onClickMember(nickname); }});
  };
  for (const MemberData& applicant : applicants) add(applicant.nickname, ZQColor::NORMAL_DARK, "CLAN_APPLICANT");
  for (const MemberData& member : members) {
    const bool leads = member.nickname == clan.master_nickname;
    add(member.nickname, leads ? ZQColor::YELLOW : ZQColor::NORMAL, leads ? "CLAN_MASTER" : "");
  }
  ScrollViewContent->setRows<ClanPersonRow>(std::move(rows));
}

void ClanInfoView::showProfile(const MemberData& person) {
  SyncText->setText(UserData::SYNC_WITH_COLOR_FOR_RATE(UserData::GetSyncRate(person.exp)));
  UserBannerPanel->SetDataByNickName(person.nickname);
  JoinDateText->setText(plainText(TimeUtil::localTimeText(person.join_date)));
  JoinDateText->object().parent()->setActive(!findIn(applicants, person.nickname));
  LastLoginText->setText(plainText(TimeUtil::localTimeText(person.last_login)));

  const ClanIntroduce::HeroInfo& best = person.hero_info;
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(best.id);
  RepresentHeroText->setText(unit ? format("{0} ({1}/{2})", unit->name, best.rank, best.tech) : "");
  RepresentHero->setSprite(HeroFace::GET_FACE_SPRITE(HeroFace::keyOf(best.id)));

  setFace(WorldLineUpFace, person.l_world, person.s_world);
  setFace(LeagueLineUpFace, person.l_league, person.s_league);
  setFace(DefenceLineUpFace, person.l_defence, person.s_defence);
  setFace(SummonLineUpFace, person.l_summon, person.s_summon);
  setFace(ConquestLineUpFace, person.l_conquest, person.s_conquest);
  setFace(CompetitionLineUpFace, person.l_competition, person.s_competition);
}

std::vector<ClanInfoView::ButtonKind> ClanInfoView::buttonsFor(const std::string& nickname) const {
  using enum ButtonKind;
  const ClanData::State state = ClanData::Instance()->state;
  if (state == ClanData::None) return {Join};
  if (nickname == player()) {
    if (state == ClanData::JoinWait) return {JoinCancel};
    return isMaster() ? std::vector{Secession, Destory} : std::vector{Secession};
  }
  if (!isMaster()) return {};
  return findIn(applicants, nickname) ? std::vector{Reject, Approve} : std::vector{Banish, Delegate};
}

void ClanInfoView::setButton() {
  const std::vector<ButtonKind> kinds = buttonsFor(selectedMemberName);
  const std::array buttons{Button1, Button2};
  for (std::size_t i = 0; i < buttons.size(); ++i) {
    buttons[i]->setActive(i < kinds.size());
    if (i >= kinds.size()) continue;
    const bool isWelcome = kinds[i] == ButtonKind::Join || kinds[i] == ButtonKind::Approve;
    buttons[i]->get<Button>()->setStyle(isWelcome ? "next" : "button");
    buttons[i]->get<Text>()->setText(Lang::MSG(labels.at(std::size_t(kinds[i]))));
  }
}

// ---- Actions

// Returns a callback that reloads the page after a success.
auto ClanInfoView::reloading() {
  return whileAlive([this](const HttpHandler& reply) {
    if (reply.IsSucceed()) reqClanIntroduce();
  });
}

template <class Request>
void ClanInfoView::leaveAfterAsking(const char* question) {
  const auto showList = whileAlive([] { UIViewManager::Instance()->GoView(View::clan_guest); });
  ask(Lang::MSG(question), [=] {
    Request::Request([=](const Request& reply) {
      if (!reply.IsSucceed()) return;
      ClanData::Instance()->endMembership();
      showList();
    });
  });
}

void ClanInfoView::OnClickAction(int button) {
  const std::vector<ButtonKind> kinds = buttonsFor(selectedMemberName);
  if (std::size_t(button) < kinds.size()) act(kinds[std::size_t(button)], selectedMemberName);
}

void ClanInfoView::act(ButtonKind kind, const std::string& nickname) {
  const auto reload = reloading();
  switch (kind) {
    case ButtonKind::Secession: return leaveAfterAsking<ClanSecession>("ClanSeceesion");
    case ButtonKind::Destory: return leaveAfterAsking<ClanDeconstruction>("CLAN_DESTORY_QUESTION");
    case ButtonKind::JoinCancel: return leaveAfterAsking<ClanJoinCancel>("CancelClanJoin");
    case ButtonKind::Reject: return ClanReject::Request(nickname, reload);
    case ButtonKind::Approve: return ClanAccept::Request(nickname, reload);
    case ButtonKind::Delegate:
      return ask(questionAbout("CLAN_DELEGATE_QUESTION", nickname), [=] { ClanMandate::Request(nickname, reload); });
    case ButtonKind::Banish:
      return ask(questionAbout("ClanDeportation", nickname), [=] {
        ClanExile::Request(nickname, [=](const ClanExile& reply) {
          if (reply.IsSucceed())
            PopupMessage::MSG({}, "", format(Lang::MSG("ClanDeportationDone"), plainText(nickname)));
          reload(reply);
        });
      });
    case ButtonKind::Join:
      return ClanJoin::Request(clan.seq, [reload, master = clan.master_nickname](const ClanJoin& reply) {
        if (reply.IsSucceed()) joinResult(reply.visible, reply.name, master);
        if (!reply.visible) reload(reply);
      });
  }
}

void ClanInfoView::OnClickJoinCondition() {
  ClanChangeType::Request(!clan.visible, whileAlive([this](const ClanChangeType& reply) {
    if (!reply.IsSucceed()) return;
    clan.visible = reply.visible;
    JoinConditionCheckmark->setActive(!clan.visible);
    if (clan.visible && !applicants.empty()) reqClanIntroduce();  // the applicants have become members
  }));
}
