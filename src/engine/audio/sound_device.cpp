#include "engine/audio/sound_device.h"

#include <SDL2/SDL.h>

#include "engine/audio/sound_file.h"
#include "engine/base/log.h"
#include "engine/scene/clock.h"

namespace engine {

namespace {

SoundDevice* device = nullptr;

constexpr double retryInterval = 5;    // seconds between two attempts to open a device
constexpr int framesPerBuffer = 1024;  // 32 ms; with half of that, the music has gaps while the processor is busy

void mixInto(void* mixer, Uint8* out, int bytes) {
  static_cast<Mixer*>(mixer)->mix({reinterpret_cast<std::int16_t*>(out), std::size_t(bytes) / sizeof(std::int16_t)});
}

// Opens the sound card; returns 0 if there is none.
SDL_AudioDeviceID open(Mixer& mixer) {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return 0;
  const SDL_AudioSpec form{.freq = samplesPerSecond,
                           .format = AUDIO_S16SYS,
                           .channels = 2,
                           .samples = framesPerBuffer,
                           .callback = mixInto,
                           .userdata = &mixer};
  // Counts the devices first, because some system libraries print errors if there is none to open.
  const SDL_AudioDeviceID opened =
      SDL_GetNumAudioDevices(false) == 0 ? 0 : SDL_OpenAudioDevice(nullptr, false, &form, nullptr, 0);
  if (opened == 0) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  SDL_PauseAudioDevice(opened, false);
  return opened;
}

void close(SDL_AudioDeviceID opened) {
  if (opened == 0) return;
  SDL_CloseAudioDevice(opened);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void decode(Sound& sound) {
  if (sound.decoded) return;  // each `play` queues this call, also for a decoded sound
  try {
    sound.samples = readSound(sound.file);
  } catch (const std::exception& problem) {
    logWarning("The sound " + sound.name + " can't be heard: " + problem.what());
  }
  sound.decoded = true;
  sound.decoded.notify_all();
}

}  // namespace

SoundDevice::SoundDevice() { device = this; }
SoundDevice::~SoundDevice() {
  worker_.reset();
  close(opened_);
  device = nullptr;
}
SoundDevice* SoundDevice::current() { return device; }

std::shared_ptr<Voice> SoundDevice::play(const std::shared_ptr<Sound>& sound, float volume, bool loop) {
  const auto voice = std::make_shared<Voice>();
  voice->sound = sound;
  voice->volume = volume;
  voice->loop = loop;
  begin(voice);
  return voice;
}

void SoundDevice::begin(const std::shared_ptr<Voice>& voice) {
  if (!worker_) worker_.emplace();
  mixer_.add(voice);
  worker_->add([this, sound = std::const_pointer_cast<Sound>(voice->sound), isLoop = voice->loop.load(),
                now = gameClock().realTime] {
    openIfClosed(now);
    if (opened_ != 0 || isLoop) decode(*sound);
  });
}

// Opens the device on first use, and again if it was lost, as when the system's sound server restarts: SDL stops it
// then. If there is none, a later sound tries again.
void SoundDevice::openIfClosed(double now) {
  if (SDL_GetAudioDeviceStatus(opened_) != SDL_AUDIO_STOPPED) return;
  if (now >= nextAttempt_) {
    close(opened_);
    opened_ = open(mixer_);
    if (opened_ == 0 && nextAttempt_ == 0) logWarning("No sound device opens, the game is silent until one does");
    nextAttempt_ = opened_ == 0 ? now + retryInterval : 0;
  }
  if (opened_ == 0) mixer_.keepLoops();
}

}  // namespace engine
