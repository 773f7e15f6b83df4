// Icon of a hero's skill, with signs for what its buffs do. In battle, a dark cover shrinks as the hero collects the
// battle points for the skill.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/ui/theme.h"

class BuffScript;
class HeroSkill;

class SkillPanel : public engine::Component {
  COMPONENT(SkillPanel, engine::Component)
  using Picture = engine::Ref<engine::Image>;

  // `with_battle_point`: the skill begins uncharged. The lock isn't changed.
  void SetData(const HeroSkill& skill, bool with_battle_point);
  void SetMaxBattlePoint(int max) { maxBattlePoint = max; }
  void SetBattlePoint(int battle_point);
  bool IsReady() const;

  void SetEnable() { cover(false, false); }
  void SetDisable() { cover(true, false); }
  void SetLock() { cover(true, true); }
  void SetUnlock() { SetEnable(); }

  // SetBlackAndWhite greys out the skill of a dead hero, SetNormal restores its look.
  void SetBlackAndWhite(const engine::Ref<engine::Material>& material);
  void SetNormal() { SetBlackAndWhite(nullptr); }

  Picture Line, LinePassive;                   // the frame of an active and of a passive skill
  Picture BuffOrder0, BuffOrder1, BuffOrder2;  // the first buff's sign, and a coloured dot for each further one
  Picture BlackPanel, Lock;
  GameObject Effects;                                  // shown while the skill is ready
  std::vector<engine::Ref<engine::Sprite>> Divisions;  // by BuffScript::DIVISION
  std::vector<engine::ThemeColor> DivisionColors;
  FIELDS(Line, LinePassive, BuffOrder0, BuffOrder1, BuffOrder2, BlackPanel, Lock, Effects, Divisions, DivisionColors)

  void onFrame() override;

 private:
  void tint(engine::Image& dot, const BuffScript* buff) const;
  void cover(bool covered, bool locked);
  void show();

  int maxBattlePoint = 0;
  bool IsActiveSkill = false;
  bool isCovered = false, isCharged = false, isGrey = false;
  // Animation of the cover: the shares of the icon that it hides at the start and at the end, and the progress.
  float coverFrom = 1, coverTo = 1, coverProgress = 1;
};

// The pictures of skills, by name. A missing one is replaced by an empty icon.
class SkillIconManager {
 public:
  static engine::Ref<engine::Sprite> getSkillIcon(const std::string& name);
};
