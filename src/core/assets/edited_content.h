// The one way by which an editor's work gets into the content. It is shut until somebody opens it, so that a test, a
// measurement or the tour can't change the game by mistake.
#pragma once

#include <string_view>

#include "engine/base/files.h"

// The content folder that may be changed; none to begin with.
inline engine::Path editedContent;

// Replaces a file of `folders().content`. Throws unless that folder is the edited one.
void writeContentFile(const engine::Path& file, std::string_view bytes);
