// Folders and names of the sound clips.
#include "app/game_master.h"
#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "data/player/hero_data.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/random.h"

using namespace engine;

// Caches missing sounds, too, as battles often ask for sounds that many units don't have.
SoundManager::Clip SoundManager::GetSound(const std::string& clipName, const std::string& path) {
  const auto load = [&] { return Resources::Load<SoundClip>(path + clipName); };
  const Ref<LoadingPrefabs> cache = ObjectPool::Instance()->loadingprefabs;
  if (!cache) return load();
  // The key is the name without its folder, so a clip's name must be unique across the folders. A
  // missing sound is kept as a null entry, so the test is whether an entry exists, not whether it
  // holds a clip.
  const auto kept = cache->Sounds.find(clipName);
  return kept != cache->Sounds.end() ? kept->second : cache->Sounds[clipName] = load();
}

// Hits and critical hits share the counter, so a critical hit in between moves the next hit on by
// one take. Counts 0, 1, 2 and 3 give "", "_b", "_c" and "" again.
const char* SoundManager::nextTake() {
  constexpr const char* endings[hitTakes] = {"", "_b", "_c"};
  return endings[takesPlayed++ % hitTakes];
}

SoundManager::Clip SoundManager::GetUISound(UISound sound) {
  return GetSound(sound == hit_critical ? nameOf(sound) + nextTake() : nameOf(sound), "UISound/");
}

SoundManager::Clip SoundManager::GetBackGroundSound() {
  const auto name = [] {
    switch (GameMaster::Instance()->LoadedScene) {
      case GameMaster::STAGE:
      case GameMaster::WARISLAND_SUMMON:
      case GameMaster::WARISLAND_DEFENCE: return "BGM_War";
      case GameMaster::LEAGUE:
      case GameMaster::FRIENDLY: return "BGM_League";
      default: return "BGM_UI_Stereo";
    }
  };
  return GetSound(name(), "BackGroundSound/");
}

SoundManager::Clip SoundManager::unitSound(const std::string& clipName, const std::string& path) {
  return heroSoundFlag ? GetSound(clipName, path) : nullptr;
}

SoundManager::Clip SoundManager::GetHitSound(int atkType, int defType) {
  // The name is built before unitSound checks the mute, so the takes advance even while heroes are
  // muted.
  return unitSound(format("hit_{0}_{1}{2}", atkType, defType, nextTake()), "HitSound/");
}
SoundManager::Clip SoundManager::GetComeSound(const HeroData& hero) {
  return unitSound(hero.GetComeSound(), "ComeSound/");
}
SoundManager::Clip SoundManager::GetCheerSound(const HeroData& hero) {
  return unitSound(hero.GetCheerSound(), "CheerSound/");
}
SoundManager::Clip SoundManager::GetDeathSound(const HeroData& hero) {
  return unitSound(hero.GetDeathSound(), "DeathSound/");
}
SoundManager::Clip SoundManager::GetBoxDeathSound() { return unitSound("death_box", "DeathSound/"); }
SoundManager::Clip SoundManager::GetGetHitSound(const HeroData& hero) {
  return unitSound(hero.GetGetHitSound(), "GetHitSound/");
}
SoundManager::Clip SoundManager::GetSkillSound(const HeroData& hero, int skillNum) {
  // Must come before the map is touched: a null stored while heroes are muted would keep this
  // skill silent after they are unmuted.
  if (!heroSoundFlag) return nullptr;
  // The first request makes an empty entry, which the next line fills. If the clip is missing, the
  // entry stays null and isn't looked up again.
  const auto [casting, isNew] = castings.try_emplace({hero.UNIT_SCRIPT->id, hero.GetSkinID(), skillNum});
  if (isNew) casting->second = GetSound(hero.GetCastingSound(skillNum), "CastingSound/");
  return casting->second;
}
SoundManager::Clip SoundManager::GetShoutSound(const HeroData& hero) { return GetShoutSound(hero, randomInt(1, 3)); }
SoundManager::Clip SoundManager::GetShoutSound(const HeroData& hero, int i) {
  if (!heroSoundFlag) return nullptr;
  // Works like castings, but the key has no skin: a unit's skins share the clip found first.
  const auto [shout, isNew] = shouts.try_emplace({hero.UNIT_SCRIPT->id, i});
  if (isNew) shout->second = GetSound(hero.GetShoutSound(i), "ShoutSound/");
  return shout->second;
}

// The language is part of the name as well as the folder, which keeps languages apart in
// GetSound's cache. Prefab "p" in language "l" gives "SpeechSound_l/speech_p_l".
SoundManager::Clip SoundManager::GetHeroSound(const HeroData& hero) {
  const std::string language = SettingManager::Instance()->getLocalStringSound();
  return unitSound(format("speech_{0}_{1}", hero.UNIT_SCRIPT->prefab, language), "SpeechSound_" + language + "/");
}
