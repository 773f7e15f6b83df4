#include "heroes/hero/hero_upgrade_panel.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/popup_message.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "engine/ui/theme.h"
#include "heroes/hero/hero_3d_viewer.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero/hero_texts.h"
#include "heroes/hero/hero_upgrade_script.h"
#include "rules/levels.h"

using namespace engine;

REGISTER(HeroUpgradePanel)

namespace {

constexpr Color tooDear = Color::rgb(0xFF7A6B);

// Whether the table of prices has a step from this level.
bool hasStepFrom(int level) { return level < int(HeroUpgradeScript::GET_LIST().size()); }

std::string planText(int level, int planned) {
  if (planned == level) return std::to_string(level);
  return format("{0} → <color={1}>{2}</color>", level, HeroBookView::COLOR_FOR_UPGRADE, planned);
}

std::string chanceText(int level) {
  return hasStepFrom(level) ? std::to_string(level::overclockChance(level)) + "%" : "-";
}

void showPrice(Text& label, int price, int purse) {
  label.setText(price == 0 ? "" : written(price));
  label.setColor(price > purse ? tooDear : themeColor("text"));
}

}  // namespace

bool HeroUpgradePanel::isFullyUpgraded(const HeroData& hero) { return level::isHighest(hero.Rank, hero.Tech); }

void HeroUpgradePanel::reset() {
  const bool overclocks = isFullyUpgraded(*heroData);
  for (const GameObject& part : UpgradeUI) part->setActive(!overclocks);
  for (const GameObject& part : OverclockUI) part->setActive(overclocks);
  Title->setText(Lang::MSG(overclocks ? "OVERCLOCK" : "UPGRADE"));
  newRank = heroData->Rank;
  newTech = heroData->Tech;
  showPlan();
}

// ---- Plan

void HeroUpgradePanel::OnClickRankUp() {
  if (heroData && newRank < level::highest) planRank(newRank + 1, newTech);
}
void HeroUpgradePanel::OnClickRankDown() {
  if (newRank > heroData->Rank) planRank(newRank - 1, newTech);
}
void HeroUpgradePanel::OnClickTechUp() {
  if (heroData && newTech < level::highest) planTech(newRank, newTech + 1);
}
void HeroUpgradePanel::OnClickTechDown() {
  if (newTech > heroData->Tech) planTech(newRank, newTech - 1);
}
void HeroUpgradePanel::OnClickRankOverclock() {
  if (hasStepFrom(heroData->Rank)) planRank(heroData->Rank + 1, heroData->Tech);
}
void HeroUpgradePanel::OnClickTechOverclock() {
  if (hasStepFrom(heroData->Tech)) planTech(heroData->Rank, heroData->Tech + 1);
}

// These also open the tab that shows the effect of the change.
void HeroUpgradePanel::planRank(int rank, int tech) {
  newRank = rank;
  newTech = tech;
  HeroBook().OnClickMainPanel();
  showPlan();
}
void HeroUpgradePanel::planTech(int rank, int tech) {
  newRank = rank;
  newTech = tech;
  HeroBook().OnClickAbilityPanel();
  showPlan();
}

int HeroUpgradePanel::gold() const { return HeroUpgradeScript::GOODS_FOR_RANK(heroData->Rank, newRank); }
int HeroUpgradePanel::chips() const { return HeroUpgradeScript::GOODS_FOR_TECH(heroData->Tech, newTech); }

bool HeroUpgradePanel::mayApply() const { return heroData && (newRank > heroData->Rank || newTech > heroData->Tech); }

void HeroUpgradePanel::heroShown() {
  if (shows(HeroBook().LastUpdateHeroData)) showPlan();
}

void HeroUpgradePanel::showPlan() {
  const HeroData& hero = *heroData;
  RankPlan->setText(planText(hero.Rank, newRank));
  RankGain->setText(rankGainText(hero, newRank));
  TechPlan->setText(planText(hero.Tech, newTech));
  showPrice(*GoldText, gold(), UserData::Instance()->Gold);
  showPrice(*ChipText, chips(), UserData::Instance()->Chip);
  OverclockHint->setText(hasStepFrom(hero.Rank) || hasStepFrom(hero.Tech)
                             ? format(Lang::MSG("HERO_OVERCLOCK_HINT"), chanceText(hero.Rank), chanceText(hero.Tech))
                             : Lang::MSG("HERO_OVERCLOCK_DONE"));
  RankUp->setInteractable(newRank < level::highest);
  TechUp->setInteractable(newTech < level::highest);
  RankDown->setInteractable(newRank > hero.Rank);
  TechDown->setInteractable(newTech > hero.Tech);
  RankOverclock->setInteractable(hasStepFrom(hero.Rank));
  TechOverclock->setInteractable(hasStepFrom(hero.Tech));
  Apply->setInteractable(mayApply());
  HeroBook().SetValues(newRank, newTech);
}

// ---- Applying the plan

void HeroUpgradePanel::OnClickApply() {
  if (!mayApply()) return;
  const UserData& user = *UserData::Instance();
  const int missingGold = user.Gold < gold() ? gold() : 0, missingChips = user.Chip < chips() ? chips() : 0;
  if (missingGold > 0 || missingChips > 0) {
    PopupMessage::NOT_ENOUGH_GOLD_CHIP(missingGold, missingChips);
    return;
  }
  isFullyUpgraded(*heroData) ? overclock() : upgrade();
}

void HeroUpgradePanel::upgrade() {
  const auto upgraded = [this](bool) {
    start(HeroBook().HeroViewer->ShowUpgradeSucceed([this] {
      reset();
      if (isFullyUpgraded(*heroData)) Hide();
    }));
  };
  heroData->RequestUpgrade(newRank, newTech, whileAlive(upgraded));
}

void HeroUpgradePanel::overclock() {
  const auto tried = [this](bool succeeded) {
    Hero3DViewer& viewer = *HeroBook().HeroViewer;
    const auto ended = [this] { reset(); };
    start(succeeded ? viewer.ShowOverclockSucceed(ended) : viewer.ShowOverclockFailed(ended));
    succeeded ? viewer.ShowOverclockSucceedEffect() : viewer.ShowOverclockFailedEffect();
  };
  heroData->RequestOverclock(newRank, newTech, whileAlive(tried));
}
