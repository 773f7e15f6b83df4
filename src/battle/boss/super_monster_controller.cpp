#include "battle/boss/super_monster_controller.h"

#include <optional>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/parts_animation_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/base/id_list.h"
#include "data/player/hero_data.h"
#include "engine/physics/collider.h"
#include "engine/physics/nav_agent.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(SuperMonsterController)

namespace {

// Returns the hit points that the last battle left to the core (entry 0) or to a part (from 1); nullopt if unknown.
std::optional<int> storedHP(std::size_t entry) {
  const std::optional<std::vector<int>> entries = splitIds(battleMode().bossHP);
  if (!entries || entry >= entries->size()) return {};
  return (*entries)[entry];
}

void restoreHP(const GameObject& body) {
  if (const std::optional<int> hp = SuperMonsterController::carriedHP(body))
    StageAIHandler::of(body)->status->SetHP(*hp);
}

bool lives(const GameObject& body) {
  const StageAIHandler* ai = StageAIHandler::of(body);
  return ai && !ai->status->isDie();
}

}  // namespace

void SuperMonsterController::Init(int id) {
  corePart = object();
  summonScript = SummonScript::GET(id);
  StageAIHandler::of(corePart)->buffHandler->isViewEffect = false;
  for (const GameObject& part : subParts) {
    StageAIHandler* ai = StageAIHandler::of(part);
    if (!ai) continue;
    ai->isSuperMonsterPart = true;
    ai->buffHandler->isViewEffect = false;
    ai->collider->setEnabled(part != GetSpecialPart());
    if (const Ref<NavAgent> agent = part->get<NavAgent>()) agent->setEnabled(false);
  }

  destructionObjs.clear();
  if (const GameObject props = findObject("DestructionObjects"))
    for (const auto& prop : props->children()) destructionObjs.push_back(prop.get());
}

void SuperMonsterController::StartPartsAI() {
  for (const GameObject& part : subParts)
    if (StageAIHandler* ai = StageAIHandler::of(part)) ai->startAI();
}

void SuperMonsterController::SetHP() {
  restoreHP(object());
  for (const GameObject& part : subParts) restoreHP(part);
}

std::optional<int> SuperMonsterController::carriedHP(const GameObject& body) {
  if (const Ref<PartsAnimationHandler> part = body->get<PartsAnimationHandler>())
    return storedHP(std::size_t(part->partsIndex) + 1);
  return body->get<SuperMonsterController>() ? storedHP(0) : std::nullopt;
}

bool SuperMonsterController::wasPartAlive(int index) { return storedHP(std::size_t(index) + 1).value_or(1) > 0; }

void SuperMonsterController::SetDeathParts() {
  for (const GameObject& part : subParts)
    if (const Ref<PartsAnimationHandler> handler = part->get<PartsAnimationHandler>())
      if (!wasPartAlive(handler->partsIndex)) handler->SetDeathDirection();
}

SummonScript::PATTERN SuperMonsterController::GetCurrentPattern(int index) const {
  const std::vector<SummonScript::PATTERN>& patterns = summonScript->patterns;
  return patterns.empty() ? SummonScript::SKILL_0 : patterns[std::size_t(index) % patterns.size()];
}

bool SuperMonsterController::turnsFreely() const {
  return summonScript && GetBattleType() != SummonScript::MANUAL_TYPE;
}
SummonScript::BATTLE_TYPE SuperMonsterController::GetBattleType() const { return summonScript->kind; }

// Returns the index of the part that does the skill; -1 if the core does it.
int SuperMonsterController::partIndexOf(int skillIndex) const {
  if (!summonScript || skillIndex <= 0) return -1;
  for (std::size_t i = 0; i < std::min(subParts.size(), summonScript->partsInfos.size()); ++i)
    if (const SummonPartInfo& info = summonScript->partsInfos[i]; info.partId != 0 && info.skillIndex == skillIndex)
      return int(i);
  return -1;
}

GameObject SuperMonsterController::GetSkillPart(int skillIndex) const {
  const int index = partIndexOf(skillIndex);
  return index < 0 ? GameObject(object()) : subParts[std::size_t(index)];
}

bool SuperMonsterController::IsSKiilPartOK(int skillIndex) const { return lives(GetSkillPart(skillIndex)); }

float SuperMonsterController::GetSkillPartRotationY(int skillIndex) const {
  const auto index = std::size_t(partIndexOf(skillIndex));
  return index < subPartsRotationYs.size() ? subPartsRotationYs[index] : 0;
}

void SuperMonsterController::SetSpecialPart(const std::vector<bool>& isSpecial) {
  specialPartIndex = -1;
  for (std::size_t i = 0; i < std::min(isSpecial.size(), subParts.size()); ++i) {
    if (!isSpecial[i]) continue;
    specialPartIndex = int(i);
    subParts[i]->get<Collider>()->setEnabled(false);
  }
}

GameObject SuperMonsterController::GetSpecialPart() const {
  const auto index = std::size_t(specialPartIndex);
  return index < subParts.size() && lives(subParts[index]) ? subParts[index] : nullptr;
}

bool SuperMonsterController::IsPlaySpecialSkill() const {
  return isPlaySpecialSkill && StageAIHandler::of(object())->status->herodata->GetAdditionalSkillIndexWithDef() ==
                                   StageUnitScript::additionalSkill1;
}

void SuperMonsterController::SetSpecialPartCollider(bool isSkillStart) {
  isPlaySpecialSkill = isSkillStart;
  const StageAIHandler* part = StageAIHandler::of(GetSpecialPart());
  if (!part) return;
  part->collider->setEnabled(isSkillStart);
  Retargeting();
}

void SuperMonsterController::Retargeting() const {
  for (const GameObject& enemy : enemiesOf(object())) StageAIHandler::of(enemy)->retargeting();
}

template <class Add>
void SuperMonsterController::forOtherBodies(const GameObject& except, const Add& add) {
  const auto offer = [&](const GameObject& body) {
    if (const StageAIHandler* ai = StageAIHandler::of(body); ai && body != except) add(*ai->buffHandler);
  };
  offer(object());
  for (const GameObject& part : subParts) offer(part);
}

void SuperMonsterController::AddActiveBuffAtAllParts(const GameObject& except, const GameObject& attacker, int buffId,
                                                     bool isLoop) {
  forOtherBodies(except, [&](StageBuffHandler& buffs) { buffs.addActiveBuff(buffId, attacker, isLoop, false); });
}

void SuperMonsterController::AddPassiveBuffAtAllParts(const GameObject& except, const BuffManager::Buff& buff,
                                                      bool isFirstStart) {
  forOtherBodies(except, [&](StageBuffHandler& buffs) { buffs.addPassiveBuff(buff, false, isFirstStart, false); });
}
