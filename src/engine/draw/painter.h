// Draws in two dimensions: panels, pictures, texts, lines and discs. Lengths are interface units, 720 to the picture's
// height; x runs right and y up from the lower left corner.
#pragma once

#include "engine/draw/packed_bitmap.h"
#include "engine/draw/placement.h"
#include "engine/draw/surface.h"
#include "engine/draw/text_layout.h"

namespace engine {

inline constexpr float unitsHigh = 720;
inline constexpr Color noColor{0, 0, 0, 0};

struct PanelStyle {
  Color fill{};
  float radius = 14;
  Color line = noColor;
  float lineWidth = 2;
  Color edge = noColor;  // a darker lower edge, as buttons have: the panel's lowest `edgeHeight` units
  float edgeHeight = 0;
  Color shadow = noColor;
  float shadowSize = 8;  // the shadow reaches 3/4 of this below the panel, and 1/4 to the sides
};

// How much of a picture is shown.
struct PictureFill {
  enum Way {
    Whole,
    Horizontal,  // from the left
    Vertical,    // from the top
    Radial,      // clockwise from the top
  } way = Whole;
  float amount = 1;
};

struct PictureStyle {
  Color tint{};
  Vec4 borders{0};        // left, lower, right, upper: bitmap pixels that keep their size when the rest is stretched
  float borderScale = 1;  // interface units a border pixel takes
  PictureFill fill{};
  bool grey = false;
  bool flipped = false;  // left to right
};

struct TextPaint {
  Color color{};
  Color outline = noColor;
  float outlineWidth = 1.5f;
};

class Painter {
  struct State {
    Placement placement;  // from interface units to pixels, whose y counts from the top
    float opacity = 1;
    PixelRect clip;
  };

 public:
  // An empty picture is fine: nothing is drawn, at no cost.
  void begin(Bitmap& picture);
  // The target bitmap, for drawing on it directly between calls of the painter.
  Bitmap& picture() { return *target_; }

  // When a scope ends, placement, opacity and clipping return to what they were at its start.
  class [[nodiscard]] Scope {
   public:
    explicit Scope(Painter& owner) : painter_(owner), saved_(owner.state_) {}
    ~Scope() { painter_.state_ = saved_; }
    Scope(const Scope&) = delete;

   private:
    Painter& painter_;
    const State saved_;
  };
  Scope scope() { return Scope(*this); }
  // Applies `placement` to everything drawn from now on, relative to the current placement.
  void place(const Placement& placement);
  void fade(float opacity);
  float opacity() const { return state_.opacity; }
  // The clipping area is never rotated: a rotated `area` is replaced by its bounding box.
  void clip(Rect area);
  // Whether anything drawn in `area` would be visible, given the clipping and the opacity.
  bool shows(Rect area) const;
  // Both return pixels of the picture, from its upper left.
  PixelRect clipped() const { return state_.clip; }
  Vec2 pixelOf(Vec2 point) const { return state_.placement.apply(point); }

  void rectangle(Rect area, Color color);
  void panel(Rect area, const PanelStyle& style);
  // The line has round ends.
  void line(Vec2 from, Vec2 to, float width, Color color);
  void disc(Vec2 center, float radius, Color color);
  void picture(const PackedBitmap& bitmap, Rect area, const PictureStyle& style = {});
  void text(const TextLayout& layout, Vec2 lowerLeft, const TextPaint& paint = {});

 private:
  struct View;
  struct Sector;

  template <class Draw>
  void draw(Rect area, Draw&& drawUpright, float mostPixels = std::numeric_limits<float>::infinity());
  template <class Draw>
  void drawOnSheet(Rect area, Vec2 scale, const Sector& sector, Draw&& drawUpright);
  PixelRect pixelBounds(Rect area) const;
  bool isUpright() const;
  Vec2 scale() const;
  Color seen(Color color) const { return color.withAlpha(color.a * state_.opacity); }

  Bitmap* target_ = nullptr;
  Surface surface_;
  Bitmap sheet_;  // intermediate bitmap of `drawOnSheet`; freed after a frame that didn't use it
  bool isSheetUsed_ = false;
  State state_;
};

}  // namespace engine
