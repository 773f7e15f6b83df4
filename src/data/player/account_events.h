// Events of the player's account, for everything that reports or shows them: the chat, the clan, the alarms, screens.
#pragma once

#include <string>

#include "data/records/record_types.h"
#include "engine/base/event.h"

class AddResourceData;
class HeroData;

namespace AccountEvents {

// The player has received something: its source, the things, and the text for the record.
inline engine::Event<RecordTypes::Place, const AddResourceData&, const std::string&> received;

// An overclocking has succeeded. Called before the hero gets this rank and tech.
inline engine::Event<const HeroData&, int, int> overclocked;
inline engine::Event<> overclockFailed;

// A hero's levels, item or skin have changed, or it has left to explore or come back.
inline engine::Event<const HeroData&> heroChanged;
inline engine::Event<> lineupChanged;  // the heroes of a line-up, or their chain attack

}  // namespace AccountEvents
