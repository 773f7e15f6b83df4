// Page of the gallery that animates the battle's small widgets.
#include <cmath>

#include "battle/hud/battle_widgets.h"
#include "battle/hud/hp_gauge_handler.h"
#include "battle/hud/skill_panel.h"
#include "core/assets/resources.h"
#include "engine/base/format.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "modes/war_island/defence/defence_buff_card_select.h"

using namespace engine;

namespace {

// Widgets change here in two ways: the operations act once when called, while onFrame() keeps the
// timer and the skill's charge running. The card and the gauge are copied once at the start and
// then left alone.
struct BattlePage : Component {
  LOCAL_COMPONENT(BattlePage, Component)

  Ref<ResourcePanel> Resources;
  Ref<BattleLog> Log;
  Ref<DescBuffTimerHandler> Timer;
  Ref<SkillIconEffectHandler> Skill;
  GameObject Overhead, CardPlace;
  FIELDS(Resources, Log, Timer, Skill, Overhead, CardPlace)

  void pickUp(int type) {
    Resources->AddReSource(type, 3);
    Log->AddLog(format("Maren picks up three of kind {0}, looks round, and hopes that nobody has seen it.", type));
  }
  void useSkill() {
    Skill->setSkillUseEffect();
    charge = 0;
  }
  // The way back from passive is setActive(), not setPassive(false).
  void makePassive(bool isPassive) { isPassive ? Skill->setPassive(true) : Skill->setActive(); }
  OPERATIONS(pickUp, useSkill, makePassive)

  void onStarted() override {
    Skill->object().get<Image>()->setSprite(SkillIconManager::getSkillIcon("skill_fire"));
    showCard();
    showHunter();
  }

  void onFrame() override {
    constexpr float fullCharge = 7;  // seconds
    // Counts down from 4 and starts again after 4.3 seconds: at 5 seconds the remainder is 0.7 and
    // the timer gets 3.3. In the last 0.3 seconds of a round it gets values just below zero.
    Timer->setTimer(4 - float(std::fmod(gameClock().gameTime, 4.3)));
    charge = std::min(charge + gameClock().frameTime, fullCharge);
    // The casts drop the fraction, so a charge of 5.9 is passed on as 5, and 7 is reached only at
    // full charge.
    Skill->showCount(int(charge), int(fullCharge));
  }

 private:
  // These two load templates of the battle's content package. The gallery's scene file doesn't contain them, so that
  // the other pages work without that package.
  void showCard() const {
    // The leading :: is needed, as plain Resources means this class's panel field here.
    const GameObject card = copy(::Resources::Load<SceneObject>("DefenceBuffCard"), CardPlace);
    card->get<Image>()->setSprite(::Resources::Load<Sprite>("defence/defence_card_none"));
    card->setActive(true);
    card->get<DefenceBuffCard>()->setLoading();
  }
  void showHunter() const {
    const Ref<HPGaugeHandler> hunter = copy(::Resources::Load<SceneObject>("HPGauge"), Overhead)->get<HPGaugeHandler>();
    hunter->initHPBar();
    hunter->UpdateHPBar(60, 100);
    hunter->setHunter("gold");
  }

  // Seconds of game time since the last useSkill(), capped at fullCharge.
  float charge = 0;
};

}  // namespace
