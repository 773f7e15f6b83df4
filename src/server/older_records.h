// Older versions kept each record in a file of its own: {"key": "Rowan", "record": {...}}. A folder of them is taken
// over once in its life, and stays.
#pragma once

#include <functional>

#include "server/database.h"

bool isTakenOver(const engine::Path& folder);
// Throws CannotOpen for a file that can't be read now: tomorrow nobody would look for it again.
void takeOverRecords(const engine::Path& folder, const std::function<void(const Database::Row&)>& take);
// Once what they held is saved.
void noteTakenOver(const engine::Path& folder);
