#include "battle/hud/skill_panel.h"

#include "core/assets/resources.h"
#include "data/tables/buff_script.h"
#include "data/tables/hero_skill.h"
#include "engine/scene/clock.h"
#include "engine/ui/image.h"

using namespace engine;

REGISTER(SkillPanel)

namespace {

constexpr float coverGlide = 0.5f;  // seconds

}  // namespace

void SkillPanel::SetData(const HeroSkill& skill, bool with_battle_point) {
  IsActiveSkill = skill.isActiveSkill();
  Line->object().setActive(IsActiveSkill);
  LinePassive->object().setActive(!IsActiveSkill);

  const std::array<const BuffScript*, 4> buffs{skill.MyBuff.get(), skill.Buff1.get(), skill.Buff2.get(), nullptr};
  const auto order = buffs.begin() + (skill.MyBuff ? 0 : 1);
  const BuffScript::DIVISION plain = skill.Damage > 0 ? BuffScript::ATTACK : BuffScript::NONE;
  BuffOrder0->setSprite(Divisions.at(order[0] ? order[0]->Division : plain));
  tint(*BuffOrder1, order[1]);
  tint(*BuffOrder2, order[2]);

  maxBattlePoint = skill.BattlePoint;
  isCovered = with_battle_point;
  isCharged = false;
  coverTo = coverProgress = 1;
  BlackPanel->setFill(1);
  show();
}

void SkillPanel::tint(Image& dot, const BuffScript* buff) const {
  dot.setColor(buff ? DivisionColors.at(buff->Division).value : Color{0, 0, 0, 0});
}

// `battle_point` can exceed the maximum, because a buff may lower the cost.
void SkillPanel::SetBattlePoint(int battle_point) {
  isCharged = battle_point >= maxBattlePoint;
  cover(!isCharged, false);
  coverFrom = BlackPanel->fill();
  coverTo = isCharged ? 0 : 1 - float(battle_point) / float(maxBattlePoint);
  coverProgress = 0;
}

// Passive skills are excluded, because their points are always full.
bool SkillPanel::IsReady() const { return IsActiveSkill && isCharged && !isGrey; }

void SkillPanel::onFrame() {
  if (coverProgress >= 1) return;
  coverProgress = std::min(coverProgress + gameClock().frameTime / coverGlide, 1.f);
  BlackPanel->setFill(std::lerp(coverFrom, coverTo, coverProgress));
}

void SkillPanel::cover(bool covered, bool locked) {
  isCovered = covered;
  Lock->object().setActive(locked);
  show();
}

void SkillPanel::SetBlackAndWhite(const Ref<Material>& material) {
  isGrey = bool(material);
  for (const Picture& part : {Line, LinePassive, BuffOrder0, BuffOrder1, BuffOrder2, Lock}) part->setMaterial(material);
  show();
}

void SkillPanel::show() {
  BlackPanel->object().setActive(isCovered && !isGrey);
  Effects->setActive(IsReady());
}

Ref<Sprite> SkillIconManager::getSkillIcon(const std::string& name) {
  const Ref<Sprite> icon = Resources::Load<Sprite>("skill_icon/" + name);
  return icon ? icon : Resources::Load<Sprite>("skill_icon/icon_none");
}
