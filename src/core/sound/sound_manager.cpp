#include "core/sound/sound_manager.h"

#include <algorithm>
#include <utility>

#include "core/base/setting_manager.h"
#include "core/sound/music_ending.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/clicks.h"

using namespace engine;

REGISTER(SoundManager)

namespace {

using Source = SoundManager::Source;
using Clip = SoundManager::Clip;

// Volume of the music, as a share.
constexpr float eventShare = 0.5f;  // during a story scene
constexpr float lowShare = 0.6f;    // lowered by `BgmForVolumn`

constexpr float fadeStep = 0.1f;      // volume per step
constexpr float fadeInterval = 0.1f;  // seconds of game time

struct Fade {
  Source source;
  SequenceHandle run;
};
std::vector<Fade> fades;

std::vector<Source> audios;  // all sources that have played an effect

const SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }

// Converts a volume setting into the source's volume.
float sourceVolume(float setting) { return setting * setting; }

// Plays the source; stops its fade-out, if any.
void begin(const Source& source) {
  for (const Fade& fade : fades)
    if (fade.source == source) fade.run.stop();
  source->play();
}

float playEffect(const Source& source, const Clip& clip, bool stopPlay, bool loop) {
  if (!clip) return 0;
  if (!source || !source->activeAndEnabled()) return clip->length;
  if (stopPlay) source->stop();
  source->setClip(clip);
  source->setLoop(loop);
  source->setVolume(sourceVolume(settings().soundEffectVolume));
  begin(source);
  if (std::ranges::find(audios, source) == audios.end()) audios.push_back(source);
  return clip->length;
}

}  // namespace

Ref<SoundManager> SoundManager::instance() {
  static Ref<SoundManager> present;
  if (!present) present = findFirst<SoundManager>();
  return present;
}

void SoundManager::onCreated() {
  const auto addSource = [this] { return object().add<AudioSource>(); };
  audioPlayer = object().getOrAdd<AudioSource>();
  audioPlayer->playOnCreation = false;
  audioPlayer->setLoop(true);
  std::ranges::generate(UIAudioSoundList, addSource);
  UIBackAudioSound = addSource();
  UIAudioLoopSound = addSource();
  onControlClicked().add(this, [this] {
    if (frameOfUISound != gameClock().frame) PlayUISound(button_normal);
  });
}

// `StartBGM` may have been called already.
void SoundManager::onStarted() {
  if (!isBGMplaying) Init();
}

void SoundManager::Init() {
  isBGMplaying = false;
  audioPlayer->setClip(GetBackGroundSound());  // a chain attack that was cut off leaves its own music
  SetBGMVolume(settings().soundBGMVolume);
  SetEffectVolume(settings().soundEffectVolume);
}

float SoundManager::PlayAudioClip(const Source& source, const Clip& clip, bool stopPlay) {
  return playEffect(source, clip, stopPlay, false);
}

float SoundManager::PlayAudioLoopClip(const Source& source, const Clip& clip, bool stopPlay) {
  return playEffect(source, clip, stopPlay, true);
}

void SoundManager::PlayAudioClipBGM(const Source& source, const Clip& clip) {
  if (!clip || !source) return;
  source->setClip(clip);
  source->setVolume(sourceVolume(settings().soundBGMVolume));
  begin(source);
}

void SoundManager::PlayEffectSound(const Source& source, const std::string& fileName) {
  PlayAudioClip(source, GetSound(fileName, "EffectSound/"), false);
}

void SoundManager::PlayUISound(UISound sound) {
  frameOfUISound = gameClock().frame;
  const auto idle = std::ranges::find_if_not(UIAudioSoundList, &AudioSource::isPlaying, &Source::operator*);
  PlayAudioClip(idle == UIAudioSoundList.end() ? UIAudioSoundList.front() : *idle, GetUISound(sound), false);
}

void SoundManager::PlayUILoopSound(UISound sound) { PlayAudioLoopClip(UIAudioLoopSound, GetUISound(sound), false); }

void SoundManager::StartBGM() {
  Init();
  PlayBGM();
}

void SoundManager::PlayBGM() {
  if (isBGMplaying) return;
  isBGMplaying = true;
  setMusicVolume();
  begin(audioPlayer);
}

void SoundManager::EndBGM() {
  isBGMplaying = false;
  isPlayingEvent = false;  // a battle may be left during a story scene
  fadeOut(audioPlayer);
  musicEnding([this](const Source& source) { fadeOut(source); });
}

void SoundManager::EndBGE() {
  for (const Source& source : UIAudioSoundList) fadeOut(source);
  fadeOut(UIBackAudioSound);
  fadeOut(UIAudioLoopSound);
  for (const Source& source : audios) fadeOut(source);
}

void SoundManager::fadeOut(const Source& source) {
  std::erase_if(fades, [](const Fade& fade) { return !fade.run.running(); });
  const auto fading = [&](const Fade& fade) { return fade.source == source; };
  if (source && std::ranges::none_of(fades, fading)) fades.push_back({source, start(ReduceVolume(source))});
}

Sequence SoundManager::ReduceVolume(Source source) {
  while (source && source->volume() > 0) {
    source->setVolume(source->volume() - fadeStep);
    co_await seconds(fadeInterval);
  }
  if (source) source->stop();
}

void SoundManager::PlayChainBGM() { playMusic(GetSound("BGM_Chain", "BackGroundSound/")); }
void SoundManager::PlayBackgoundBGM() { playMusic(GetBackGroundSound()); }

void SoundManager::playMusic(const Clip& clip) {
  audioPlayer->setClip(clip);
  begin(audioPlayer);
}

void SoundManager::PlayEventScene() {
  isPlayingEvent = true;
  setMusicVolume();
}

// A story scene may end after the music: then its volume must stay faded out.
void SoundManager::EndEventScene() {
  if (std::exchange(isPlayingEvent, false)) setMusicVolume();
}

void SoundManager::BgmForVolumn(bool isOn) { setMusicVolume(isOn ? lowShare : 1); }

void SoundManager::setMusicVolume(float share) {
  audioPlayer->setVolume(sourceVolume(settings().soundBGMVolume) * (isPlayingEvent ? eventShare : 1) * share);
}

void SoundManager::StopAll() {
  heroSoundFlag = false;
  isBGMplaying = false;
  audioPlayer->stop();
}

// The interface's sources get the volume of the music and that of the effects: whichever was set last applies until
// their next sound.

template <class Change>
void SoundManager::changeMusic(Change change) {
  change(*audioPlayer);
  for (const Source& source : UIAudioSoundList) change(*source);
  change(*UIBackAudioSound);
  change(*UIAudioLoopSound);
}

template <class Change>
void SoundManager::changeEffects(Change change) {
  std::erase(audios, nullptr);
  for (const Source& source : audios) change(*source);
}

void SoundManager::SetBGMVolume(float v) {
  changeMusic([v](AudioSource& source) { source.setVolume(sourceVolume(v)); });
}
void SoundManager::SetEffectVolume(float v) {
  changeEffects([v](AudioSource& source) { source.setVolume(sourceVolume(v)); });
}
void SoundManager::SetBGMVolumeMute(bool isMute) {
  changeMusic([isMute](AudioSource& source) { source.setMute(isMute); });
}
void SoundManager::SetEffectVolumeMute(bool isMute) {
  changeEffects([isMute](AudioSource& source) { source.setMute(isMute); });
}
