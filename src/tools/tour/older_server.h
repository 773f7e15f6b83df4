// Makes an older server of today's, for the client to play against: one that lacks what is new.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/files.h"

// Packs the content below `folder`, as that server offers it, and tells where it lies.
engine::Path packOlderContent(const engine::Path& folder);

// What it answers, by what today's server does.
void makeOlder(const std::string& address, std::string& reply);

// Whether a line of the log only tells what such a server lacks.
bool isOfOlderServer(std::string_view logLine);
