// Called when a scene's music fades out. Handlers pass other sounds of the scene to the given function, so that they
// fade out, too.
#pragma once

#include <functional>

#include "engine/audio/audio_source.h"
#include "engine/base/event.h"

using FadeOut = std::function<void(const engine::Ref<engine::AudioSource>& source)>;
inline engine::Event<const FadeOut&> musicEnding;
