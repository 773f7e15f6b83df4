#include "engine/audio/decode_ahead.h"

#include "engine/audio/sound_device.h"

namespace engine {

void decodeAhead(const Ref<SoundClip>& clip) {
  SoundDevice* const device = SoundDevice::current();
  if (!device || !clip || clip->sound->decoded) return;
  if (const std::shared_ptr<Voice> unheard = device->play(clip->sound, 0, false, {})) unheard->stopped = true;
}

}  // namespace engine
