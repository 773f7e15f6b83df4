// Keeps the battle's small widgets busy on their page of the gallery.
#include <cmath>

#include "battle/hud/battle_widgets.h"
#include "battle/hud/hp_gauge_handler.h"
#include "battle/hud/skill_panel.h"
#include "engine/base/format.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "modes/war_island/defence/defence_buff_card_select.h"

using namespace engine;

namespace {

struct BattlePage : Component {
  LOCAL_COMPONENT(BattlePage, Component)

  Ref<ResourcePanel> Resources;
  Ref<BattleLog> Log;
  Ref<DescBuffTimerHandler> Timer;
  Ref<SkillIconEffectHandler> Skill;
  Ref<HPGaugeHandler> Hunter;
  Ref<DefenceBuffCard> Card;
  FIELDS(Resources, Log, Timer, Skill, Hunter, Card)

  void pickUp(int type) {
    Resources->AddReSource(type, 3);
    Log->AddLog(format("Maren picks up three of kind {0}, looks round, and hopes that nobody has seen it.", type));
  }
  void useSkill() {
    Skill->setSkillUseEffect();
    charge = 0;
  }
  void makePassive(bool isPassive) { isPassive ? Skill->setPassive(true) : Skill->setActive(); }
  OPERATIONS(pickUp, useSkill, makePassive)

  void onCreated() override { Card->setLoading(); }
  void onStarted() override {
    Skill->object().get<Image>()->setSprite(SkillIconManager::getSkillIcon("skill_fire"));
    Hunter->initHPBar();
    Hunter->UpdateHPBar(60, 100);
    Hunter->setHunter("gold");
  }

  void onFrame() override {
    constexpr float fullCharge = 7;  // seconds
    Timer->setTimer(4 - float(std::fmod(gameClock().gameTime, 4.3)));
    charge = std::min(charge + gameClock().frameTime, fullCharge);
    Skill->showCount(int(charge), int(fullCharge));
  }

 private:
  float charge = 0;
};

}  // namespace
