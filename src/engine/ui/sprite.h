// A picture of the interface.
#pragma once

#include "engine/base/ref.h"
#include "engine/draw/bitmap.h"

namespace engine {

class Sprite : public Object {
 public:
  std::string name;
  Bitmap bitmap;
  float scale = 1;  // pixels a unit
  Vec4 borders{0};  // pixels that keep their size when the rest is stretched: left, lower, right, upper

  Vec2 size() const { return Vec2(float(bitmap.width()), float(bitmap.height())) / scale; }
};

}  // namespace engine
