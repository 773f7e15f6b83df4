// MapSettingManager: preloads effects and sounds behind the loading panel, so that the first hit, skill or buff doesn't
// interrupt the fight.
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/loading/map_setting_manager.h"
#include "core/assets/object_pool.h"
#include "core/sound/sound_manager.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_script.h"
#include "data/tables/figures.h"
#include "engine/audio/audio_source.h"
#include "engine/data/pictures.h"
#include "engine/scene/scene_object.h"

using namespace engine;

namespace {

constexpr const char* sharedTemplates[] = {"skill_msg",  "rangeCanvas",    "HPGauge",      "change",
                                           "FanRange",   "talk_02",        "death_mob",    "oakTong_ef00_00",
                                           "item_coin",  "item_soulstone", "item_chips_R", "item_chips_B",
                                           "item_sword", "item_shield",    "item_heal"};

constexpr SoundManager::UISound fightSounds[] = {
    SoundManager::chain_chain,  SoundManager::chain_start, SoundManager::chain_target, SoundManager::chain_end,
    SoundManager::hit_critical, SoundManager::skill_use,   SoundManager::hero_kill};

constexpr int hitKinds = 11;  // from 1
constexpr int skillSounds = 6;
constexpr int shouts = 3;  // from 1

void pool(const std::string& name) {
  const Ref<ObjectPool> objects = ObjectPool::Instance();
  objects->Pool(objects->loadingprefabs->getPrefab(name));
}

void preloadBuff(const TableRow<BuffScript>& buff) {
  if (!buff) return;
  for (const std::string& effect : {buff->Effect1, buff->Effect2})
    ObjectPool::Instance()->Pool(FxEffectUtil::effectNamed(effect));
}

void preloadVoice(SoundManager& sounds, const HeroData& data) {
  if (Unit::isHeroDirectionKind(data.UNIT_SCRIPT->kind)) sounds.GetHeroSound(data);
  for (int skill = 0; skill < skillSounds; ++skill) sounds.GetSkillSound(data, skill);
  for (int shout = 1; shout <= shouts; ++shout) sounds.GetShoutSound(data, shout);
  sounds.GetCheerSound(data);
  sounds.GetDeathSound(data);
  sounds.GetGetHitSound(data);
  sounds.GetComeSound(data);
}

}  // namespace

Sequence MapSettingManager::coPreloadUI() {
  for (const char* name : sharedTemplates) {
    co_await nextFrame();
    pool(name);
  }
}

void MapSettingManager::preloadFightSounds() {
  const Ref<SoundManager> sounds = SoundManager::instance();
  if (!sounds) return;
  decodeAhead(sounds->GetBackGroundSound());
  decodeAhead(sounds->GetSound("BGM_Chain", "BackGroundSound/"));
  // Each call returns the sound's next recording.
  for (int defence = int(Unit::DEFENCE_KIND::MISS); defence <= int(Unit::DEFENCE_KIND::GHOST); ++defence)
    for (int attack = 1; attack <= hitKinds; ++attack)
      for (int take = 0; take < SoundManager::hitTakes; ++take) sounds->GetHitSound(attack, defence);
  for (const SoundManager::UISound sound : fightSounds)
    for (int take = 0; take < SoundManager::hitTakes; ++take) sounds->GetUISound(sound);
}

void MapSettingManager::preloadUnitID(const HeroData& data) {
  ObjectPool::Instance()->Pool(figureNamed(data.GetFace()));
  PreloadUnit(data, nullptr);
}

void MapSettingManager::PreloadUnit(const HeroData& data, const GameObject& unit) {
  for (const HeroSkill* skill : {&data.GetFixedSkill(), &data.GetSelectedSkill(), &data.GetPassiveSkill()})
    for (const TableRow<BuffScript>& buff : {skill->Buff1, skill->Buff2, skill->MyBuff}) preloadBuff(buff);

  if (const Ref<SoundManager> sounds = SoundManager::instance()) preloadVoice(*sounds, data);
  const Ref<ObjectPool> objects = ObjectPool::Instance();
  objects->loadingprefabs->getSprite("face/f_" + data.UNIT_SCRIPT->prefab);

  const Ref<ActorFxEvent> effects = unit ? unit->get<ActorFxEvent>() : nullptr;
  for (int i = 0; effects && i < effects->GetFxEffectPrefabCount(); ++i) objects->Pool(effects->GetFxEffectPrefab(i));
}
