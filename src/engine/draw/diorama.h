// What a camera sees in one frame, in the style of a pop-up book: pages on the ground, paper figures, cards, shapes,
// particles and lines. The painter sorts everything except the pages.
#pragma once

#include "engine/base/math.h"
#include "engine/draw/card_picture.h"
#include "engine/draw/mesh.h"

#include <span>
#include <vector>

namespace engine {

namespace paper {
inline constexpr Color page = Color::rgb(0xF3E9CF), line = Color::rgb(0xCDBB8F), pageEdge = Color::rgb(0xBFA371),
                       cardEdge = Color::rgb(0xFBF4E2), shadow = Color::rgb(0x5C4A2A, 0.35f);
}

struct Background {
  enum class Kind {
    sky,    // a gradient from `horizon` up to `top`
    plain,  // `top` alone
    none,   // what an earlier camera drew stays, and this one draws over it
  };
  Kind kind = Kind::sky;
  Color top = Color::rgb(0x8FA3C9), horizon = Color::rgb(0xD3DBE9);
};

struct Light {
  Vec3 direction{0.4f, -1, 0.6f};
  Color color = Color::rgb(0xFFF8E8), ambient = Color::rgb(0x9AA3BC);
};

// Nothing is hidden before `start`, everything at `end`; if both are equal, there is no fog.
struct Fog {
  Color color = Color::rgb(0xD3DBE9);
  float start = 0, end = 0;
};

// How the colours of a picture change.
struct Coloring {
  Color tint{1, 1, 1, 1};  // multiplies; its alpha fades the whole
  Color glow{0, 0, 0, 0};  // added
  float flash = 0;         // 0..1 toward white
  bool additive = false;   // adds light instead of covering
};

// A level sheet of printed paper.
struct Page {
  Vec3 center{0};
  Vec2 size{0};  // along its own x and z; 0 reaches to the horizon
  float yaw = 0;
  Color color = paper::page, line = paper::line, edge = paper::pageEdge;
  float lineSpacing = 3;  // 0: no lines
  float lineWidth = 0.04f, edgeWidth = 0.12f;
};

// A paper figure that stands on the ground and turns to the viewer.
struct Figure {
  const CardPicture* picture = nullptr;
  Vec3 position{0};     // on the ground, between the feet
  float height = 1.5f;  // of the whole picture
  float lift = 0;       // above the ground, where its shadow stays
  Vec2 stretch{1, 1};   // sideways and upward, from the feet
  bool flipped = false;
  // Rotation about the feet, in degrees. `tilt`: to the viewer's right. `lean`: away from the viewer; at 90 the figure
  // lies flat.
  float tilt = 0, lean = 0;
  float fold = 0;  // degrees by which the upper half folds over backward
  Coloring colors{};
  float shadow = 1;  // strength of the shadow below
  float shadowSize = 1;
};

// A picture that doesn't turn to the viewer: scenery, signs and, lying flat, prints on the page.
struct Card {
  const CardPicture* picture = nullptr;
  Vec3 position{0};            // middle of the lower edge
  Quat rotation = noRotation;  // without rotation, the front faces -z
  Vec2 size{1, 1};
  float fold = 0;  // degrees by which both halves are folded back from the vertical middle line
  Coloring colors{};
  // The part of the picture to show, from its lower left; 1 is the picture's whole size. Beyond its
  // edges, the picture repeats.
  Rect window{0, 0, 1, 1};
};

// A coloured mesh, with its outline and creases drawn as lines.
struct Shape {
  const Mesh* mesh = nullptr;
  Vec3 position{0};
  Quat rotation = noRotation;
  Vec3 scale{1};
  Color color{1, 1, 1, 1};
  Color edge = paper::cardEdge;
  float edgeWidth = 0.04f;  // of the outline; creases are half as wide; 0: neither
};

// A particle: a small picture that faces the viewer.
struct Mark {
  const CardPicture* picture = &marks::disc();
  Vec3 position{0};  // of its middle
  Vec2 size{0.2f, 0.2f};
  float angle = 0;  // degrees, clockwise
  Coloring colors{};
};

struct RibbonPoint {
  Vec3 position{0};
  float width = 0.1f;
  Color color{1, 1, 1, 1};
};

// A line through points: trails, beams, drawn paths. The caller must keep the points until the frame is painted.
struct Ribbon {
  std::span<const RibbonPoint> points{};
  bool onGround = false;  // lies flat instead of facing the viewer
};

// A ring, or a part of one, drawn on the ground. If `width` equals `radius`, it is a disc or a fan.
struct Ring {
  Vec3 center{0};
  float radius = 0.8f, width = 0.08f;
  Color color = Color::rgb(0xE8833A);
  float yaw = 0, angle = 360;  // `yaw`: direction of the middle of the arc; `angle`: its whole extent; in degrees
};

struct Diorama {
  Background background{};
  Light light{};
  Fog fog{};
  float opacity = 1;  // of everything but the background and the pages' surfaces
  std::vector<Page> pages{};
  std::vector<Figure> figures{};
  std::vector<Card> cards{};
  std::vector<Shape> shapes{};
  std::vector<Mark> marks{};
  std::vector<Ribbon> ribbons{};
  std::vector<Ring> rings{};

  // Empties the lists and keeps their memory for the next frame.
  void clear();
  bool empty() const {
    return pages.empty() && figures.empty() && cards.empty() && shapes.empty() && marks.empty() && ribbons.empty() &&
           rings.empty();
  }
};

}  // namespace engine
