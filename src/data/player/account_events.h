// What happens to the player's account and others tell of or show: the chat, the clan, the alarms, screens.
#pragma once

#include <string>

#include "data/records/record_types.h"
#include "engine/base/event.h"

class AddResourceData;
class HeroData;

namespace AccountEvents {

// Where from, and the text beside it in the record of what was received.
inline engine::Event<RecordTypes::Place, const AddResourceData&, const std::string&> received;

// The hero is about to have this rank and tech.
inline engine::Event<const HeroData&, int, int> overclocked;
inline engine::Event<> overclockFailed;

inline engine::Event<const HeroData&> heroChanged;  // its levels, its item, its skin, or whether it is away
inline engine::Event<> lineupChanged;               // its heroes or their chain attack

}  // namespace AccountEvents
