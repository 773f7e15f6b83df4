#include "engine/audio/sound_device.h"

#include <SDL2/SDL.h>

#include "engine/base/budget.h"
#include "engine/base/log.h"
#include "engine/opener/opener.h"

namespace engine {

namespace {

SoundDevice* device = nullptr;

constexpr int framesPerBuffer = 1024;  // 32 ms; with half of it, the music has holes while the processor is busy

void mixInto(void* mixer, Uint8* out, int bytes) {
  static_cast<Mixer*>(mixer)->mix({reinterpret_cast<std::int16_t*>(out), std::size_t(bytes) / sizeof(std::int16_t)});
}

// None is 0.
SDL_AudioDeviceID open(Mixer& mixer) {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return 0;
  const SDL_AudioSpec form{.freq = samplesPerSecond,
                           .format = AUDIO_S16SYS,
                           .channels = 2,
                           .samples = framesPerBuffer,
                           .callback = mixInto,
                           .userdata = &mixer};
  // Trying to open a device where there is none makes some system libraries print lines of their own.
  const SDL_AudioDeviceID opened =
      SDL_GetNumAudioDevices(false) == 0 ? 0 : SDL_OpenAudioDevice(nullptr, false, &form, nullptr, 0);
  if (opened == 0) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  SDL_PauseAudioDevice(opened, false);
  return opened;
}

void close(SDL_AudioDeviceID opened) {
  SDL_CloseAudioDevice(opened);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// Those that were decoded and are still there.
class Decoded {
 public:
  void add(const std::shared_ptr<const Sound>& sound) { sounds_.push_back(sound); }
  double seconds() {
    std::erase_if(sounds_, [](const auto& sound) { return sound.expired(); });
    std::size_t samples = 0;
    for (const auto& kept : sounds_)
      if (const std::shared_ptr<const Sound> sound = kept.lock()) samples += sound->samples.size() / 2;
    return double(samples) / samplesPerSecond;
  }

 private:
  std::vector<std::weak_ptr<const Sound>> sounds_;
};

void decode(Sound& sound, Decoded& others, const std::stop_token& stop) {
  try {
    if (others.seconds() > budget::soundsSeconds) throw std::runtime_error("the others take too much memory");
    const opener::SentBy sender(sound.sender);
    sound.samples = opener::openSound(sound.file, stop);
  } catch (const opener::GivenUp&) {
    // The player is told, too.
  } catch (const std::exception& problem) {
    if (!stop.stop_requested()) logWarning("The sound " + sound.name + " can't be heard: " + problem.what());
  }
  sound.decoded = true;
  sound.decoded.notify_all();
}

}  // namespace

SoundDevice::SoundDevice() { device = this; }
SoundDevice::~SoundDevice() { device = nullptr; }
SoundDevice* SoundDevice::current() { return device; }

std::shared_ptr<Voice> SoundDevice::play(const std::shared_ptr<Sound>& sound, float volume, bool loop,
                                         const Manner& manner) {
  const auto voice = std::make_shared<Voice>();
  voice->sound = sound;
  voice->volume = volume;
  voice->loop = loop;
  voice->speed = manner.speed;
  voice->side = manner.side;
  voice->next = double(manner.from) * samplesPerSecond;
  return begin(voice) ? voice : nullptr;
}

bool SoundDevice::begin(const std::shared_ptr<Voice>& voice) {
  if (missing_) return false;
  if (!thread_.joinable()) thread_ = std::jthread([this](const std::stop_token& stop) { run(stop); });
  if (!voice->sound->decoded) {
    const std::scoped_lock lock(mutex_);
    toDecode_.push_back(std::const_pointer_cast<Sound>(voice->sound));
    asked_.notify_one();
  }
  mixer_.add(voice);
  return true;
}

void SoundDevice::run(const std::stop_token& stop) {
  if (const SDL_AudioDeviceID opened = open(mixer_)) {
    decodeWhatIsAsked(stop);
    close(opened);
  } else {
    missing_ = true;
    logWarning("No sound device opens, the game is silent");
  }
  SDL_TLSCleanup();  // SDL's own threads do so by themselves
}

void SoundDevice::decodeWhatIsAsked(const std::stop_token& stop) {
  Decoded decoded;
  std::unique_lock lock(mutex_);
  while (asked_.wait(lock, stop, [this] { return !toDecode_.empty(); }) && !stop.stop_requested()) {
    const std::shared_ptr<Sound> sound = toDecode_.front();
    toDecode_.pop_front();
    lock.unlock();
    if (!sound->decoded) {  // else it was played again meanwhile, and asked for twice
      decode(*sound, decoded, stop);
      decoded.add(sound);
    }
    lock.lock();
  }
}

}  // namespace engine
