#include "lobby/main_views.h"

#include "app/game_master.h"
#include "community/clan/clan_data.h"
#include "core/assets/resources.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/product_script.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/data/json.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/gauge.h"
#include "engine/ui/text.h"
#include "engine/view/particles.h"
#include "engine/view/things.h"
#include "events/event_record.h"
#include "heroes/hero/hero_book_view.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "lobby/main_board.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/world/world_stage.h"
#include "research/research_script.h"
#include "rewards/weekly/weekly_reward_requests.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "shop/package_popup.h"
#include "shop/relay_station_view.h"
#include "tutorial/guides.h"
#include "tutorial/talk_event.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(MainViews)

namespace {

// Limits up to which a beginner is guided: through the first stages, then to the war island, then to the league.
constexpr int beginnerExp = 99, beginnerStage = 3, beginnerLeaguePoints = 300;
constexpr float bubblePause = 2, bubbleTime = 3;  // seconds
constexpr int bubbleWordings = 3;

struct InitData {
  bool onGoggle = false;
  std::string View;
  int data = 0;
  FIELDS(onGoggle, View, data)
};

enum class Way { None, World, WarIsland, League };

Way wayForBeginners() {
  if (!TutorialManager::Instance()->IsFirstLoginTutorialEnd() || UserData::Instance()->Exp > beginnerExp)
    return Way::None;
  const TableRow<StageDataScript> stage = StageDataScript::GET(beginnerStage);
  if (stage && WorldStage::GetStageProgressInt(*stage) < 100) return Way::World;
  const UserRecord& record = *UserRecord::Instance();
  if (hasSeen(Tutorial::FIRST_JOE2) && !(record.IsMaxDailyDefence() && record.IsMaxDailySummon()))
    return Way::WarIsland;
  return record.LeagueWP <= beginnerLeaguePoints ? Way::League : Way::None;
}

// Whether the tutorial that opens a feature is over, or is running: its steps need the feature's button.
bool isOpenedBy(Tutorial tutorial) {
  const TutorialManager& tutorials = *TutorialManager::Instance();
  const TableRow<TutorialScript> step = TutorialScript::GET(tutorials.getTutorialID());
  return hasSeen(tutorial) || (tutorials.isPlayTutorial() && step && step->sort == tutorial);
}

bool hasClanNews() {
  if (hasSeen(Tutorial::WORLD_PLAY_3) && !hasSeen(Tutorial::FIRST_CLAN_VIEW)) return true;
  const ClanData& clan = *ClanData::Instance();
  return clan.ExistNewChat || (clan.joinWaitCount > 0 && clan.state == ClanData::Join);
}

bool isFirstPackOnOffer() {
  return std::ranges::any_of(ProductScript::GET_LIST(), [](const TableRow<ProductScript>& product) {
    return product->kind >= ProductScript::SuperBallPack1 && product->kind <= ProductScript::SuperBallPack4 &&
           UserData::Instance()->isFirstPurchase(product->code);
  });
}

std::vector<std::string> modelsOfOwnHeroes() {
  std::vector<std::string> models;
  for (const SharedRef<HeroData>& hero : HeroData::GET_HERO_DATAS())
    if (hero->IsOwn) models.push_back(hero->UNIT_SCRIPT->prefab);
  return models;
}

}  // namespace

std::string MainViews::BuildInitData(bool onGoggle, const std::string& view, int data) {
  return toJson(InitData{onGoggle, view, data});
}

void MainViews::onCreated() {
  listen(TutorialManager::Instance()->ActionGoImageUpdate, &MainViews::SetGoImage);
  listen(UIDataManager::MessageCountChangeEvent, &MainViews::changeMessageNew);
  followAccount(*this, &MainViews::showProgress);
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
}

void MainViews::InitAction(const std::string& data) {
  InitData initData;
  if (data.empty() || fromJson(data, initData)) return;
  if (initData.onGoggle) TopPanel::Instance->OnClickSmartGoggles();
  if (initData.View != "ClickSchool") return;
  if (const Ref<MainBoard> board = findFirst<MainBoard>()) board->GoClickSchool(initData.data);
}

void MainViews::onEnabled() {
  UserRecord::UpdateMissionAction = [this] { showDay(); };

  showProgress();
  start(showcase());
  changeMessageNew();
  SuperballFirstBuy->setActive(isFirstPackOnOffer());
  if (!HttpAgent::SESSION.empty()) askForRankingRewards();
}

void MainViews::onDisabled() {
  UserRecord::UpdateMissionAction = {};
  for (const Ref<Text>& bubble : WeeklyRewardBubbles)
    if (bubble) bubble->object().parent()->setActive(false);
}

void MainViews::showProgress() {
  showLocksAndMarks();
  showCounts();
  changeModeState(RecordManager::Instance()->isKindNew(RecordManager::Kind::Mod));
  changeItemState(RecordManager::Instance()->isKindNew(RecordManager::Kind::Item));
  showDay();
  changeResearchNewMarkShow();
  newMarkWeeklyReward->setActive(UserData::Instance()->IsEnableGetReward());
}

void MainViews::showCounts() {
  const UserData& user = *UserData::Instance();
  ModTextNone->setText(std::to_string(user.GetModRankCount(UIDefine::NONE)));
  ModTextRare->setText(std::to_string(user.GetModRankCount(UIDefine::RARE)));
  ModTextLegendary->setText(std::to_string(user.GetModRankCount(UIDefine::LEGENDARY)));
  ModTextSuper->setText(std::to_string(user.GetModRankCount(UIDefine::SUPER)));

  const auto& stages = StageDataScript::GET_LIST();
  const auto won =
      std::ranges::count_if(stages, [&user](const auto& stage) { return user.IsCompletedStage(stage->ID); });
  ChapterText->setText(format("{0} / {1}", won, stages.size()));
  ChapterGauge->setFill(stages.empty() ? 0 : float(won) / float(stages.size()));
}

void MainViews::showLocksAndMarks() {
  ClanNewMarkShow(hasClanNews());
  showLocks();
  SetGoImage();
}

void MainViews::showLocks() {
  const bool hasWarIsland = isOpenedBy(Tutorial::FIRST_JOE2), hasClan = isOpenedBy(Tutorial::WORLD_PLAY_3);
  WarislandButton->setInteractable(hasWarIsland);
  WarislandButtonLock->setActive(!hasWarIsland);
  newMarkWarisland->setActive(hasWarIsland && !hasSeen(Tutorial::FIRST_WARISLAND));
  ClanButton->setInteractable(hasClan);
  ClanButtonLock->setActive(!hasClan);
}

void MainViews::SetGoImage() {
  const Way way = wayForBeginners();
  GoImageWorld->setActive(way == Way::World);
  GoImageWarIsLand->setActive(way == Way::WarIsland);
  GoImageLeague->setActive(way == Way::League);
}

void MainViews::ClanNewMarkShow(bool isShow) { newMarkClan->setActive(isShow); }
void MainViews::changeModeState(bool existNew) { newMarkMod->setActive(existNew); }
void MainViews::changeItemState(bool existNew) { newMarkItem->setActive(existNew); }
void MainViews::changeMessageNew() { newMarkMessage->setActive(UIDataManager::Instance()->messageCount() > 0); }

void MainViews::showDay() {
  AprilFoolButton->setActive(EventRecord::Instance()->CheckEventTimeStartEnd(EventList::APRIL_FOOL));
  changeMissionNewMarkShow();
}

void MainViews::changeMissionNewMarkShow() {
  const UserRecord& record = *UserRecord::Instance();
  if (!record.GetMission(0)) return;  // the day's missions haven't arrived yet
  bool isRewardWaiting = false;
  for (int slot = 0; slot < UserRecord::MISSION_MAX; ++slot)
    isRewardWaiting |= !record.IsCompletedMission(slot) && record.IsMissionReward(slot);
  newMarkMission->setActive(isRewardWaiting);
}

void MainViews::changeResearchNewMarkShow() {
  newMarkResearch->setActive(std::ranges::any_of(ResearchScript::GET_LIST(), &ResearchScript::isMeetCondition));
}

Sequence MainViews::showcase() {
  const std::vector<std::string> heroNameList = modelsOfOwnHeroes();
  Ref<FigureRenderer> coming = hero1, going = hero2;
  for (const Ref<FigureRenderer>& figure : {coming, going}) figure->object().setActive(false);
  while (!heroNameList.empty()) {
    textureIndex = textureIndex < heroNameList.size() ? textureIndex : 0;
    coming->sprite = Resources::Load<Sprite>("hero/" + heroNameList[textureIndex++]);
    going->object().setActive(false);
    coming->object().setActive(true);
    const Ref<ParticleSystem> particles = coming->object().getInChildren<ParticleSystem>();
    particles->play();
    co_await seconds(particles->duration);
    std::swap(coming, going);
  }
}

// Requests the rewards at most every five minutes; in between, the last answer is used.
void MainViews::askForRankingRewards() {
  const Ref<MainViews> view = this;
  const auto answered = [view](const WeeklyRewardTopUser& reply) {
    if (reply.monthly_reward) PopupAlarmManager::Instance()->PushMonthlyReward();
    if (reply.weekly_reward) PopupAlarmManager::Instance()->PushWeeklyReward();
    if (reply.monthly_reward || reply.weekly_reward) WeeklyRewardAwardList::Request({});
    if (view) view->showRankingRewards();
  };
  WeeklyRewardTopUser::Request(answered, [view](float) { view->showRankingRewards(); });
}

void MainViews::showRankingRewards() {
  newMarkWeeklyReward->setActive(UserData::Instance()->IsEnableGetReward());
  if (!praising.running()) praising = start(praiseFirstPrizes());
}

// Shows no bubble while the view leaves, nor while a character speaks, whose page would cover a part of it.
Sequence MainViews::praiseFirstPrizes() {
  while (const std::optional<RewardFirstUser> winner = UserData::Instance()->GetRewardFirstRandomUser()) {
    co_await seconds(bubblePause);
    const TableRow<WeeklyRewardScript> ranking = WeeklyRewardScript::GET(winner->id);
    if (!ranking) break;
    const Ref<Text> bubble = WeeklyRewardBubbles[std::size_t(randomInt(0, int(WeeklyRewardBubbles.size())))];
    const std::string wording = Lang::MSG("REWARD_FIRST_PRIZE_BUBBLE_" + std::to_string(randomInt(0, bubbleWordings)));
    bubble->setText(format(wording, winner->nickname, ranking->desc));
    co_await until([] {
      return !findFirst<TalkEvent>() && UIViewManager::Instance()->IsMain() && !GameMaster::Instance()->isJumping();
    });
    bubble->object().parent()->setActive(true);
    const double end = gameClock().gameTime + double(bubbleTime);
    co_await until([end] { return gameClock().gameTime > end || findFirst<TalkEvent>(); });
    bubble->object().parent()->setActive(false);
  }
}

void MainViews::open(View view, const std::string& data) { UIViewManager::Instance()->PushView(view, data); }

void MainViews::OnClickHeroButton() {
  SoundManager::instance()->PlayUISound(SoundManager::button_hero);
  open(View::hero, HeroBookView::BuildInitData(0, LineupManager::MAX, true));
}

// The first press starts the clan's tutorial.
void MainViews::OnClickClanButton() {
  if (hasSeen(Tutorial::FIRST_CLAN_VIEW))
    return open(ClanData::Instance()->state == ClanData::Join ? View::clan_main : View::clan_guest);
  TutorialManager::Instance()->CheckEventTutorial(Tutorial::FIRST_CLAN_VIEW);
  TutorialManager::Instance()->goEventTutorial();
}

// Fetches a new day first, as the island's pages show how many of the day's battles are left.
void MainViews::OnClickWarIslandButton() {
  const auto enter = whileAlive([] { open(View::WarIsland); });
  TutorialManager::Instance()->isPlayTutorial() ? enter() : TopPanel::withCurrentDay(enter);
}

void MainViews::OnClickClanButtonLock() { guide(Tutorial::GUIDE_WORLD_PLAY_3); }
void MainViews::OnClickWarIslandButtonLock() { guide(Tutorial::GUIDE_FIRST_JOE2); }
void MainViews::OnClickPlugButton() { guide(Tutorial::GUIDE_PLUG_BUTTON); }
void MainViews::OnClickSuperballFirstBuy() { open(View::relayStation, RelayStationView::BuildInitData(false, true)); }
void MainViews::OnClickSuperPassBuy() { open(View::relayStation, RelayStationView::BuildInitData(true, false)); }
void MainViews::OnClickPackage() { PackagePopup::find()->Show(); }
