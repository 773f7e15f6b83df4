// Motion as data: how long a clip lasts, what it calls at which time, and how things move meanwhile.
// The values of the enumerations are spelled as clip files spell them.
#pragma once

#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "engine/data/assets.h"

namespace engine {

// What happens at a clip's end: `once` stops and goes back to the start, `loop` starts again, `hold` keeps the last
// frame.
enum class Wrap { inherit, once, loop, hold };

// Calls the operation of that name on the animated object, or on the nearest object above it that has the operation.
struct ClipEvent {
  std::string name;
  float time = 0;
  int argument = 0;
  FIELDS(name, time, argument)
};

// What a paper figure does. `lie`, `fold` and `fade` stay as they end, and a second one of strength -1 undoes them;
// after all others the figure is as before.
struct Gesture {
  enum class Kind { hop, lean, swing, shake, flash, lie, fold, fade, jump, spin, breathe, squash };

  Kind kind = Kind::hop;
  float start = 0;
  float length = 0;
  float strength = 1;
  FIELDS(kind, start, length, strength)
};

// Moves the animated object, or a child of it by path. Position (local) and rotation (degrees) add to where the object
// rests, scale multiplies it; alpha is the opacity of an interface element with all that it holds.
struct Curve {
  enum class Property { position, rotation, scale, alpha };
  // How a value is reached from the one before: `back` runs a little past it first.
  enum class Ease { linear, in, out, smooth, back, jump };

  struct Key {
    float time = 0;
    std::vector<float> value;  // three numbers, or one that serves for all
    Ease ease = Ease::smooth;
    FIELDS(time, value, ease)
  };

  std::string path;
  Property property = Property::position;
  std::vector<Key> keys;  // sorted by time
  FIELDS(path, property, keys)
};

struct Motion {
  std::string name;
  float length = 0;  // seconds
  float frameRate = 30;
  Wrap wrap = Wrap::once;
  std::vector<ClipEvent> events;  // sorted by time
  std::vector<Gesture> gestures;
  std::vector<Curve> curves;
  FIELDS(name, length, frameRate, wrap, events, gestures, curves)
};

// The asset that clip players hold.
class Clip final : public Object, public Motion {
 public:
  static std::unique_ptr<Clip> read(std::string_view bytes, const std::string& path);
};

}  // namespace engine
