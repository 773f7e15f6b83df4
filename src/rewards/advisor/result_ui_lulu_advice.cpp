#include "rewards/advisor/result_ui_lulu_advice.h"

#include <algorithm>

#include "app/game_master.h"
#include "core/tables/lang.h"
#include "core/ui/fade.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/number.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "rewards/advisor/result_ui_auto_equip.h"
#include "rewards/resource_cell.h"
#include "rewards/result/result_rules.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;

REGISTER(ResultUILuluAdvice)

namespace {

using Heroes = ResultUILuluAdvice::Heroes;

constexpr float speechDelay = 0.35f;  // seconds
constexpr float fadeTime = 0.33f;
constexpr int lastGuidedChallenge = 3;  // players who are further know how heroes are upgraded

bool IsLowRankTech(const Heroes& heroes, int level) {
  return std::ranges::any_of(heroes, [level](const auto& hero) { return std::min(hero->Rank, hero->Tech) <= level; });
}

bool IsAllLegendary(const Heroes& heroes) {
  const auto isLegendary = [](int mod) { return rankOfResource(RecordTypes::Kind::Mod, mod) >= UIDefine::LEGENDARY; };
  return std::ranges::all_of(heroes, [&](const auto& hero) {
    return hero->Item && hero->Item->Rank >= UIDefine::LEGENDARY && std::ranges::all_of(hero->ModID, isLegendary);
  });
}

int challengeIndex() { return result_rules::challengeReached(GameMaster::Instance()->SelectedStageID); }

bool IsLowRankTechForWorld(const Heroes& heroes) {
  const TableRow<StageDataScript> stage = GameMaster::Instance()->GetSelectedStageData();
  if (!stage) return false;
  const std::string& levels =
      stage->ChallengeValue[std::min(std::size_t(challengeIndex()), stage->ChallengeValue.size() - 1)];
  return IsLowRankTech(heroes, parseInt(levels.substr(0, levels.find(';'))).value_or(0) - 1);
}

// Returns the level up to which a hero's rank or tech counts as weak; nullopt if the player is no beginner in that
// mode.
std::optional<int> beginnersLevel(GameMaster::SceneType kind) {
  const UserRecord& record = *UserRecord::Instance();
  if (kind == GameMaster::LEAGUE && UserRecord::LEAGUE_GRADE_TO_INT(record.LeagueWP) <= 1) return 20;
  if (kind == GameMaster::WARISLAND_SUMMON && record.SummonRank == 1) return 50;
  if (kind == GameMaster::WARISLAND_DEFENCE && record.TotalDefenceRound <= 10) return 30;
  return std::nullopt;
}

}  // namespace

ResultUIManager& ResultUILuluAdvice::screen() const { return *object().getInParents<ResultUIManager>(); }

bool ResultUILuluAdvice::isDefence() const { return resultData->kind == GameMaster::WARISLAND_DEFENCE; }

void ResultUILuluAdvice::InitUI(SharedRef<ResultUIData> data, const Heroes& heroes) {
  resultData = std::move(data);
  autoEquipUI->SetHeroDatas(heroes);
  adviceKind = CheckPanel(heroes);
  const bool knowsTheWay = resultData->kind == GameMaster::STAGE && adviceKind == RANK_TECH_UPGRADE &&
                           challengeIndex() > lastGuidedChallenge;
  if (!knowsTheWay) return SetAdvicePage();
  GoHeroButton->setActive(true);
  screen().GoUnitPanel();
}

ResultUILuluAdvice::ADVICE_KIND ResultUILuluAdvice::CheckPanel(const Heroes& heroes) const {
  const ADVICE_KIND forTheSeasoned = IsAllLegendary(heroes) ? GO_BOOK_VIEW : MOD_ITEM_EQUIP;
  switch (resultData->kind) {
    case GameMaster::STAGE: return IsLowRankTechForWorld(heroes) ? RANK_TECH_UPGRADE : forTheSeasoned;
    case GameMaster::LEAGUE:
    case GameMaster::WARISLAND_SUMMON:
    case GameMaster::WARISLAND_DEFENCE: {
      const std::optional<int> level = beginnersLevel(resultData->kind);
      if (!level) return forTheSeasoned;
      return autoEquipUI->IsEnableAutoEquip() || !IsLowRankTech(heroes, *level) ? MOD_ITEM_EQUIP : RANK_TECH_UPGRADE;
    }
    case GameMaster::FRIENDLY: return GO_BOOK_VIEW;
    default: return adviceKind;
  }
}

// ---- Pages

void ResultUILuluAdvice::SetAdvicePage() {
  object().setActive(true);
  screen().markAdvice(true);
  speaking.stop();
  speaking = start(ActiveDefeatHelp());
  GoHeroButton->setActive(true);
  switch (adviceKind) {
    case RANK_TECH_UPGRADE: return InitRankTechUpgrade();
    case MOD_ITEM_EQUIP: return InitModItemEquip();
    case GO_BOOK_VIEW: return InitGoBookView();
  }
}

void ResultUILuluAdvice::InitRankTechUpgrade() {
  ToUnitButton->setActive(true);
  UnitPanel->setActive(false);
  start(SetAlphaGuideImage(RecommendRankTechUpgrade));
}

void ResultUILuluAdvice::InitModItemEquip() {
  start(SetAlphaGuideImage(RecommendModItemEquip));
  autoEquipUI->InitUI();
}

// After a defence, ToUnitButton also leads back to the rewards.
void ResultUILuluAdvice::InitGoBookView() {
  ToUnitButton->setActive(isDefence());
  UnitPanel->setActive(true);
  screen().toGuideButton->setActive(false);
  GoBookButton->setActive(true);
}

void ResultUILuluAdvice::onDisabled() {
  for (const GameObject& button : {ToUnitButton, StartAutoEquipButton})
    if (button) button->setActive(false);
}

Sequence ResultUILuluAdvice::SetAlphaGuideImage(Ref<CanvasGroup> picture) {
  picture->object().setActive(true);
  picture->alpha = 0;
  return fadeTo(picture, 1, fadeTime);
}

// ---- Texts

const char* ResultUILuluAdvice::adviceText() const {
  if (adviceKind == GO_BOOK_VIEW) return "BATTLE_RESULT_DEFEAT_DESC6";
  if (adviceKind == RANK_TECH_UPGRADE) return "LULU_ADVICE_TO_WIN_BATTLE_0";
  return autoEquipUI->IsEnableAutoEquip() ? "LULU_ADVICE_TO_WIN_BATTLE_1" : "LULU_ADVICE_TO_WIN_BATTLE_2";
}

Sequence ResultUILuluAdvice::ActiveDefeatHelp() {
  co_await seconds(speechDelay);
  SetHelpText("BATTLE_RESULT_DEFEAT_TITLE", adviceText());
  SetDefeatRewardRank();
}

void ResultUILuluAdvice::SetAdvicePageLuluDesc() {
  SetHelpText("BATTLE_RESULT_DEFEAT_TITLE", adviceText());
  SetDefeatRewardRank();
  if (adviceKind != MOD_ITEM_EQUIP) return;
  const bool canEquip = autoEquipUI->IsEnableAutoEquip();
  if (!canEquip) screen().toGuideButton->setActive(false);
  GoHeroButton->setActive(true);
  AutoEquipButton->setActive(canEquip);
}

// Also cancels the delayed text, which is outdated now.
void ResultUILuluAdvice::SetHelpText(const std::string& titleKey, const std::string& textKey) {
  speaking.stop();
  DefeatHelpTitle->setText(Lang::MSG(titleKey));
  DefeatHelpDesc->setText(Lang::MSG(textKey));
}

void ResultUILuluAdvice::SetDefeatRewardRank() {
  if (resultData->kind != GameMaster::LEAGUE || DefeatRewardRank->active()) return;
  DefeatRewardRank->setActive(true);
  DefeatRewardRank->get<Animator>()->play("on");
  DefeatRewardRank->find("Text")->get<Text>()->setText(resultData->GetWinPointString());
}
