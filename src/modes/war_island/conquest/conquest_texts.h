// Words and pictures that several panels of the conquest share.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"

namespace conquest {

std::string clockText(int seconds);  // "01:15"
std::string kindName(ConquestScript::StageKind kind);
// "3/5" of a stage, "60%" of a stronghold, "HP 40%" that a boss has left.
std::string progressText(const ConquestScript& row, const ConquestGameManager::Stage& stage);
const char* noPointHint();       // the key of what to do without an action point
std::string buffText(int buff);  // that the party gains: "Max HP +10%"
engine::Ref<engine::Sprite> iconOf(const ConquestScript& stage, bool isLocked = true);  // a locked BOSS sleeps

// Of a member's hero in that place; empty when there is none, or none that the tables know.
std::string modelAt(const ConquestPartyManager::PartyUserData& member, std::size_t place);
// For each member the model of one of their heroes, so that as few as possible look alike.
std::vector<std::string> standInsOf(const std::vector<ConquestPartyManager::PartyUserData>& members);

}  // namespace conquest
