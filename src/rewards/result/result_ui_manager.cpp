// Opens the result screen and switches between its panels.
#include "rewards/result/result_ui_manager.h"
#include "app/game_master.h"

#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "community/chat/chatting_popup_manager.h"
#include "core/base/interruptions.h"
#include "core/tables/lang.h"
#include "core/ui/ignore_clicks.h"
#include "data/player/hero_data.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/theme.h"
#include "heroes/hero_face.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "rewards/advisor/result_ui_lulu_advice.h"
#include "rewards/result/result_rules.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_reward_detail.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using namespace result_rules;
using battle::hub;

REGISTER(ResultUIManager)

namespace {

constexpr float strayPressTime = 1;  // seconds; the next press may be meant for the chat, which has just closed

constexpr const char* noDeeds = "0\n0\n0\n0\n0";

// Returns the heroes by slot, nullptr for an empty one. In a duel the opponents follow.
std::vector<Ref<StageUnitStatus>> getHeroStatus() {
  std::vector<Ref<StageUnitStatus>> heroes;
  for (const GameObject& hero : battle::heroes()->heros)
    heroes.push_back(hero ? hero->get<StageUnitStatus>() : nullptr);
  return heroes;
}

Deeds deedsOf(const StageUnitStatus& hero) {
  const auto& stat = *hero.dmgStat;
  return {int(stat.commonGiveDamage + stat.skillGiveDamage), int(stat.commonGetDamage + stat.skillGetDamage),
          stat.skillUseCount, hero.GetAccuracyRate(), hero.GetEvadeRate()};
}

void clearTheBattleScreen() {
  ChattingPopupManager::Instance()->CloseChattingPanel();
  ChattingPopupManager::Instance()->SetAlramPanel(nullptr);
  hub()->battleManager->CloseSettingPanel();
  hub()->battleManager->CloseExitPopup();  // the player may have opened it while the result was pending
  hub()->StageUI->setActive(false);
  hub()->BattleUI->setActive(false);
}

bool isDefenceScene() { return GameMaster::Instance()->LoadedScene == GameMaster::WARISLAND_DEFENCE; }

}  // namespace

// ---- Opening

void ResultUIManager::onCreated() {
  listen(ConquestGameManager::OnChangeGameData, &ResultUIManager::followConquest);
  ConquestGameManager::OnGain.add(Ref<Object>(this), [this](const auto&) { followConquest(); });
}

void ResultUIManager::ResultOn(const Record& record, int) {
  resultUiData = record;
  open(*record);
  if (record->isWin || record->kind == GameMaster::WARISLAND_DEFENCE) {
    revealRewards();
  } else {
    resultDefeatEffect->setActive(true);
    toGuideButton->setActive(true);
    LuluAdvice->InitUI(record, GetHeroDataList());
    DefeatPanel->setActive(true);
  }
  if (record->kind == GameMaster::LEAGUE || record->kind == GameMaster::FRIENDLY)
    gradeupDirection = start(gradeUpDirection(record));
  PartyGain->setActive(record->isWin && record->kind == GameMaster::CONQUEST);
  followConquest();
  SetOccupyBattleButton();
}

void ResultUIManager::ResultOn(const Records& rounds, bool isWin) {
  resultUiDataList = rounds;
  ResultUIData run;
  run.kind = GameMaster::WARISLAND_DEFENCE;
  run.isWin = isWin;
  open(run);
  offerDefenceAdvice();
  revealRewards();
  SetOccupyBattleButton();
}

// Turns the defeat into a victory or, if the party has won without the player, into a battle that has just ended.
void ResultUIManager::takeBackDefeat(bool isWin) {
  if (resultUiData->isWin || (!isWin && !resultDefeatEffect->active())) return;  // done before
  resultUiData->isWin = isWin;
  resultDefeatEffect->setActive(false);
  resultWinEffect->setActive(isWin);
  writeHeader(*resultUiData);
  GoUnitPanel();
  toGuideButton->setActive(false);
}

void ResultUIManager::open(const ResultUIData& outcome) {
  const bool closesWindow = isNow(Moment::Window);
  clearTheBattleScreen();
  object().setActive(true);
  if (closesWindow) IgnoreClicks::ON(*this, strayPressTime);
  followTutorial();
  DetailPanel->InitData(GetHeroDataList(), resultUiData);
  writeHeader(outcome);
  SetUI();
  start(revealHeroes());
}

// Called each frame, as a tutorial may end here or be skipped.
void ResultUIManager::followTutorial() const { TutorialMask->setActive(TutorialManager::Instance()->isPlayTutorial()); }

// Returns a blank record if a defence has ended before any round was reported.
ResultUIManager::Record ResultUIManager::lastRecord() const {
  if (resultUiData) return resultUiData;
  if (!resultUiDataList.empty()) return resultUiDataList.back();
  const Record blank = std::make_shared<ResultUIData>();
  blank->kind = GameMaster::Instance()->LoadedScene;
  return blank;
}

void ResultUIManager::writeHeader(const ResultUIData& outcome) {
  const struct {
    Ref<Sprite> picture;
    const char* word;
  } verdicts[] = {
      {winSprite, "BANNER_VICTORY"}, {loseSprite, "BANNER_DEFEAT"}, {completeSprite, "BATTLE_RESULT_ENDED"}};

  const Header header = headerOf(outcome);
  const auto& verdict = verdicts[int(header.verdict)];
  resultImage->setSprite(verdict.picture);
  resultWord->setText(Lang::MSG(verdict.word));
  resultWord->setColor(header.verdict == Verdict::won ? themeColor("reward") : resultTitle->color());
  resultTitle->setText(header.title);

  showWayOn(header);
  startButtonIconImage->object().setActive(!header.showsBoss);
  startButtonFaceImage->object().setActive(header.showsBoss);
  if (header.showsBoss) startButtonFaceImage->setSprite(HeroFace::GET_FACE_SPRITE(bossPrefabName));
}

// ---- Heroes

std::vector<SharedRef<HeroData>> ResultUIManager::GetHeroDataList() const {
  std::vector<SharedRef<HeroData>> own;
  for (const Ref<StageUnitStatus>& hero : getHeroStatus())
    if (hero && hero->GetHeroData()->IsOwn) own.push_back(hero->GetHeroData());
  return own;
}

void ResultUIManager::putOnCard(const GameObject& mark, const HeroData& hero) const {
  const std::vector<Ref<StageUnitStatus>> heroes = getHeroStatus();
  for (std::size_t slot = 0; slot < std::min(heroes.size(), units.size()); ++slot)
    if (heroes[slot] && heroes[slot]->GetHeroData().get() == &hero) mark->setParent(units[slot]);
}

// Opponents have no card, but compete for the badges.
void ResultUIManager::SetUI() {
  std::vector<Ref<StageUnitStatus>> heroes = getHeroStatus();
  if (heroes.size() < units.size()) heroes.resize(units.size());
  std::vector<Deeds> deeds;
  for (const Ref<StageUnitStatus>& hero : heroes) deeds.push_back(hero ? deedsOf(*hero) : Deeds());

  for (std::size_t slot = 0; slot < units.size(); ++slot) {
    const Ref<StageUnitStatus> hero = heroes[slot];
    StatusTitle[slot]->setText(deedCaptions());
    StatusValue[slot]->setText(hero ? deedValues(deeds[slot]) : noDeeds);
    unitImages[slot]->setEnabled(bool(hero));
    if (!hero) continue;
    unitImages[slot]->setSprite(hero->getUnit()->GetHeroImage(hero->GetHeroData()->GetSkinID()));
    if (hero->isDie()) unitImages[slot]->setMaterial(grayscale);
  }

  for (const Badge& badge : badgesOf(deeds)) {
    if (badge.hero >= bestContainers.size()) continue;
    const GameObject label = copy(BestPrefeb, bestContainers[badge.hero]);
    label->getInChildren<Text>()->setText(Lang::MSG(badge.key));
    label->setActive(true);
  }
}

Sequence ResultUIManager::revealHeroes() {
  for (const GameObject& card : units) {
    co_await seconds(UnitsAnimationTime);
    card->setActive(true);
  }
}

// ---- Panels

void ResultUIManager::OnClickReward(Reward reward) {
  const bool leadsToRanking = reward == Reward::Point || reward == Reward::BoxPoint || reward == Reward::Rank;
  if (leadsToRanking && resultUiData && resultUiData->kind == GameMaster::STAGE && !resultUiData->isRanked()) return;
  RewardsPanel->setActive(false);
  DefeatPanel->setActive(false);
  DetailPanel->object().setActive(true);
  if (resultUiData)
    DetailPanel->ShowDetail(reward, resultUiData);
  else
    DetailPanel->ShowDetail(reward, resultUiDataList);
}

void ResultUIManager::OnClickRewardDetail() {
  DetailPanel->object().setActive(false);
  DetailPanel->DisableSelectHero();
  const bool isDefeat = resultUiData && !resultUiData->isWin && resultUiData->kind != GameMaster::WARISLAND_DEFENCE;
  (isDefeat ? DefeatPanel : RewardsPanel)->setActive(true);
}

void ResultUIManager::GoAdvicePanel() {
  OnClickRewardDetail();
  PartyGain->setActive(false);
  if (isDefenceScene()) {
    DefeatPanel->setActive(true);
    RewardsPanel->setActive(false);
  }
  unitPanel->setActive(false);
  if (LuluAdvice->IsInit())
    LuluAdvice->SetAdvicePage();
  else
    LuluAdvice->InitUI(lastRecord(), GetHeroDataList());
}

void ResultUIManager::GoUnitPanel() {
  unitPanel->setActive(true);
  LuluAdvice->object().setActive(false);
  markAdvice(false);
  const bool isConquest = lastRecord()->kind == GameMaster::CONQUEST;
  if (!isConquest && !isDefenceScene()) return LuluAdvice->SetAdvicePageLuluDesc();
  DefeatPanel->setActive(false);
  if (isConquest) {
    toGuideButton->setActive(true);
    return PartyGain->setActive(true);
  }
  RewardsPanel->setActive(true);
  offerDefenceAdvice();
}

void ResultUIManager::markAdvice(bool isOpen) const {
  toGuideButton->find("Highlight")->setActive(isOpen);
  toGuideButton->get<CanvasGroup>()->touch = !isOpen;
}

// Offers advice unless the run has reached the last round of all.
void ResultUIManager::offerDefenceAdvice() const {
  toGuideButton->setActive(DefenceManager::Instance()->lastClearRound != DefenceWaveScript::GET_LAST_ROUND());
}
