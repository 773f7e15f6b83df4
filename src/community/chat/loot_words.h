// Texts about rare finds, for both chats: which finds are announced, and how.
#pragma once

#include <optional>
#include <string>

#include "data/records/record_types.h"

// Exactly one of the ids is set.
struct LootingData {
  RecordTypes::Place place = RecordTypes::Place::None;
  int mod_id = 0, item_id = 0, skin_id = 0, hero_id = 0;
  std::string data;  // for a find in a stage: its id, a comma and the progress
  FIELDS(place, mod_id, item_id, skin_id, hero_id, data)
};

bool isWorthTelling(const LootingData& loot);
// Returns the part of a reward's data that the announcement needs. The rest, such as a mail's text, is private.
std::string sharedData(RecordTypes::Place place, const std::string& data);
// Returns nullopt if the place, the stage or the thing doesn't exist.
std::optional<std::string> wordsFor(const LootingData& loot);
