#include "battle/terrain/knock_down_object_handler.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/units/config.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/buff_script.h"

using namespace engine;
using TEXT_TYPE = BuffTextManager::TEXT_TYPE;

REGISTER(KnockDownObjectHandler)

namespace {

constexpr float pillarWidth = 3, pillarLength = 15;

}  // namespace

void KnockDownObjectHandler::CheckCollision() {
  const TableRow<BuffScript> blow =
      BuffScript::GET(Config::BUFF_ID_PILLAR_KNOCK_DOWN);  // has the text, and how far the units slide
  if (!blow) return;
  Units everybody, struck;
  battle::units()->getAll(true, everybody);
  BattleTargetManager::getRangeList(object(), everybody, object().right(), HeroSkill::TYPE::LINE, pillarWidth,
                                    pillarLength, struck);
  for (const GameObject& unit : struck) {
    const Ref<StageAnimationHandler> actions = unit ? unit->get<StageAnimationHandler>() : nullptr;
    if (!actions) continue;
    actions->SetBuffText(blow->IsDebuff() ? TEXT_TYPE::DEBUFF : TEXT_TYPE::BUFF, blow->BuffToString());
    actions->SendKnockDown(Vec3(object().position().x, 0, unit->position().z), blow->Value);
  }
}
