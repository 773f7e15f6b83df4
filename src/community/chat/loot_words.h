// What the chats tell of a find: which finds are rare enough, and the words for one.
#pragma once

#include <optional>
#include <string>

#include "data/records/record_types.h"

// One of the ids is set.
struct LootingData {
  RecordTypes::Place place = RecordTypes::Place::None;
  int mod_id = 0, item_id = 0, skin_id = 0, hero_id = 0;
  std::string data;  // of a find in a stage: its id, a comma and the progress
  FIELDS(place, mod_id, item_id, skin_id, hero_id, data)
};

bool isWorthTelling(const LootingData& loot);
// As much of a reward's text as the words need. Others have no business with the rest, such as what a mail says.
std::string sharedData(RecordTypes::Place place, const std::string& data);
// None when it names a place, a stage or a thing that doesn't exist.
std::optional<std::string> wordsFor(const LootingData& loot);
