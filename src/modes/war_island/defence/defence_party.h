// The heroes between two rounds of the defence.
#pragma once

#include "battle/units/units.h"
#include "engine/scene/sequence.h"

namespace defence_party {

Units standing();  // without what they have summoned

// They walk back to where they began, and wait there for the next wave.
engine::Sequence PlayHeroOwnPlace();
// With false they stand still as a picture, their effects and the timers of their buffs too.
void setHeroAnimation(bool isPlay);

}  // namespace defence_party
