// Plays a scene's music and the sounds of the interface, and finds the clips for all other sounds. Each scene holds
// one:
//   { "name": "SoundManager", "SoundManager": {} }
// and every screen plays through it:
//   SoundManager::instance()->PlayUISound(SoundManager::button_touch);
// The player's volumes are squared, so that a slider's middle sounds half as loud.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>

#include "engine/audio/audio_source.h"

class HeroData;

class SoundManager : public engine::Component {
  COMPONENT(SoundManager, engine::Component)
  using Source = engine::Ref<engine::AudioSource>;
  using Clip = engine::Ref<engine::SoundClip>;

  // nullptr if the present scene has none.
  static engine::Ref<SoundManager> instance();

  // Sounds of the interface. Each is the clip of that name in "UISound/".
  enum UISound {
    end_hero_up = 0,
    end_hero_down = 1,
    win_bgm = 2,
    lose_bgm = 3,
    skill_use = 4,
    goggle_click = 5,
    tutorial_keyboard = 6,
    tutorial_hero_come = 7,
    tutorial_hero_select = 8,
    button_touch = 9,
    button_normal = 10,
    button_hero = 11,
    desc_sound = 12,
    ball_open_normal = 13,
    ball_open_super = 14,
    reward_out = 15,
    box_open = 16,
    upgrade_succeed = 17,
    upgrade_failed = 18,
    reward_gold = 19,
    reward_chip = 20,
    reward_hero = 21,
    reward_hero_cri = 22,
    reward_item = 23,
    reward_item_cri = 24,
    reward_spray = 25,
    reward_spray_cri = 26,
    hero_kill = 27,
    end_battle = 28,
    desc_system_sound = 29,
    research_item = 30,
    battle_start = 31,
    ball_screen_out = 32,
    mod_mount = 33,
    item_mount = 34,
    league_rank_up = 35,
    hit_critical = 36,
    chain_start = 37,
    chain_target = 38,
    chain_end = 39,
    chain_chain = 40,
    reward_get = 41,
    overclock_succeed = 42,
    overclock_failed = 43,
    reward_special = 44,
    notice = 45,
    split = 46,
    smart_goggle = 47,
    superpass_get = 48,
  };

  // Plays a sound of the interface. If all sources are busy, the first one's sound is cut off.
  static constexpr int MAX_UISOUND = 8;
  void PlayUISound(UISound sound);
  void PlayResultUISound(bool isWin) { PlayUISound(isWin ? win_bgm : lose_bgm); }
  void PlayUILoopSound(UISound sound);  // plays one sound at a time, until it is stopped
  void PlayUILoopSoundStop() { UIAudioLoopSound->stop(); }

  // The scene's music. GameMaster starts it when a scene has loaded, and fades it out before the next one loads.
  void StartBGM();
  void PlayBGM();  // does nothing if the music is already playing
  void EndBGM();   // fades out the music and the battle's own sounds
  void EndBGE();   // fades out the sounds of the interface and all other effects
  void PlayChainBGM();
  void PlayBackgoundBGM();  // switches back to the scene's music
  void PlayEventScene();    // the music is softer during a story scene
  void EndEventScene();
  void BgmForVolumn(bool isOn);  // lowers the music, or restores its volume
  void MuteBgm(bool isOn) { isOn ? PlayBGM() : EndBGM(); }
  void MuteHero(bool isOn) { heroSoundFlag = isOn; }
  void StopAll();

  // Play a clip on any source, at the player's effect volume, also if that changes later. Hidden sources stay silent.
  // Return the clip's length in seconds; 0 without a clip.
  static float PlayAudioClip(const Source& source, const Clip& clip, bool stopPlay);
  static float PlayAudioLoopClip(const Source& source, const Clip& clip, bool stopPlay);
  static void PlayAudioClipBGM(const Source& source, const Clip& clip);  // at the player's music volume
  void PlayEffectSound(const Source& source, const std::string& fileName);

  // Change the volume of sounds that are playing. They don't change the settings.
  void SetBGMVolume(float v);
  void SetEffectVolume(float v);
  void SetBGMVolumeMute(bool isMute);
  void SetEffectVolumeMute(bool isMute);

  // Hits have three recordings each, which are returned in turn: "hit_1_2", "hit_1_2_b", "hit_1_2_c".
  static constexpr int hitTakes = 3;
  // Return the clip; nullptr if there is no such sound. Those for units also return nullptr while heroes are muted.
  Clip GetSound(const std::string& clipName, const std::string& path);
  Clip GetUISound(UISound sound);
  Clip GetBackGroundSound();
  Clip GetHitSound(int atkType, int defType);
  Clip GetComeSound(const HeroData& hero);
  Clip GetCheerSound(const HeroData& hero);
  Clip GetDeathSound(const HeroData& hero);
  Clip GetGetHitSound(const HeroData& hero);
  Clip GetSkillSound(const HeroData& hero, int skillNum);
  Clip GetShoutSound(const HeroData& hero);
  Clip GetShoutSound(const HeroData& hero, int i);
  Clip GetHeroSound(const HeroData& hero);  // the hero's speech in battle
  Clip GetBoxDeathSound();

  void onCreated() override;
  void onStarted() override;

 private:
  void Init();
  void playMusic(const Clip& clip);
  void setMusicVolume(float share = 1);
  void fadeOut(const Source& source);
  engine::Sequence ReduceVolume(Source source);
  template <class Change>
  void changeMusic(Change change);
  template <class Change>
  static void changeEffects(Change change);
  Clip unitSound(const std::string& clipName, const std::string& path);
  const char* nextTake();

  Source audioPlayer;  // plays the music
  std::array<Source, MAX_UISOUND> UIAudioSoundList;
  // When a sound of the interface was last played. In the same frame, the normal click sound is left out.
  std::optional<std::uint64_t> frameOfUISound;
  Source UIBackAudioSound;
  Source UIAudioLoopSound;
  // Caches for sounds that every attack needs, to avoid building their names.
  std::map<std::array<int, 2>, Clip> shouts;    // by unit and number
  std::map<std::array<int, 3>, Clip> castings;  // by unit, skin and skill
  int takesPlayed = 0;
  bool heroSoundFlag = true;  // false: heroes are muted
  bool isPlayingEvent = false;
  bool isBGMplaying = false;
};
