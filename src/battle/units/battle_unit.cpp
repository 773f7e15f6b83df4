#include "battle/units/battle_unit.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/parts_animation_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "data/player/hero_data.h"

using namespace engine;

void BattleUnit::Init(const GameObject& go, bool isSummon, bool isLinkUnit, int wave) {
  unit = go;
  IsSummon = isSummon;
  IsLinkUnit = isLinkUnit;
  waveNo = wave;
  isWaveType = battleMode().comesInWaves;

  aihandler = go->get<StageAIHandler>();
  aihandler->findSiblings();
  status = aihandler->status;
  buffhandler = aihandler->buffHandler;
  anihandler = aihandler->aniHandler;
  IsLineOut = aihandler->isLineOut;
  IsMobItem = aihandler->isMobItem;

  Script = aihandler->unit;
  Kind = Script->kind;
  IsAutoSkill = Script->GetSkill(StageUnitScript::fixedSkill).IsAutoSkill() ||
                Script->GetSkill(StageUnitScript::additionalSkill1).IsAutoSkill();
  SetChainKind();

  const Ref<PartsAnimationHandler> part = as<PartsAnimationHandler>(anihandler);
  if (!part || !part->core) return;
  IsDontTargetPart = part->isDontTargetPart;
  supermController = part->core->get<SuperMonsterController>();
}

bool BattleUnit::IsActive() const { return unit && unit->active(); }
bool BattleUnit::IsStart() const { return aihandler && aihandler->isStart(); }
bool BattleUnit::IsDie() const { return !status || status->isDie(); }
bool BattleUnit::IsEnd() const { return !status || status->isEnd(); }
bool BattleUnit::IsMoveable() const { return !IsLineOut && Script->hero_move_speed > 0; }
bool BattleUnit::IsPreLoadingMob() const { return aihandler && aihandler->isPreLoading; }
GameObject BattleUnit::GetTarget() const { return aihandler ? aihandler->target : nullptr; }

bool BattleUnit::IsInWave(int wave) const {
  if (!IsSummon) return waveNo == 0 || waveNo == wave + 1;
  const Ref<StagePlayController> play = battle::play();
  return unit && play && play->IsInSectionRange(unit->localPosition());
}

bool BattleUnit::IsDontTarget(const GameObject& attacker) const {
  return IsLineOut || !buffhandler || buffhandler->CheckDontTarget(attacker);
}

bool BattleUnit::IsTargetParts() const {
  return !IsDontTargetPart || (supermController && supermController->IsPlaySpecialSkill());
}

bool BattleUnit::IsTargetOK(const GameObject& attacker, int wave, bool isIncludeHide) const {
  const StageAIHandler* const ai = aihandler.get();
  if (IsLineOut || !IsActive() || !ai || !ai->isStart() || !IsInSection(wave) || IsDie()) return false;
  if (!IsTargetParts() || ai->IsInitORCome()) return false;
  return isIncludeHide || !attacker || !IsDontTarget(attacker);
}

void BattleUnit::SetChainKind() {
  const Ref<ActorFxEvent> effects = anihandler->actorFxEvent;
  const bool isFit = status->herodata->Rank >= level::chainAttack &&
                     anihandler->aniSkills[StageUnitScript::chainSkill] && effects && effects->cameraClip;
  chainKind = isFit ? Script->chain_kind : Unit::CHAIN_KIND::NONE;
}
