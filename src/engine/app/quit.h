#pragma once

namespace engine {

// Whether `quit` was called since the last time; for whoever runs the frames himself.
bool takeQuit();

}  // namespace engine
