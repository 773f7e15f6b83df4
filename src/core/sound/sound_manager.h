// The sound of a scene: its music, the sounds of the interface, and the clips of everything else. Each scene holds one:
//   { "name": "SoundManager", "SoundManager": {} }
// and every screen plays through it:
//   SoundManager::instance()->PlayUISound(SoundManager::button_touch);
// The player's volumes are heard squared: half way up sounds half as loud.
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

  // Of the present scene.
  static engine::Ref<SoundManager> instance();

  // Each is the clip of that name in "UISound/".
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

  // Of the interface. When all sources are busy, the first one's sound gives way.
  static constexpr int MAX_UISOUND = 8;
  void PlayUISound(UISound sound);
  void PlayResultUISound(bool isWin);   // a jingle, then the lobby's music
  void PlayUILoopSound(UISound sound);  // one at a time, until it is stopped
  void PlayUILoopSoundStop() { UIAudioLoopSound->stop(); }

  // The scene's music. A scene master starts it once the scene stands, and ends all before the next one.
  void StartBGM();
  void PlayBGM();  // nothing while it plays
  void EndBGM();   // fades out, and a battle's own sounds with it
  void EndBGE();   // fades out the sounds of the interface and all others
  void PlayChainBGM();
  void PlayBackgoundBGM();  // after the chain attack
  void PlayBossBGM();       // from now on the scene's, until the boss or the battle has ended
  void EndBossBGM();
  // Music is half as loud during a story's scene, and a little lower behind a voice.
  void PlayEventScene();
  void EndEventScene();
  void BgmForVolumn(bool isOn);
  void MuteBgm(bool isOn) { isOn ? PlayBGM() : EndBGM(); }
  void MuteHero(bool isOn) { heroSoundFlag = isOn; }
  void StopAll();

  // On any source: at the player's effect volume, which it follows from then on. A hidden source stays silent. These
  // give the clip's length in seconds, 0 without a clip.
  static float PlayAudioClip(const Source& source, const Clip& clip, bool stopPlay);
  static float PlayAudioLoopClip(const Source& source, const Clip& clip, bool stopPlay);
  static void PlayAudioClipBGM(const Source& source, const Clip& clip);  // at the music's volume
  void PlayEffectSound(const Source& source, const std::string& fileName);

  // For what plays now; the settings keep them.
  void SetBGMVolume(float v);
  void SetEffectVolume(float v);
  void SetBGMVolumeMute(bool isMute);
  void SetEffectVolumeMute(bool isMute);

  // Clips; none when there is no such sound. Units are silent while heroes are muted.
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
  Clip GetHeroSound(const HeroData& hero);  // what it says in battle
  Clip GetBoxDeathSound();

  void onCreated() override;
  void onStarted() override;

 private:
  void Init();
  void playMusic(const Clip& clip);
  void playLobbyMusic();
  const Clip& background() const { return bossMusic ? bossMusic : sceneMusic; }
  void setMusicVolume(float share = 1);
  void fadeOut(const Source& source);
  engine::Sequence ReduceVolume(Source source);
  template <class Change>
  void changeMusic(Change change);
  template <class Change>
  static void changeEffects(Change change);
  Clip unitSound(const std::string& clipName, const std::string& path);

  Source audioPlayer;  // of the music
  Clip sceneMusic;     // the template's, or what the kind of scene has
  Clip bossMusic;      // in its place while there is a boss
  std::array<Source, MAX_UISOUND> UIAudioSoundList;
  std::optional<std::uint64_t> frameOfUISound;  // a control with a sound of its own needs no click
  Source UIBackAudioSound;
  Source UIAudioLoopSound;
  // Each attack asks for these, and need not spell their names again.
  std::map<std::array<int, 2>, Clip> shouts;    // by unit and number
  std::map<std::array<int, 3>, Clip> castings;  // by unit, skin and skill
  bool heroSoundFlag = true;
  bool isPlayingEvent = false;
  bool isBGMplaying = false;
};
