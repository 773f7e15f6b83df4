// Pictures and plain texts as assets.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/data/assets.h"
#include "engine/draw/packed_bitmap.h"

namespace engine {

// Pixels per interface unit at which drawings (SVG) are rasterised, so that they stay sharp when enlarged.
inline constexpr float pixelsPerUnit = 2;

// Picture used by a material.
class Texture : public Object {
 public:
  static std::unique_ptr<Texture> read(std::string_view bytes, const std::string& path);

  std::string name;

  // Decoded on first use, or before it in the background (draw_ahead.h); empty if that fails.
  const PackedBitmap& bitmap() const;

 private:
  mutable std::function<PackedBitmap()> open_;  // decodes the bitmap; empty once done
  mutable PackedBitmap bitmap_;
};

// A picture of the interface or a figure of the world. A ".crop" file shows a part of another picture, with its paper
// edge: {"picture": "hero/maren", "x": 16, "y": 10, "width": 62, "height": 62}.
class Sprite : public Object {
 public:
  static std::unique_ptr<Sprite> read(std::string_view bytes, const std::string& path);

  std::string name;
  float scale = 1;  // pixels per interface unit
  Vec4 borders{0};  // nine-slice borders in pixels: left, lower, right, upper

  // In interface units; known before the picture is drawn.
  Vec2 size() const { return pixels_ / scale; }
  Vec2 cutoutSize() const;
  // Drawn on first use, or before it in the background (draw_ahead.h).
  const PackedBitmap& bitmap() const;
  // The picture with the paper edge that all figures have.
  const PackedBitmap& cutout() const;

  void setBitmap(PackedBitmap bitmap);
  void drawLater(Vec2 pixels, std::function<PackedBitmap()> draw);

 private:
  float edge() const;  // in pixels

  Vec2 pixels_{0};
  mutable std::function<PackedBitmap()> draw_;  // draws the bitmap; empty once done
  mutable PackedBitmap bitmap_, cutout_;
};

class TextAsset : public Object {
 public:
  static std::unique_ptr<TextAsset> read(std::string_view bytes, const std::string& path);

  std::string name;
  std::string text;
};

// Makes a sprite that exists until it is passed to `destroy`, which ignores sprites loaded from files.
Ref<Sprite> makeSprite(std::string name, PackedBitmap bitmap);
void destroy(const Ref<Sprite>& sprite);

}  // namespace engine
