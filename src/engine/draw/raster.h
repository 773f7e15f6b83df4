// Software rasteriser: fills polygons in screen coordinates, with a depth test.
#pragma once

#include "engine/base/math.h"
#include "engine/draw/card_picture.h"
#include "engine/draw/screen_plane.h"

#include <array>
#include <functional>
#include <span>
#include <vector>

namespace engine {

// Red, green, blue and alpha within 0..1; the colours are multiplied by alpha. Alpha 0 adds light.
using Ink = Vec4;

struct InkedPoint {
  ScreenPoint at{0};
  Ink ink{0};
};

// How the colours of a picture are changed: picture × multiply + its alpha × add. With alpha 0 in `multiply`, the
// picture adds light.
struct PictureInk {
  Ink multiply{1};
  Vec3 add{0};

  bool isNone() const { return multiply == Ink(1) && add == Vec3(0); }
};

enum class Depth {
  write,  // hides what is behind it and drawn later
  test,   // can be hidden, but hides nothing
};

// Rows or columns of pixels.
struct PixelRange {
  int begin = 0, end = 0;

  int size() const { return end - begin; }
};

// Collects polygons, then paints them in strips of rows, on several threads. Strips are so low that their pixels fit
// into a processor's cache.
class Raster {
 public:
  // Starts drawing into the pixels whose centres lie within `area` (from the upper left), and resets their depths.
  void begin(Bitmap& target, Rect area);

  // `polygon` must be convex; colours are interpolated between its corners.
  void fill(std::span<const InkedPoint> polygon, Depth depth);
  // Draws the picture on the plane, from the plane's corner on. `part` is the part to show, from the picture's lower
  // left, in 0..1.
  void lay(const CardPicture& picture, const ScreenPlane& plane, Rect part, const PictureInk& ink, Depth depth);

  // A row of a polygon, for `fillRows`: the callback tests the depths, and writes them and the colours.
  struct Row {
    int y;
    PixelRange columns;
    Pixel* pixels;  // of the first column
    float* depths;
  };
  using PaintRow = std::function<void(const Row& row)>;
  void fillRows(std::span<const ScreenPoint> convex, PaintRow paint);
  // Fills the area with one colour for each row. Must be called first, as it covers what was added before.
  void fillBackground(std::function<Pixel(int y)> colorAt);

  void paint();

 private:
  struct Strip;

  // A polygon of up to five corners. Clipping adds at most one more for each of its five planes.
  struct Outline {
    std::array<InkedPoint, 10> points;
    std::size_t count = 0;

    void add(const InkedPoint& point) { points[count++] = point; }
  };

  // An item to be painted: a clockwise outline of `corners` points from `firstCorner` on, and what fills it.
  struct Thing {
    enum Kind { face, picture, rows, background } kind;
    std::uint32_t number;  // in the list of its kind
    std::uint32_t firstCorner, corners;
    PixelRange reach;  // the rows that it touches
  };
  struct Face {
    Vec2 from;  // the point where `ink` and `near` apply; they change linearly from there
    Ink ink, inkAcross, inkDown;
    float near, nearAcross, nearDown, farthest, nearest;
    Depth depth;
  };
  struct Picture {
    PlaneSlopes slopes;
    const CardPicture::Level* level;
    PictureInk ink;
    int straight;  // picture positions are interpolated over this many pixels of a row
    Depth depth;
  };

  // Cuts the outline at the near plane and some way outside the picture, and divides it by w. Returns an empty span if
  // all corners lie before the near plane, or all beyond the same side of the picture.
  std::span<const InkedPoint> clip(Outline& outline) const;
  void placeFace(const std::array<InkedPoint, 3>& corners, Depth depth);
  void put(Thing::Kind kind, std::size_t number, std::span<const InkedPoint> outline);
  int rowBeyond(float y) const;

  Pixel* pixels_ = nullptr;
  int width_ = 0, height_ = 0;
  PixelRange rows_, columns_;  // of the area

  std::vector<Thing> things_;
  std::vector<Vec2> corners_;
  std::vector<Face> faces_;
  std::vector<Picture> pictures_;
  std::vector<PaintRow> rowPainters_;
  std::function<Pixel(int y)> background_;
};

}  // namespace engine
