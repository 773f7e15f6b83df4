// A scene's music fades out. Whoever has sounds of the scene hands each of them over, to fade with it.
#pragma once

#include <functional>

#include "engine/audio/audio_source.h"
#include "engine/base/event.h"

using FadeOut = std::function<void(const engine::Ref<engine::AudioSource>& source)>;
inline engine::Event<const FadeOut&> musicEnding;
