#include "core/sound/sound_manager.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "core/base/setting_manager.h"
#include "core/sound/music_ending.h"
#include "core/sound/scene_music.h"
#include "core/sound/takes.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/clicks.h"

using namespace engine;

REGISTER(SoundManager)

namespace {

using Source = SoundManager::Source;
using Clip = SoundManager::Clip;

constexpr float eventShare = 0.5f;   // music volume during a story scene, as a share
constexpr float behindShare = 0.6f;  // music volume while a hero speaks, as a share

constexpr float jingleTail = 0.5f;  // seconds of a jingle's end that the lobby's music overlaps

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
void begin(const Source& source, float from = 0) {
  for (const Fade& fade : fades)
    if (fade.source == source) fade.run.stop();
  source->play(from);
}

constexpr const char* lobbyPiece = "BGM_UI_Stereo";

// Pieces of battle music, with the number of their parts, which have the same length. A battle is shorter than its
// music, so each battle starts with the next part.
constexpr std::pair<const char*, int> parts[] = {{"BGM_War", 3},    {"BGM_Market", 3},   {"BGM_Lamp", 5},
                                                 {"BGM_League", 3}, {"BGM_Conquest", 5}, {"BGM_Chain", 2}};

float beginningOf(const Clip& music) {
  static std::map<std::string_view, int> beginnings;
  for (const auto& [piece, count] : parts)
    if (music->name.ends_with(piece)) return float(beginnings[piece]++ % count) * music->length / float(count);
  return 0;
}

// The music that is playing.
struct {
  Source source;
  std::string piece;
  double start = 0;  // when its first bar would have started, in real time
  float length = 0;
} music;
// Where each piece was interrupted, in seconds; it continues there.
std::map<std::string, float> placesLeft;

void leaveMusic() {
  if (music.source && music.source->isPlaying())
    placesLeft[music.piece] = float(std::fmod(gameClock().realTime - music.start, double(music.length)));
  music.source = nullptr;
}

void goOnWithMusic(const Source& source) {
  leaveMusic();
  const Clip& clip = source->clip();
  if (!clip) return source->stop();
  const auto left = placesLeft.find(clip->name);
  const float from = left != placesLeft.end() ? left->second : beginningOf(clip);
  begin(source, from);
  music = {source, clip->name, gameClock().realTime - double(from), clip->length};
}

// The lobby's music is kept: it continues from scene to scene.
void forgetBattleMusic() {
  leaveMusic();
  std::erase_if(placesLeft, [](const auto& each) { return !each.first.ends_with(lobbyPiece); });
}

float playEffect(const Source& source, const Clip& clip, bool stopPlay, bool loop, float from = 0) {
  if (!clip) return 0;
  if (!source || !source->activeAndEnabled()) return clip->length;
  if (stopPlay) source->stop();
  source->setClip(clip);
  source->setLoop(loop);
  source->setVolume(sourceVolume(settings().soundEffectVolume));
  begin(source, from);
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
  clearTakes();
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
  if (!sceneMusic) sceneMusic = audioPlayer->clip() ? audioPlayer->clip() : musicOfScene(*this);
  audioPlayer->setClip(background());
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
  // Battles play `skill_use` whenever a unit uses a skill, so its takes vary.
  const auto play = sound == skill_use ? &playLeastRecentTake : &PlayAudioClip;
  play(idle == UIAudioSoundList.end() ? UIAudioSoundList.front() : *idle, GetUISound(sound), false);
}

void SoundManager::PlayResultUISound(bool isWin) {
  const UISound jingle = isWin ? win_bgm : lose_bgm;
  PlayUISound(jingle);
  if (const Clip clip = GetUISound(jingle)) after(clip->length - jingleTail, &SoundManager::playLobbyMusic);
}

void SoundManager::playLobbyMusic() {
  audioPlayer->setClip(GetSound(lobbyPiece, "BackGroundSound/"));
  isBGMplaying = false;  // a battle that was left early hasn't reset this
  PlayBGM();
}

// `chain_chain`, the loop during a chain attack, starts in time with the music.
void SoundManager::PlayUILoopSound(UISound sound) {
  const Clip clip = GetUISound(sound);
  const bool hasBeat = clip && sound == chain_chain;
  const double from = hasBeat ? std::fmod(gameClock().realTime - music.start, double(clip->length)) : 0;
  playEffect(UIAudioLoopSound, clip, false, true, float(from));
}

void SoundManager::StartBGM() {
  Init();
  PlayBGM();
}

void SoundManager::PlayBGM() {
  if (isBGMplaying) return;
  isBGMplaying = true;
  setMusicVolume();
  forgetBattleMusic();
  goOnWithMusic(audioPlayer);
}

void SoundManager::EndBGM() {
  cancel(&SoundManager::playLobbyMusic);
  bossMusic = nullptr;
  isBGMplaying = false;
  isPlayingEvent = false;  // a battle may be left during a story scene
  leaveMusic();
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

void SoundManager::PlayChainBGM() {
  const Clip clip = musicOfChainAttacks(*this);
  if (clip) placesLeft.erase(clip->name);  // each chain attack starts with the next part (see `parts`)
  playMusic(clip);
}
void SoundManager::PlayBackgoundBGM() { playMusic(background()); }

void SoundManager::PlayBossBGM() {
  if (bossMusic) return;
  bossMusic = musicOfBosses(*this);
  PlayBackgoundBGM();
}

void SoundManager::EndBossBGM() {
  if (std::exchange(bossMusic, nullptr)) PlayBackgoundBGM();
}

void SoundManager::playMusic(const Clip& clip) {
  audioPlayer->setClip(clip);
  goOnWithMusic(audioPlayer);
}

void SoundManager::PlayEventScene() {
  isPlayingEvent = true;
  setMusicVolume();
}

// A story scene may end after the music: then its volume must stay faded out.
void SoundManager::EndEventScene() {
  if (std::exchange(isPlayingEvent, false)) setMusicVolume();
}

void SoundManager::BgmForVolumn(bool isOn) { setMusicVolume(isOn ? behindShare : 1); }

void SoundManager::setMusicVolume(float share) {
  audioPlayer->setVolume(sourceVolume(settings().soundBGMVolume) * (isPlayingEvent ? eventShare : 1) * share);
}

void SoundManager::StopAll() {
  heroSoundFlag = false;
  isBGMplaying = false;
  cancel(&SoundManager::playLobbyMusic);
  leaveMusic();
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
