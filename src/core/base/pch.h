// What nearly every file of the game asks of the engine, precompiled: reading it took more than half of a build. Every
// file still includes what it uses. Only headers that seldom change belong here, for a change compiles everything
// again.
#pragma once

#include <deque>
#include <ranges>
#include <set>

#include "core/base/game_object.h"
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
#include "engine/net/http.h"
#include "engine/pch.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
