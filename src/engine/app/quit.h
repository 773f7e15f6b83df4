#pragma once

namespace engine {

// Returns whether `quit` was called since the last call; for callers that run the frames themselves.
bool takeQuit();

}  // namespace engine
