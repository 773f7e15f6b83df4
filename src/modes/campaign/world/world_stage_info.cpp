#include "modes/campaign/world/world_stage_info.h"

#include "app/game_master.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/ui/memory_pool.h"
#include "core/ui/plain_text.h"
#include "core/ui/tab_bar.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/player/ranking_info.h"
#include "data/player/user_data.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/device/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "modes/campaign/drops/environment_popup_manager.h"
#include "modes/campaign/world/world_requests.h"
#include "modes/campaign/world/world_stage.h"

using namespace engine;

REGISTER(WorldStageInfo)

namespace {

constexpr int stagePage = 0, rankingPage = 1;
constexpr int rankingRows = 10;
constexpr float swipeLength = 300;  // pixels; a longer swipe selects the neighbouring stage
constexpr float raceBorderAlpha = 0.313f;

Color colorOf(Unit::RACE race) {
  switch (race) {
    case Unit::RACE::HISTORY: return Color::rgb(0xC33B5A);
    case Unit::RACE::MYTHOLOGY: return Color::rgb(0x1E7FFF);
    default: return Color::rgb(0x5EB621);
  }
}

std::string heading(const char* key) { return ZQColor::SetColorHtml(ZQColor::YELLOW, Lang::MSG(key)); }

std::string nameOfUnit(int id) {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(id);
  return unit ? unit->name : "";
}

// "10;20" becomes "10~20".
std::string rangeOf(const std::string& ranks) {
  const std::size_t gap = ranks.find(';');
  if (gap == ranks.npos) return ranks;
  const std::string rest = ranks.substr(gap + 1);
  return format("{0}~{1}", parseInt(ranks.substr(0, gap)).value_or(0),
                parseInt(rest.substr(0, rest.find(';'))).value_or(0));
}

std::string describeEnvironment(const StageDataScript& stage, int level) {
  const float loss = 100 - stage.EnvValue.at(std::size_t(level - 1)) * 100;
  return format("{0} {1}", Lang::MSG(format("ENVIRONMENT{0}_DESC", int(stage.Env))),
                ZQColor::SetColorHtml(ZQColor::RED, format("-{0:0}%", loss)));
}

class StageRankRow : public Component {
  LOCAL_COMPONENT(StageRankRow, Component)

  void SetData(int place, const TopRanking& player) {
    Rank->setText(format(Lang::MSG("LEAGUE_RANK"), place));
    Nickname->setText(plainText(player.nickname));
    Point->setText(format(Lang::MSG("BATTLE_RESULT_POINT"), UIDefine::POINT_WITH_K(player.s)));
  }

  Ref<Text> Rank, Nickname, Point;
  FIELDS(Rank, Nickname, Point)
};

}  // namespace

void WorldStageInfo::onCreated() {
  Tabs->select(stagePage);
  MapPanel::onCreated();
  rankRows = object().add<MemoryPool>();
  rankRows->Create(RankPrototype, rankingRows, RankScrollContent);
}

void WorldStageInfo::onDisabled() {
  OnClickDivisionButton(stagePage);
  startPosition.reset();
}

void WorldStageInfo::init(TableRow<StageDataScript> stage) {
  open();
  SelectStage(std::move(stage));
}

// ---- Stage

void WorldStageInfo::SelectStage(TableRow<StageDataScript> stage) {
  const bool isOther = std::exchange(script, stage) != stage;
  Title->setText(WorldStage::progressOnMap(*script, "[{0}] ") + WorldStage::nameOnMap(*script));
  Prev->setInteractable(bool(StageDataScript::GET(script->ID - 1)));
  Next->setInteractable(bool(StageDataScript::GET(script->ID + 1)));
  showRace();
  showStory();
  showLock();
  showChallenge();
  if (rankRows && isOther) rankRows->ClearItem();
  if (Tabs->selected() == rankingPage) InitRankList();
  OnChangeInfo(script->ID);
}

void WorldStageInfo::showRace() {
  const Color color = colorOf(script->GetRace());
  RaceBorder->setColor(color.withAlpha(raceBorderAlpha));
  DowngradeButton->setColor(color);
  UpgradeButton->setColor(color);
}

void WorldStageInfo::showStory() {
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(script->BossName);
  BossImage->setSprite(boss ? boss->GetHeroImage(0) : nullptr);
  BossInfo->setText(format("{0} : {1}\n{2}", heading("BOSS"), nameOfUnit(script->BossName), script->BossDesc));
  LuluHint->setText(format("{0}\n{1}", heading("LULU_HINT"), script->Tip));
  RecommendHero->setText(nameOfUnit(script->Hero));
}

void WorldStageInfo::showLock() {
  LockDesc->setActive(!GameMaster::Instance()->IsUnlockStage(script->ID));
  if (const TableRow<StageDataScript> before = StageDataScript::GET(script->ID - 1))
    LockDescText->setText(format(Lang::MSG("WORLD_LOCK_DESC"), before->Name));
  // Only shown for the next stage to win: otherwise the lock or the challenge is in its place.
  const SharedRef<HeroData> hero = HeroData::GET(script->Hero);
  const bool isNext = !LockDesc->active() && !UserData::Instance()->IsCompletedStage(script->ID);
  HeroToWin->setActive(isNext && hero && !hero->IsOwn);
}

void WorldStageInfo::showChallenge() {
  const UserData& user = *UserData::Instance();
  const int level = WorldStage::challengeLevel(*script);
  const bool isOffered = user.IsCompletedStage(script->ID) && !LockDesc->active();
  Status->setText(rangeOf(script->ChallengeValue.at(std::size_t(level))));

  DowngradeButton->object().setActive(level > 0);
  UpgradeButton->object().setActive(isOffered && level < StageDataScript::CHALLENGE_MAX);
  DowngradeButton->setInteractable(true);
  UpgradeButton->setInteractable(true);

  ChallengeOffer->setActive(isOffered && level == 0);
  EnvPanel->setActive(level > 0);
  FirstClearPanel->setActive(level > 0 && !user.IsCompleteChallenge(script->ID, level));
  if (level == 0) return;
  EnvIcon->setSprite(script->GetEnvImage());
  EnvDesc->setText(describeEnvironment(*script, level));
  FirstClearReward->setText(format("x{0}", level));
}

void WorldStageInfo::OnClickEnvironment() { EnvironmentPopupManager::SetChallengePopup(*script); }
void WorldStageInfo::OnClickUpgrade() { changeLevel<StageUpgrade>(UpgradeButton); }
void WorldStageInfo::OnClickDowngrade() { changeLevel<StageDowngrade>(DowngradeButton); }

template <class Request>
void WorldStageInfo::changeLevel(const Ref<Button>& button) {
  if (!script || !button->object().active() || !UserData::Instance()->IsCompletedStage(script->ID)) return;
  Request::Request(script->ID, whileAlive([this](const Request&) { SelectStage(script); }));
}

// ---- Ranking

void WorldStageInfo::OnClickDivisionButton(int page) {
  Tabs->select(page);
  if (page == rankingPage) InitRankList();
}

void WorldStageInfo::InitRankList() {
  const bool isChallenge = WorldStage::challengeLevel(*script) > 0;
  RankScrollContent->setActive(isChallenge);
  NoChallengeText->setActive(!isChallenge);
  NoRankingText->setActive(false);
  if (!isChallenge) return;
  StageChallengeRank::Request(script->ID, whileAlive([this](const StageChallengeRank& reply) {
                                if (reply.IsSucceed()) SetRankingList(reply.t_l);
                              }));
}

void WorldStageInfo::SetRankingList(const std::vector<TopRanking>& ranking) {
  NoRankingText->setActive(ranking.empty());
  rankRows->ClearItem();
  for (int place = 1; place <= std::min(int(ranking.size()), rankingRows); ++place)
    rankRows->NewItem()->get<StageRankRow>()->SetData(place, ranking[std::size_t(place - 1)]);
}

// ---- Neighbouring stages

void WorldStageInfo::OnClickPrev() {
  SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  OnChangePrev();
}

void WorldStageInfo::OnClickNext() {
  SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  OnChangeNext();
}

// Detects swipes that begin on the panel; others move the map.
void WorldStageInfo::onFrame() {
  if (input().pointerWentDown()) {
    const GameObject touched = elementAt(canvasPoint(input().pointer()));
    if (touched && touched->isWithin(object())) startPosition = input().pointer();
  }
  if (!startPosition || input().pointerHeld()) return;
  const float dragDistance = input().pointer().x - startPosition->x;
  startPosition.reset();
  if (dragDistance > swipeLength) OnClickPrev();
  if (dragDistance < -swipeLength) OnClickNext();
}
