// A cell that shows one thing received: its picture, its name and how many. Whoever lists rewards copies such a cell
// from its template, which has the children "Border", "Image" and "NameAndCount".
#pragma once

#include "core/base/game_object.h"
#include "data/records/record_types.h"

// The picture alone; gives the name.
std::string showResource(engine::SceneObject& cell, RecordTypes::Kind kind, int id);
void fillResourceCell(engine::SceneObject& cell, const RecordTypes::ItemInfo& item);
