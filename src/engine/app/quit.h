#pragma once

namespace engine {

// Returns whether `quit` was called, and cancels the quit; for callers that run the frames themselves.
bool takeQuit();

}  // namespace engine
