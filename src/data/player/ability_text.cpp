#include "data/player/ability_text.h"

#include <cmath>

#include "engine/base/format.h"

std::string abilityNumber(float value) { return engine::toText(value, std::abs(value) < 10 ? "0.##" : "0"); }
