/*
 * Fills the defence page from the player's record and the script tables. Showing the page runs
 * showProgress, which takes the next start round, derives the boss round from it and passes it to
 * initBossInfo. That looks for a boss among the units of the round's first wave, and showBoss
 * writes its values into the labels.
 */
#include "modes/war_island/defence/sub_view_defence.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "modes/campaign/drops/environment_popup_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "rules/defence.h"
#include "tutorial/guides.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(SubViewDefence)

namespace {

std::string listed(const std::string& text) { return "- " + text; }

std::string resistanceOf(const StageUnitScript& unit) {
  // A unit without a resistance gets a question mark in place of the name.
  const std::string what = unit.resistance == Unit::RESISTANCE::NONE ? "?" : Lang::MSG(nameOf(unit.resistance));
  return twoWords(what, Lang::MSG("RESISTANCE"));
}

}  // namespace

int SubViewDefence::calculrationBossRound(int startRound) {
  if (startRound == 100) return startRound;
  // Start rounds that end in 1 or 6 lead to the next multiple of ten: 31 + 9 and 36 + 4 both give
  // 40. Round 100 is its own boss round.
  return startRound + (startRound % 10 == 1 ? 9 : 4);
}

void SubViewDefence::onCreated() { followAccount(*this, &SubViewDefence::showProgress); }

void SubViewDefence::onEnabled() {
  showStartPanel(true);
  showProgress();
  TutorialManager::Instance()->CheckEventTutorial(Tutorial::FIRST_DEFENCE_VIEW);
  TutorialManager::Instance()->goEventTutorial();
}

void SubViewDefence::showProgress() {
  const UserRecord& record = *UserRecord::Instance();
  const int first = DefenceManager::nextStartRound();
  DefenceText->setText(format(Lang::MSG("DEFENCE_LAST_ROUND"), record.TotalDefenceRound));
  StartText->setText(format(Lang::MSG("DEFENCE_START_ROUND"), first));
  FellowshipDefenceText->setText(WarIslandView::playsLeftText(record.DailyDefencePlay, record.DailyDefenceWinMAX));
  initBossInfo(calculrationBossRound(first));
}

void SubViewDefence::OnClickEnvironment() { EnvironmentPopupManager::SetDefencePopup(); }

void SubViewDefence::initBossInfo(int bossRound) const {
  const std::vector<int> ids = DefenceWaveScript::GET_ROUND(bossRound, DefenceWaveScript::WAVE1);
  // If the table has no such wave, the labels keep what they showed before.
  if (ids.empty()) return;
  BossTitle->setText(format(Lang::MSG("DEFENCE_BOSS_TITLE"), bossRound));
  for (const int id : ids)
    if (const TableRow<StageUnitScript> unit = StageUnitScript::GET(id); unit && unit->kind == Unit::KIND::BOSS)
      return showBoss(*unit, defence::rankOfRound(bossRound));
}

void SubViewDefence::showBoss(const StageUnitScript& boss, int rank) const {
  BossImage->setSprite(HeroFace::GET_FACE_SPRITE(boss.prefab));
  // The hit points are calculated for the rank that belongs to the boss round, so the same boss
  // shows other values in a later round.
  BossDesc->setText(format("?\n{0} {1}", Lang::MSG("Hp"), written(HeroData(boss.id, rank, 0).Hp)));
  BossATKType->setText(listed(Lang::MSG(int(boss.hero_atk_type) != 0 ? "HERO_ATK_TYPE_RANGE" : "HERO_ATK_TYPE_MELEE")));
  BossResistanceType->setText(listed(resistanceOf(boss)));
  BossSkill3->setText(listed(boss.GetSkill(StageUnitScript::fixedSkill).GetSkillNameWithBattlePoint()));
  BossSkill4->setText(listed(boss.GetSkill(StageUnitScript::additionalSkill1).GetSkillNameWithBattlePoint()));
}
