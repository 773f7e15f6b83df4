// Headers of libraries and of the engine that most files of the game include, precompiled to save half of the time of a
// build. Every file still includes what it uses. Don't add the game's own headers: they change often, and any change of
// a header listed here compiles everything again.
#pragma once

#include <deque>
#include <ranges>
#include <set>

#include "engine/app/app.h"
#include "engine/base/bytes.h"
#include "engine/base/date.h"
#include "engine/base/event.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/base/utf16.h"
#include "engine/data/json.h"
#include "engine/data/pictures.h"
#include "engine/data/template.h"
#include "engine/device/input.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/net/http.h"
#include "engine/pch.h"
#include "engine/physics/queries.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/panel.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "engine/view/camera.h"
#include "engine/view/particles.h"
#include "engine/view/renderer.h"
