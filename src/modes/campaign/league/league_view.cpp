#include "modes/campaign/league/league_view.h"

#include "app/game_master.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_define.h"
#include "core/ui/zq_color.h"
#include "data/player/lineup_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "events/event_record.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "lobby/user_banner.h"
#include "modes/campaign/league/league_analysis.h"
#include "modes/campaign/league/league_requests.h"
#include "rewards/popup_reward.h"
#include "rewards/weekly/podium.h"
#include "rules/league.h"
#include "tutorial/guides.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using Player = LeagueRankPanel::Player;

REGISTER(LeagueRankPanel)
REGISTER(LeagueView)

namespace {

constexpr float boxOpeningTime = 0.6f;  // seconds

// Returns an empty list if the arrays differ in length.
std::vector<Player> playersOf(const LeagueTable& table) {
  std::vector<Player> players;
  if (!areParallel(table.rank, table.nickname, table.clanname, table.wp)) return players;
  for (std::size_t i = 0; i < table.rank.size(); ++i)
    players.push_back({table.rank[i], table.nickname[i], table.clanname[i], table.wp[i]});
  return players;
}

bool hasTwoLetters(std::string_view nickname) {
  // Counts letters, not bytes.
  return std::ranges::count_if(nickname, [](char byte) { return (byte & 0xC0) != 0x80; }) >= 2;
}

std::string pointText(int points) { return format(Lang::MSG("BATTLE_RESULT_POINT"), written(points)); }
std::string smallLine(const std::string& text) { return "\n<color=grey><size=16>" + text + "</size></color>"; }

std::string createButtonText(const Player& player) {
  return plainText(player.nickname) + (player.clanname.empty() ? "" : smallLine(plainText(player.clanname)));
}

std::string rule(const char* title, const char* text) {
  return ZQColor::SetColorHtml(ZQColor::YELLOW, Lang::MSG(title)) + "\n\n" + Lang::MSG(text);
}

void showFromTheTop(Text& label, const std::string& text) {
  label.setText(text);
  label.object().getInParents<ScrollView>()->setVertical(1);
}

bool canPayAnalysis() {
  if (UserData::Instance()->Gold >= league::analysisPrice) return true;
  PopupMessage::NOT_ENOUGH_GOLD(league::analysisPrice);
  return false;
}

PopupReward::Rewards getRewardList(const LeagueReward& reply) {
  using Kind = PopupReward::ResourceType;
  return PopupReward::cards({{Kind::Gold, {reply.r_gold}},
                             {Kind::Chip, {reply.r_chip}},
                             {Kind::Spray, {reply.r_spray_id}},
                             {Kind::Mod, {reply.r_mod_id}},
                             {Kind::Item, {reply.r_item_id}}});
}

}  // namespace

void LeagueRankPanel::SetData(const Player& player, std::function<void()> action) {
  const bool isHeld = player.rank != 0;
  Rank->setText(isHeld ? placeText(player.rank) : "--");
  Nickname->setText(isHeld ? player.nickname : "");
  Clanname->setText(isHeld ? player.clanname : "");
  Clanname->object().setActive(!Clanname->text().empty());
  Score->setText(isHeld ? pointText(player.winningPoint) : "");
  clickAction = isHeld ? std::move(action) : nullptr;
}

void LeagueRankPanel::OnClick() {
  if (clickAction) clickAction();
}

void LeagueView::onCreated() { heroLineupController->SetData(LineupManager::LEAGUE); }

void LeagueView::onEnabled() {
  HttpAgent::TIME_CHECK_CLEAR<LeagueRankList>();
  HttpAgent::TIME_CHECK_CLEAR<LeagueMain>();
  LeagueMain::Request(whileAlive([this](const LeagueMain& reply) { UpdateLeaguMain(reply); }));
  showBoxOpen(false);
  OnClickMyRank();
  AprilFoolLuluImage->setActive(EventRecord::Instance()->GetAprilFoolEventLuluKind() == EventFoolsDay::LEAGUE);
}

void LeagueView::showPage(const GameObject& page) {
  for (const GameObject& each : {Boxs, Platform, RankList, Rules, Analysis})
    each->setActive(each == page || (each == Platform && page == Analysis));  // the analysis lies on top of the podium
}

void LeagueView::OnClickAprilFoolLulu() { guide(Tutorial::GUIDE_APRIL_FOOL); }

// ---- Standing

void LeagueView::UpdateLeaguMain(const LeagueMain& reply) {
  if (!reply.IsSucceed()) return;
  showTop(reply);
  updateLeagueBox();
  showStanding();
  heroLineupController->SetRestHeroForLeague(reply.r_h);
  LineupManager::Instance()->SetLeagueRest(reply.r_h);
}

void LeagueView::showTop(const LeagueTable& table) {
  topPlayers = playersOf(table);
  if (topPlayers.size() != RankTextForTop.size()) topPlayers.clear();
  for (Player& player : topPlayers)
    if (!hasTwoLetters(player.nickname)) player.nickname = "?";
  for (std::size_t i = 0; i < RankTextForTop.size(); ++i)
    RankTextForTop[i]->setText(topPlayers.empty() ? "?" : createButtonText(topPlayers[i]));
}

void LeagueView::showStanding() {
  const UserRecord& record = *UserRecord::Instance();
  const bool hasPoints = record.LeagueWP != 0;
  MyGrade->object().setActive(hasPoints || TutorialManager::Instance()->IsFirstLoginTutorialEnd());
  MyGrade->setSprite(UserRecord::LEAGUE_GRADE_XS(record.LeagueWP));
  const std::string place =
      hasPoints ? format(Lang::MSG("LEAGUE_RANK"), UIDefine::POINT_WITH_K(record.LeagueRank)) : "--";
  MyRankText->setText(place + smallLine("(" + pointText(record.LeagueWP) + ")"));
}

void LeagueView::OnClickMyRank() {
  showPage(Boxs);
  TargetUserBanner->SetDataByNickName(UserData::Instance()->Nickname);
}

void LeagueView::OnClickRules() {
  showPage(Rules);
  showFromTheTop(*RulesText, rule("REWARD_WEEKLY", "LEAGUE_RULES_REWARD") + "\n\n" +
                                 rule("LEAGUE_RULES_RANK_TITLE", "LEAGUE_RULES_RANK_DESC") + "\n\n" +
                                 rule("LEAGUE_NOTICE_REST", "LEAGUE_RULES_REST"));
}

// ---- Other players

// If the last request was too recent, shows the list as it is.
void LeagueView::OnClickRankList() {
  const auto show = whileAlive([this](const LeagueRankList& reply) {
    std::vector<Player> players = playersOf(reply);
    if (!reply.IsSucceed() || players.size() != league::listLength) return;
    showRanking(std::move(players));
    showPage(RankList);
  });
  LeagueRankList::Request(show, [this](float) { showPage(RankList); });
}

void LeagueView::showRanking(std::vector<Player> players) {
  std::erase_if(players, [](const Player& player) { return player.winningPoint == 0; });
  RankList->getInChildren<List>()->setRows(std::move(players), [this](LeagueRankPanel& row, const Player& player) {
    row.SetData(player, [this, player] { updatePlatform(player.nickname, player.winningPoint); });
  });
}

void LeagueView::OnClickTop(int index) {
  if (index < 0 || index >= int(topPlayers.size())) return;
  updatePlatform(topPlayers[std::size_t(index)].nickname, topPlayers[std::size_t(index)].winningPoint);
}

void LeagueView::updatePlatform(const std::string& nickname, int winningPoint) {
  if (Platform->active() && nickname == lastUpdateNickName) return;
  LeagueLineup::Request(nickname, whileAlive([this, nickname, winningPoint](const LeagueLineup& reply) {
                          if (!reply.IsSucceed() || reply.hero_id.size() != podium->Heroes.size() ||
                              !areParallel(reply.hero_id, reply.hero_skin))
                            return;
                          showPage(Platform);
                          podium->showLineup(reply.hero_id, reply.hero_skin, pointText(winningPoint));
                          podium->Banner->SetDataByNickName(nickname);
                          lastUpdateNickName = nickname;
                        }));
}

// ---- Analysis

void LeagueView::OnClickAnalysis() {
  if (Analysis->active()) return;
  const std::string nickname = lastUpdateNickName;
  if (!Platform->active() || nickname.empty() || nickname == UserData::Instance()->Nickname) {
    PopupMessage::MSG({}, "", Lang::MSG("LEAGUE_ANALYSIS_NOTICE"));
    return;
  }
  if (!canPayAnalysis()) return;
  const AnalysisData* const stored = RecordManager::Instance()->GetAnalysis(nickname);
  if (!stored) return askToBuyAnalysis(nickname);

  const auto showStored = whileAlive([this, old = *stored] {
    updateAnalysis(old.nickname, old.hero_info, format("{0:yyyy.MM.dd}", old.date.toLocal()));
  });
  PopupMessage::QUESTION({}, "", Lang::MSG("LEAGUE_ANALYSIS_OLD"), "", true, showStored,
                         whileAlive([this, nickname] { askToBuyAnalysis(nickname); }));
}

void LeagueView::askToBuyAnalysis(const std::string& nickname) {
  if (!canPayAnalysis()) return;
  PopupMessage::RESOURCE_GOLD(league::analysisPrice, {},
                              format(Lang::MSG("LEAGUE_ANALYSIS_QUESTION"), plainText(nickname)), "", true,
                              whileAlive([this, nickname] { buyAnalysis(nickname); }));
}

void LeagueView::buyAnalysis(const std::string& nickname) {
  LeagueLineupAnalysis::Request(nickname, whileAlive([this, nickname](const LeagueLineupAnalysis& reply) {
                                  if (!reply.IsSucceed() || reply.hero_info.size() != LineupManager::MEMBEM_MAX) return;
                                  RecordManager::Instance()->SetAnalysis(nickname, reply.hero_info);
                                  updateAnalysis(nickname, reply.hero_info, "");
                                }));
}

void LeagueView::updateAnalysis(const std::string& nickname, const std::vector<HeroInfo>& heroes,
                                const std::string& date) {
  showPage(Analysis);
  showFromTheTop(*AnalysisText, analysisText(nickname, heroes, date));
  std::vector<int> ids, skins;
  for (const HeroInfo& hero : heroes) ids.push_back(hero.id), skins.push_back(hero.skin);
  analysed->showLineup(ids, skins, "");
  analysed->Banner->SetDataByNickName(nickname);
}

// ---- Boxes

void LeagueView::updateLeagueBox() {
  const int boxes = UserRecord::Instance()->LeagueBox;
  BoxText->setText(format("<color=ORANGE>{0}</color>/{1}", boxes, league::mostBoxes));
  OpenBoxText->setActive(boxes > 0);
  NoBoxText->setActive(boxes == 0);
}

void LeagueView::showBoxOpen(bool isOpen) const {
  BoxNormal->setActive(!isOpen);
  BoxOpened->setActive(isOpen);
  BoxOpenEffect->setActive(isOpen);
}

void LeagueView::OnClickReward() {
  if (const int boxes = UserRecord::Instance()->LeagueBox) start(openBox(boxes));
}

// Closes the lid before the request, as the reply may fail to arrive.
Sequence LeagueView::openBox(int boxCount) {
  IgnoreClicks::ON(*this, boxOpeningTime);
  showBoxOpen(true);
  SoundManager::instance()->PlayUISound(SoundManager::box_open);
  co_await seconds(boxOpeningTime);
  showBoxOpen(false);
  askForBox(boxCount);
}

void LeagueView::askForBox(int boxCount) {
  LeagueReward::Request(boxCount, whileAlive([this, boxCount](const LeagueReward& reply) {
                          if (!reply.IsSucceed()) return PopupReward::ClosePopup();
                          updateLeagueBox();
                          TargetUserBanner->CheckSelf();
                          const std::string left = reply.l_box > 0 ? std::to_string(reply.l_box) : "";
                          PopupReward::Action again;
                          if (reply.l_box > 0) again = whileAlive([this, boxCount] { boxReopen(boxCount); });
                          PopupReward::OPEN({}, PopupReward::OpenType::leagueBox, false, left, getRewardList(reply), {},
                                            std::move(again));
                        }));
}

void LeagueView::boxReopen(int boxCount) {
  if (UserRecord::Instance()->LeagueBox == 0) return PopupReward::ClosePopup();
  askForBox(boxCount);
}
