#include "battle/numbers/stage_unit_status.h"

#include <algorithm>
#include <climits>

#include "battle/boss/super_monster_controller.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/life_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/hero_state_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "engine/ui/image.h"

using namespace engine;

REGISTER(StageUnitStatus)

namespace {

constexpr float regenInterval = 1;  // seconds
// Shares of the maximum.
constexpr float lowHp = 0.3f;
constexpr float hurtHp = 0.7f;
constexpr Color wholeColor = Color::rgb(0xFFFFFF), hurtColor = Color::rgb(0xFFCE63), lowColor = Color::rgb(0xDD8C36);

template <class T>
const Ref<T>& linked(Ref<T>& link, const SceneObject& unit) {
  if (!link) link = unit.get<T>();
  return link;
}

bool isFighting() {
  const Ref<StageResourceManager> hub = battle::hub();
  const Ref<StagePlayController> battle = battle::play();
  return hub && hub->gameTimeManager && hub->gameTimeManager->IsBattleStart() && battle && !battle->isOver;
}

// Adds without an overflow, because a battle log may contain any number.
void addTo(int& count, int amount) { count += std::min(amount, INT_MAX - count); }

float rateOf(std::int64_t these, std::int64_t others) {
  if (these == 0) return 0;
  return float(int(float(these) / (float(these) + float(others)) * 1000)) * 0.1f;
}

}  // namespace

void StageUnitStatus::SetHeroData(SharedRef<HeroData> data) {
  herodata = std::move(data);
  battleData = object().getOrAdd<HeroBattleData>();
  setCurHp();
}

const StageUnitScript* StageUnitStatus::getUnit() const { return herodata ? herodata->UNIT_SCRIPT.get() : nullptr; }

void StageUnitStatus::SetHeroStateManager(const Ref<HeroStateManager>& gauge) {
  UpdateCurrentHPEvent.add(gauge, [this, gauge] { gauge->UpdateHP(curHp, GetBaseHP()); });
}

void StageUnitStatus::onStarted() {
  Init();
  every(0, regenInterval, &StageUnitStatus::updateHealHP);
}

// Adds the listeners to changes of the hit points.
void StageUnitStatus::Init() {
  if (const auto conditions = object().get<ConditionBuffManager>())
    UpdateCurrentHPEvent.add(conditions, [this, conditions] { conditions->SetConditionE(curHp, GetBaseHP()); });

  const Unit::KIND kind = getUnit() ? getUnit()->kind : Unit::KIND::NONE;
  if (kind == Unit::KIND::BOSS) UpdateCurrentHPEvent.add(this, &StageUnitStatus::playLowHpBossStory);
  if (kind == Unit::KIND::SUPERMONSTER_PARTS) UpdateCurrentHPEvent.add(this, &StageUnitStatus::tintPart);
}

void StageUnitStatus::tintPart() {
  const Ref<StageUnitStatus> coreStatus =
      object().parent() ? object().parent()->getInParents<StageUnitStatus>() : nullptr;
  if (coreStatus && coreStatus->isDie()) return;
  if (const auto look = object().get<ActorFxEvent>()) look->SetHPShader(curHp, GetBaseHP());
}

void StageUnitStatus::playLowHpBossStory() {
  constexpr auto occasion = StageEventScript::SECTION_KIND::LOW_HP_BOSS;
  const Ref<StagePlayController> battle = battle::play();
  const Ref<EventSceneHandler> stories = battle::hub() ? battle::hub()->stageEvent : nullptr;
  if (!battle || !stories) return;

  const bool hasStory = stories->isEventExist(battle->wave(), occasion);
  if (hasStory && shareLeft() >= lowHp) return;
  UpdateCurrentHPEvent.remove(this, &StageUnitStatus::playLowHpBossStory);
  if (hasStory) stories->PlayEvent(battle->wave(), occasion);
}

int StageUnitStatus::GetBaseHP() const { return linked(battleData, object()) ? battleData->GetBaseMaxHP() : 1; }

float StageUnitStatus::shareLeft() const { return float(curHp) / float(std::max(1, GetBaseHP())); }

bool StageUnitStatus::isDie() const { return curHp < 1 && getUnit() && getUnit()->hero_hp != 0; }

bool StageUnitStatus::isEnd() const {
  if (!linked(aniHandler, object())) return true;
  return isDie() && aniHandler->GetNowState() != ActorState::REVIVAL;
}

bool StageUnitStatus::IsChainAttackTargetOK() const {
  using enum ActorState;
  if (isEnd() || isOneOf(aniHandler->GetNowState(), DEATH, DEATH_DEALY, REVIVAL)) return false;
  return !carries(Unit::BUFF_KIND::BUFF_SUPER_DEF);
}

bool StageUnitStatus::carries(Unit::BUFF_KIND kind) const {
  return linked(buffhandler, object()) && buffhandler->getBuffExist(kind);
}

void StageUnitStatus::setInitialHP() {
  if (dmgStat->commonGetDamage + dmgStat->skillGetDamage == 0)
    curHp = SuperMonsterController::carriedHP(object()).value_or(hpAtStart());
}

// A conquest's boss doesn't recover from one battle to the next.
int StageUnitStatus::hpAtStart() const {
  const bool isBoss = getUnit() && getUnit()->IsBossTypeHPGauge();
  return isBoss ? std::max(1, GetBaseHP() * battleMode().bossShare / 100) : GetBaseHP();
}

void StageUnitStatus::SetHP(int hp) {
  curHp = hp;
  UpdateHP();
}

void StageUnitStatus::setCurHpUnderMaxHp() { SetHP(std::min(curHp, GetBaseHP())); }

void StageUnitStatus::updateCurrentHP(int damage) {
  SetHP(std::max(0, curHp - damage));
  DamageHPEvent(damage);
  if (isDie()) sendStat(DIE_COUNT, 1);
}

void StageUnitStatus::regenHP(int amount) {
  if (!isEnd()) SetHP(curHp + std::min(GetBaseHP() - curHp, amount));
}

// Regenerates hit points. A hero off the battlefield regenerates, too, at a rate of its own.
void StageUnitStatus::updateHealHP() {
  if (!isFighting() || isDie() || !linked(battleData, object()) || carries(Unit::BUFF_KIND::BUFF_DONT_REGEN)) return;
  const int maximum = GetBaseHP();
  const float percent = object().activeInTree() ? battleData->GetBaseRegenHP() : battleData->GetBaseBreakRegenHP();
  const int amount = std::min(maximum - curHp, int(float(maximum) * 0.01f * percent));
  if (amount >= 1) sendStat(HEAL_POINT, amount);
}

void StageUnitStatus::sendStat(STAT stat, int amount) {
  Command::send(object(), commands::Stat{.which = stat, .amount = amount});
}

void StageUnitStatus::UpdateKillCount() { sendStat(KILL_COUNT, 1); }

StageUnitStatus& StageUnitStatus::SetDmgStat(std::shared_ptr<DamageStat> stat) {
  dmgStat = std::move(stat);
  return *this;
}

void StageUnitStatus::commandUpdateStat(const commands::Stat& stat) {
  if (stat.amount >= 0) UpdateStat(stat.which, stat.amount);
}

void StageUnitStatus::UpdateStat(int stat, int amount) {
  if (stat == HEAL_POINT) regenHP(amount);
  // clang-format off
  switch (stat) {
    case COMMON_GET_DAMAGE:         dmgStat->commonGetDamage += float(amount); break;
    case SKILL_GET_DAMAGE:          dmgStat->skillGetDamage += float(amount); break;
    case COMMON_GIVE_DAMAGE:        dmgStat->commonGiveDamage += float(amount); break;
    case SKILL_GIVE_DAMAGE:         dmgStat->skillGiveDamage += float(amount); break;
    case HEAL_POINT:                dmgStat->healPoint += float(amount); break;
    case DIE_COUNT:                 addTo(dmgStat->dieCount, amount); break;
    case SKILL_USE_COUNT:           addTo(dmgStat->skillUseCount, amount); break;
    case COMMON_ATTACK_COUNT:       addTo(dmgStat->commonAttackCount, amount); break;
    case COMMON_DAMAGE_COUNT:       addTo(dmgStat->commonDamageCount, amount); break;
    case COMMON_NOT_ACCURACY_COUNT: addTo(dmgStat->commonAttackNotAccuracyCount, amount); break;
    case COMMON_DAMAGE_EVADE_COUNT: addTo(dmgStat->commonDamageEvadeCount, amount); break;
    case KILL_COUNT:                addTo(dmgStat->killCount, amount); break;
  }
  // clang-format on
}

float StageUnitStatus::GetAccuracyRate() const {
  return rateOf(std::int64_t(dmgStat->commonAttackCount) + dmgStat->normalHitsGiven,
                dmgStat->commonAttackNotAccuracyCount);
}

float StageUnitStatus::GetEvadeRate() const {
  return rateOf(dmgStat->commonDamageEvadeCount, std::int64_t(dmgStat->commonDamageCount) + dmgStat->normalHitsTaken);
}

void StageUnitStatus::UpdateUIHPColor(const Ref<Material>& material, const Ref<Image>& image) const {
  const float share = shareLeft();
  const bool isEmpty = share <= 0;
  image->setMaterial(isEmpty ? material : nullptr);
  if (const GameObject sign = image->object().child(0)) sign->setActive(isEmpty);
  image->setColor(isEmpty || share > hurtHp ? wholeColor : share > lowHp ? hurtColor : lowColor);
}
