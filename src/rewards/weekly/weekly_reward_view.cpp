// Choosing a ranking and a player, and taking the reward.
#include "rewards/weekly/weekly_reward_view.h"
#include "core/tables/written.h"

#include "community/book/book_view.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "core/ui/ui_view.h"
#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "data/player/user_data.h"
#include "engine/data/json.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "lobby/ui_view_manager.h"
#include "lobby/user_banner.h"
#include "rewards/weekly/podium.h"
#include "rewards/weekly/weekly_reward_lists.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rules/rankings.h"
#include "tutorial/talk_event.h"

using namespace engine;

REGISTER(WeeklyRewardView)

namespace {

struct InitData {
  int sort = 0, kind = 0, id = 0;
  FIELDS(sort, kind, id)
};

// Parses the view's initial data; invalid values count as missing.
InitData initDataIn(const std::string& text) {
  InitData init;
  if (fromJson(text, init)) init = {};
  if (init.kind < WeeklyRewardScript::GET_FIRST_CONTENT_KIND() ||
      init.kind > WeeklyRewardScript::GET_LAST_CONTENT_KIND())
    init.kind = WeeklyRewardScript::Normal;
  if (!WeeklyRewardScript::GET(init.id)) init.id = 0;
  return init;
}

}  // namespace

std::string WeeklyRewardView::BuildInitData(int sort, int kind, int id) { return toJson(InitData{sort, kind, id}); }

void WeeklyRewardView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
  listen(WeeklyRewardKindUIData::ClickAction, &WeeklyRewardView::OnClickRewardKind);
  listen(kindUIManager->InitKindAction, &WeeklyRewardView::OnClickRewardKind);
  listen(WeeklyRewardRankingUIData::ClickAction, &WeeklyRewardView::OnClickRankData);
  followAccount(*this, &WeeklyRewardView::followRewards);
}

void WeeklyRewardView::onEnabled() {
  talkEvent->hide();
  Ann->alpha = 1;
  loadSpeechData();
  BoardText->setText(boardText);
  isEnable = true;
  savedRankings.clear();
  savedPlayers.clear();
}

// Without data, the view reopens the ranking that was shown last. It is empty until the reply comes.
void WeeklyRewardView::InitAction(const std::string& data) {
  if (!data.empty() || selectedID == 0) {
    const InitData init = initDataIn(data);
    selectedRewardSort = init.sort == MONTHLY ? MONTHLY : WEEKLY;
    selectedID = init.id != 0 ? init.id : WeeklyRewardScript::GET_FIRST_ID(init.kind);
    showOwnBoard();
  }
  showNoRanking();
  OnClickRewardKind(selectedID);
  askForPlaces();
}

void WeeklyRewardView::askForPlaces() {
  WeeklyRewardMyAward::Request(whileAlive([this](const WeeklyRewardMyAward& reply) {
    if (!reply.IsSucceed()) return;
    UserData::Instance()->InitCurrentWeeklyReward(reply.weekly_reward_list, reply.monthly_reward_list);
    followRewards();
  }));
}

// Called when the account changes: the view may open before the rewards are known.
void WeeklyRewardView::followRewards() {
  updateRewardButton();
  if (selectedBoardContentType == MY_RANK || selectedBoardContentType == REWARD) showOwnBoard();
}

// ---- Week or month, and its reward

void WeeklyRewardView::showTitles() {
  RewardSortText->setText(Lang::MSG(selectedRewardSort == MONTHLY ? "MONTHLY_REWARD" : "WEEKLY_REWARD"));
  updateRewardButton();
  kindUIManager->SetSelected(selectedID);
}

bool WeeklyRewardView::isEnableGetReward() const {
  const UserData& user = *UserData::Instance();
  return selectedRewardSort == MONTHLY ? user.monthly_reward : user.weekly_reward;
}

void WeeklyRewardView::updateRewardButton() { RewardButton->setInteractable(isEnableGetReward()); }

void WeeklyRewardView::OnClickChangeRewardSort() {
  isEnable = true;
  selectedRewardSort = selectedRewardSort == WEEKLY ? MONTHLY : WEEKLY;
  showOwnBoard();
  OnClickRewardKind(selectedID);
}

void WeeklyRewardView::OnClickRewardButton() {
  const auto answered = whileAlive([this](const HttpHandler& reply) {
    if (reply.IsSucceed()) received();
  });
  if (selectedRewardSort == MONTHLY)
    MonthlyRewardRecv::Request(answered);
  else
    WeeklyRewardRecv::Request(answered);
}

void WeeklyRewardView::received() {
  updateRewardButton();
  if (selectedBoardContentType != HELP) CloseBoard();
}

// ---- Ranking

// Titles, list and podium change when the reply comes.
void WeeklyRewardView::OnClickRewardKind(int id) {
  if (!isEnable) CloseBoard();
  selectedID = id;

  const std::pair key(selectedRewardSort, id);
  if (savedRankings.contains(key)) return showRanking(*savedRankings[key]);
  const auto answered = whileAlive([this, key](const auto& reply) {
    if (!reply.IsSucceed()) return showNoRanking();
    savedRankings[key] = std::make_shared<RewardRanking>(reply);
    showRanking(reply);
  });
  if (selectedRewardSort == MONTHLY)
    MonthlyRewardInfo::Request(id, answered);
  else
    WeeklyRewardInfo::Request(id, answered);
}

void WeeklyRewardView::showRanking(const RewardRanking& ranking) {
  showTitles();
  rankingUIManager->InitList(ranking.list);
  rankingUIManager->InitMyRank(ranking.my_rank, ranking.my_score);
  speakOnce(selectedID);
  if (ranking.list.empty()) return SetPlatformMyInfo("");
  // If several players share the first place, the podium keeps the one whose reply comes last.
  for (const RewardRankUser& player : ranking.list) {
    if (player.rank != 1) continue;
    isEnable = false;
    requestPlayer(player.nickname, player.score);
  }
}

// Clears the list and the podium, so that another ranking's content isn't taken for this one's.
void WeeklyRewardView::showNoRanking() {
  showTitles();
  rankingUIManager->InitList({});
  rankingUIManager->NoListPanel->setActive(false);
  rankingUIManager->InitMyRank(0, 0);
  InitPlatform();
}

// ---- Podium

void WeeklyRewardView::InitPlatform() {
  selectedLineup.clear();
  podium->clear();
}

void WeeklyRewardView::OnClickRankData(const std::string& nickname, int score) {
  if (!std::exchange(isEnable, false)) CloseBoard();
  requestPlayer(nickname, score);
}

void WeeklyRewardView::requestPlayer(const std::string& nickname, int score) {
  const std::tuple key(selectedRewardSort, selectedID, nickname);
  if (savedPlayers.contains(key)) return showPlayer(*savedPlayers[key], nickname, score);
  const auto answered = whileAlive([this, key, nickname, score](const auto& reply) {
    if (!reply.IsSucceed()) return;
    savedPlayers[key] = std::make_shared<RankedPlayer>(reply);
    showPlayer(reply, nickname, score);
  });
  if (selectedRewardSort == MONTHLY)
    BannerMonthlyRewardInfo::Request(nickname, selectedID, answered);
  else
    BannerWeeklyRewardInfo::Request(nickname, selectedID, answered);
}

void WeeklyRewardView::showPlayer(const RankedPlayer& player, const std::string& nickname, int score) {
  rankingUIManager->SetSelected(nickname);
  selectedLineup = splitPlaces(player.line_up);
  podium->Banner->SetData(player.banner);
  podium->showLineup(selectedLineup, splitPlaces(player.line_up_skin), written(score));
}

void WeeklyRewardView::OnClickMyRank() { SetPlatformMyInfo(rankingUIManager->MyRankingScore->text()); }

void WeeklyRewardView::SetPlatformMyInfo(const std::string& score) {
  const std::string& nickname = UserData::Instance()->Nickname;
  rankingUIManager->SetSelected(nickname);
  podium->Banner->SetDataByNickName(nickname);

  const TableRow<WeeklyRewardScript> ranking = WeeklyRewardScript::GET(selectedID);
  if (!ranking) return;
  std::vector<int> skins;
  selectedLineup.clear();
  for (const SharedRef<HeroData>& hero :
       LineupManager::Instance()->GetLineup(ranking::lineupOf(ranking->kind), false)) {
    selectedLineup.push_back(hero ? hero->ID() : 0);
    skins.push_back(hero ? hero->GetSkinID() : 0);
  }
  podium->showLineup(selectedLineup, skins, score);
}

// On return from the book this ranking is shown again, even if the view was opened with another one.
void WeeklyRewardView::OnClickLineUp() {
  const std::vector<int>& ids = selectedLineup;
  const auto isHero = [](int id) { return HeroData::GET(id) != nullptr; };
  if (ids.size() != LineupManager::MEMBEM_MAX || !std::ranges::all_of(ids, isHero)) return;
  UIViewManager::Instance()->SaveDataPushView("", View::book,
                                              BookView::BuildInitData(ids[0], ids[1], ids[2], ids[3], ids[4]));
}
