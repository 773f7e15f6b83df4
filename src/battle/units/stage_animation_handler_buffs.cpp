// The buffs that a unit casts with its skills or drops when it breaks, and the texts that float over it.
#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/fx/fx_effect.h"
#include "battle/loading/stage_resource_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "data/tables/buff_script.h"

using namespace engine;
using BUFF_KIND = Unit::BUFF_KIND;
using TEXT_TYPE = BuffTextManager::TEXT_TYPE;

namespace {

// An empty table reference becomes 0, which the loops in addBuff and addBuffShowRoom skip with
// their test for id > 0.
int idOf(const TableRow<BuffScript>& buff) { return buff ? buff->ID : 0; }

// Covers only the two buffs meant for targets. MyBuff is left out because it goes to the caster.
SkillBuffs targetBuffsOf(const HeroSkill& skill) { return {idOf(skill.Buff1), idOf(skill.Buff2), skill.IsLoopSkill()}; }

// Shows the pickup effect where the object broke. The effect comes from the object pool and must
// go back there, so doDestroy gets its running time as the delay.
void showDrop(const SceneObject& broken, const BuffScript& buff) {
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  // The name is built from Division, so a Division of 3 asks for item_buff03. A division without a
  // prefab of its own falls back to item_buff00.
  GameObject prefab = pool->loadingprefabs->getPrefab("item_buff0" + std::to_string(buff.Division));
  if (!prefab) prefab = pool->loadingprefabs->getPrefab("item_buff00");
  const GameObject effect = pool->doInstantiate(prefab, broken.position(), noRotation);
  if (!effect) return;
  // The effect becomes a sibling of the broken object, not its child, so it doesn't depend on that
  // object staying active.
  effect->setParent(broken.parent(), Keep::World);
  pool->doDestroy(effect, effect->get<FxEffect>()->_totalTime);
}

struct Words {
  const char* key;  // nullptr: no text
  TEXT_TYPE type = TEXT_TYPE::BUFF;
};

// Chooses the text key for a buff kind that has blocked something. NONE shares the resistance text
// with the specific resistances, and the named wards have a text each.
Words wardedOffBy(BUFF_KIND kind) {
  switch (kind) {
    using enum Unit::BUFF_KIND;
    case NONE:
    case BUFF_KNOCK_DOWN_RESIST:
    case BUFF_STUN_RESIST:
    case BUFF_KNOCK_BACK_RESIST:
    case BUFF_FEAR_RESIST:
    case BUFF_SLEEP_RESIST:
    case BUFF_SILENCE_RESIST:
    case BUFF_PROVOKE_RESIST:
    case BUFF_DONT_MOVE_RESIST:
    case BUFF_BAD_BUFF_IMMUNE_RESIST:
    case BUFF_PULLING_RESIST: return {"Resistance", TEXT_TYPE::RESISTANCE};
    case BUFF_SUPER_DEF: return {"SUPER_DEFENCE"};
    case BUFF_GOOD_BUFF_IMMUNE: return {"Reject"};
    case BUFF_BAD_BUFF_IMMUNE: return {"BAD_BUFF_IMMUNE"};
    // A null key ends up as an empty string in SetBuffText, which is still passed on with the type
    // BUFF.
    default: return {nullptr};
  }
}

}  // namespace

// Without a current skill the result is empty. A skill without target buffs still gives a value,
// with both IDs 0.
std::optional<SkillBuffs> StageAnimationHandler::GetCurrentSkillBuff() const {
  const HeroSkill* skill = GetCurrentSkill();
  if (!skill) return {};
  return targetBuffsOf(*skill);
}

// Applies the buffs of the current skill: MyBuff to the caster, Buff1 and Buff2 to the chosen
// targets. A skill with none of the three returns before any targets are searched.
void StageAnimationHandler::addBuff() {
  const HeroSkill* skill = GetCurrentSkill();
  if (!skill || !(skill->Buff1 || skill->Buff2 || skill->MyBuff)) return;
  // The caster's own buff may move or hide the caster, so the targets are chosen first.
  Units targets;
  aihandler->getSkillTarget(*skill, targets, true);
  // Evaluated before the caster's own buff is added, so the answer belongs to the animation with
  // which the skill was cast.
  const bool travelsWithProjectiles = isEventHaveBuff();
  if (skill->MyBuff) buffHandler->addActiveBuff(skill->MyBuff->ID, object(), skill->IsLoopSkill());
  // The clip's throw events deliver the target buffs in this case. Going on would apply them a
  // second time, at the moment of the cast.
  if (travelsWithProjectiles) return;

  for (const Actor& target : targets)
    for (const int id : {idOf(skill->Buff1), idOf(skill->Buff2)})
      if (const StageAIHandler* ai = StageAIHandler::of(target); id > 0 && ai && ai->buffHandler)
        ai->buffHandler->addActiveBuff(id, object(), skill->IsLoopSkill());
}

// Looks for buff-throwing events in the clip of the current skill. Without an animation or a clip
// the answer is false, so the buffs are then applied directly.
bool StageAnimationHandler::isEventHaveBuff() const {
  const Animation played = GetCurrentSkillAnimation();
  return played && played->clip && std::ranges::any_of(played->clip->events, [](const ClipEvent& event) {
           return event.name == "ThrowBuffEvent" || event.name == "ThrowAheadBuffEvent";
         });
}

// The show room variant of addBuff. It takes one given target instead of asking the AI, and a null
// target still lets the caster get its own buff.
void StageAnimationHandler::addBuffShowRoom(const Actor& target) {
  if (!script) return;
  const HeroSkill& skill = script->GetSkill(GetSkillIndex(IsFixSkillState()));
  if (skill.MyBuff) buffHandler->addActiveBuffShowRoom(skill.MyBuff->ID, object());
  const Ref<StageBuffHandler> other = target ? target->get<StageBuffHandler>() : nullptr;
  if (!other || isEventHaveBuff()) return;
  for (const int id : {idOf(skill.Buff1), idOf(skill.Buff2)})
    if (id > 0) other->addActiveBuffShowRoom(id, object());
}

// Gives the dropped buff to the targets with no caster. An unknown ID does nothing, while an empty
// target list still shows the effect.
void StageAnimationHandler::AddDropBuff(int buffId, const Units& targets) {
  const TableRow<BuffScript> buff = BuffScript::GET(buffId);
  if (!buff) return;
  showDrop(object(), *buff);
  for (const Actor& target : targets)
    if (const StageAIHandler* ai = StageAIHandler::of(target); ai && ai->buffHandler)
      ai->buffHandler->addActiveBuff(buffId, nullptr);
}

// Every text of this class goes through here. It is dropped silently when the unit is inactive or
// the text manager isn't there.
void StageAnimationHandler::SetBuffText(TEXT_TYPE type, const std::string& text, bool isBigSize, bool isNeedCheckKind,
                                        BUFF_KIND buffkind) {
  if (!object().activeInTree() || !resourcemanager || !resourcemanager->bufftextmanager) return;
  resourcemanager->bufftextmanager->CheckBuffText(object(), type, text, isBigSize, isNeedCheckKind, buffkind);
}

// Picks text, type and check from the kind alone: BUFF_STUN_RESIST gives the resistance text
// without a check, BUFF_SUPER_DEF gives its own text with one.
void StageAnimationHandler::SetBuffText(BUFF_KIND buffkind) {
  const Words words = wardedOffBy(buffkind);
  const bool isWard = words.type != TEXT_TYPE::RESISTANCE;  // such a text is only right while the unit has the buff
  SetBuffText(words.type, words.key ? Lang::MSG(words.key) : "", false, isWard, buffkind);
}
