// What happens to the player's account and others tell of: the chat, the clan, the alarms.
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

}  // namespace AccountEvents
