#include "heroes/hero/hero_skill_panel.h"

#include "battle/hud/skill_panel.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero/hero_texts.h"

using namespace engine;
using Skill = HeroSkillPanel::Skill;

REGISTER(HeroSkillPanel)

namespace {

constexpr int rankToChoose = StageUnitScript::REQ_RANK_ADDITIONAL_SKILL2;

bool isPassedOver(const HeroData& hero, Skill skill) {
  return skill >= Skill::additional1 && &HeroSkillPanel::skillOf(hero, skill) != &hero.GetSelectedSkill();
}

}  // namespace

const HeroSkill& HeroSkillPanel::skillOf(const HeroData& hero, Skill skill) {
  if (skill == passive) return hero.GetPassiveSkill();
  if (skill == fixed) return hero.GetFixedSkill();
  return skill == additional1 ? hero.GetAdditionalSkill1() : hero.GetAdditionalSkill2();
}

int HeroSkillPanel::rankFor(Skill skill) {
  if (skill < additional1) return 0;
  return skill == additional1 ? StageUnitScript::REQ_RANK_ADDITIONAL_SKILL1 : rankToChoose;
}

void HeroSkillPanel::SetData(SharedRef<HeroData> hero) {
  heroData = std::move(hero);
  const std::array cells{PassiveSkillPanel, FixedSkillPanel, AdditionalSkillPanel1, AdditionalSkillPanel2};
  for (const Skill skill : {passive, fixed, additional1, additional2}) {
    cells[skill]->SetData(skillOf(*heroData, skill), false);
    showLock(*cells[skill], skill);
  }
}

void HeroSkillPanel::showLock(SkillPanel& cell, Skill skill) const {
  if (heroData->Rank < rankFor(skill)) return cell.SetLock();
  if (heroData->Rank >= rankToChoose && isPassedOver(*heroData, skill)) return cell.SetDisable();
  cell.SetUnlock();
}

void HeroSkillPanel::UpdateData() {
  if (lastAction) pick(*lastAction);
}

void HeroSkillPanel::pick(Skill skill) {
  lastAction = skill;
  if (!heroData) return;
  for (int i = 0; const GameObject& button : buttons) button->find("Highlight")->setActive(i++ == skill);
  SkillName->setText(skillOf(*heroData, skill).GetSkillNameWithBattlePoint());
  SkillDesc->setText(skillText(skillOf(*heroData, skill), heroData->Rank));
  const int points = skillOf(*heroData, skill).BattlePoint;
  Points->setText(points < 1 ? Lang::MSG("HERO_SKILL_PASSIVE") : format(Lang::MSG("HERO_SKILL_POINTS"), points));
  SkillCondition->object().setActive(heroData->IsOwn && heroData->Rank < rankFor(skill));
  SkillCondition->setText(format(Lang::MSG("HERO_SKILL_CONDITION"), rankFor(skill)));
  ChangeSkillButton->setActive(mayChoose() && isPassedOver(*heroData, skill));
}

bool HeroSkillPanel::mayChoose() const { return heroData && heroData->IsOwn && heroData->Rank >= rankToChoose; }

void HeroSkillPanel::OnClickChangeSkill() {
  if (!mayChoose()) return;
  const int choice = 1 - heroData->AdditionalSkillIndex;
  const auto answered = whileAlive([this, choice](const HeroChangeSkill& reply) {
    if (!reply.IsSucceed()) return;
    heroData->AdditionalSkillIndex = choice;
    SetData(heroData);
    UpdateData();
    if (const Ref<HeroBookView> book = object().getInParents<HeroBookView>()) book->refresh();
  });
  HeroChangeSkill::Request(heroData->ID(), choice, answered);
}
