// Fills polygons on the screen, pixel by pixel, behind a depth test. Knows nothing of cameras.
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

// How the colours of a picture are changed: picture × multiply + its alpha × add. No alpha in `multiply` adds light.
struct PictureInk {
  Ink multiply{1};
  Vec3 add{0};
  float eaten = 0;  // this share is gone, in ragged holes with a coloured rim
  Color rim;

  bool isNone() const { return multiply == Ink(1) && add == Vec3(0) && eaten == 0; }
};

enum class Depth {
  write,  // hides what lies behind it and is drawn later
  test,   // only hidden itself
};

// Rows or columns of pixels.
struct PixelRange {
  int begin = 0, end = 0;

  int size() const { return end - begin; }
};

// First everything is placed, once, and then painted in strips, which the processors share and which are so low that
// their pixels stay in a processor's own memory.
class Raster {
 public:
  // Into the pixels whose centres lie within `area`, from the upper left. Nothing hides anything there yet.
  void begin(Bitmap& target, Rect area);

  // Convex; a colour runs evenly from corner to corner.
  void fill(std::span<const InkedPoint> polygon, Depth depth);
  // Spreads the picture over the plane from its corner. `part` tells which part is shown, from its lower left, in 0..1.
  void lay(const CardPicture& picture, const ScreenPlane& plane, Rect part, const PictureInk& ink, Depth depth);

  // For surfaces that colour themselves.
  struct Row {
    int y;
    PixelRange columns;
    Pixel* pixels;  // of the first column
    float* depths;
  };
  using PaintRow = std::function<void(const Row& row)>;
  void fillRows(std::span<const ScreenPoint> convex, PaintRow paint);
  // Behind everything.
  void fillBackground(std::function<Pixel(int y)> colorAt);

  void paint();

 private:
  struct Strip;

  // Clipping adds at most one corner for each of its five planes.
  struct Outline {
    std::array<InkedPoint, 10> points;
    std::size_t count = 0;

    void add(const InkedPoint& point) { points[count++] = point; }
  };

  // What was placed, as it is painted: a clockwise outline of `corners` from `firstCorner` on, and what is in it.
  struct Thing {
    enum Kind { face, picture, rows, background } kind;
    std::uint32_t number;  // in the list of its kind
    std::uint32_t firstCorner, corners;
    PixelRange reach;  // the rows that it touches
  };
  struct Face {
    Vec2 from;  // where the values are those given; they change evenly from there
    Ink ink, inkAcross, inkDown;
    float near, nearAcross, nearDown, farthest, nearest;
    Depth depth;
  };
  struct Picture {
    PlaneSlopes slopes;
    const CardPicture::Level* level;
    PictureInk ink;
    int straight;  // over so many pixels of a row the picture runs straight
    Depth depth;
  };

  // Leaves the part in sight, divided by w; often nothing.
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
