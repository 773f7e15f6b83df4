// Texts and pictures that several panels of the conquest share.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"

namespace conquest {

std::string clockText(int seconds);  // "01:15"
std::string kindName(ConquestScript::StageKind kind);
// Returns a stage's progress: "3/5", for a control point "60%", for a boss the hit points that are left: "HP 40%".
std::string progressText(const ConquestScript& row, const ConquestGameManager::Stage& stage);
const char* noPointHint();       // key of the text about missing action points
std::string buffText(int buff);  // text for the buff that the party gains, e.g. "Max HP +10%"
// `isLocked`: only a BOSS has another picture then.
engine::Ref<engine::Sprite> iconOf(const ConquestScript& stage, bool isLocked = true);

// Returns the model of the member's hero in that place; empty if there is no hero or the tables don't contain it.
std::string modelAt(const ConquestPartyManager::PartyUserData& member, std::size_t place);
// Returns the model of one hero of each member, with as few duplicates as possible.
std::vector<std::string> representativesOf(const std::vector<ConquestPartyManager::PartyUserData>& members);

}  // namespace conquest
