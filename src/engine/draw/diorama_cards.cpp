// Draws everything that is a flat picture: paper figures with their shadows, cards and particles.
#include "engine/draw/diorama_frame.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

#include "engine/draw/figure_plane.h"

namespace engine {

namespace {

// World units by which things are drawn as if nearer to the viewer: figures, so that the feet of a tilted one stay
// visible where they dip into the page; particles, so that an effect at a figure's centre isn't hidden by it; shadows,
// so that the page doesn't hide them.
constexpr float figureNearer = 0.25f, markNearer = 0.6f, groundNearer = 0.1f;

// If the camera looks down more steeply than this, in degrees, figures lean back to stay visible.
constexpr float steepest = 45;

// Rounding tolerance: if a window reaches less than this into the next repetition of its picture, that isn't drawn.
constexpr float sliver = 1e-5f;

constexpr float toDegrees = 180 / pi;

// A picture's place in the world: its lower left corner, and the vectors along its lower and its left edge.
struct Sheet {
  Vec3 corner, across, up;

  Vec3 at(Vec2 place) const { return corner + across * place.x + up * place.y; }
};

// Returns the direction in which the front of an unflipped sheet faces.
Vec3 frontOf(const Sheet& sheet) { return normalized(cross(sheet.up, sheet.across)); }

struct Showing {
  Rect part{0, 0, 1, 1};
  bool flipped = false;
  float nearer = 0;
  Depth depth = Depth::write;
};

void laySheet(const DioramaFrame& frame, const CardPicture& picture, const Sheet& sheet, const PictureInk& ink,
              const Showing& showing) {
  ScreenPlane plane{frame.point(sheet.corner), frame.direction(sheet.across), frame.direction(sheet.up)};
  plane.corner += frame.nearer(frame.distance(sheet.at({0.5f, 0.5f})), showing.nearer);
  Rect part = showing.part;
  if (showing.flipped) {
    plane.corner += plane.across;
    plane.across = -plane.across;
    part.x = 1 - part.right();
  }
  frame.raster.lay(picture, plane, part, ink, showing.depth);
}

// Draws the picture, or blank paper if the viewer sees its back.
void layPaper(const DioramaFrame& frame, const CardPicture& picture, const Sheet& sheet, Coloring colors,
              float brightness, const Showing& showing) {
  const Vec3 middle = sheet.at(showing.part.center());
  if (dot(frontOf(sheet), frame.toward(middle)) > 0) {
    const Color blank = paper::cardEdge;
    colors.tint = Color{0, 0, 0, colors.tint.a};
    colors.glow = Color{blank.r * brightness, blank.g * brightness, blank.b * brightness};
  }
  laySheet(frame, picture, sheet, frame.pictureInk(colors, frame.distance(middle), brightness), showing);
}

// Draws `part` of a card's sheet, in one piece for each repetition of the picture.
void layWindow(const DioramaFrame& frame, const Card& card, const Sheet& sheet, Rect part, float brightness) {
  const Vec2 size{card.window.width, card.window.height};
  const Vec2 origin = glm::fract(Vec2(card.window.x, card.window.y));
  const Vec2 from = origin + Vec2(part.x, part.y) * size, to = origin + Vec2(part.right(), part.top()) * size;
  for (int row = int(from.y); float(row) < to.y - sliver; ++row)
    for (int column = int(from.x); float(column) < to.x - sliver; ++column) {
      const Vec2 tile(column, row);
      const Vec2 low = glm::max(from - tile, 0.f), high = glm::min(to - tile, 1.f);
      const Sheet whole{sheet.at((tile - origin) / size), sheet.across / size.x, sheet.up / size.y};
      layPaper(frame, *card.picture, whole, card.colors, brightness,
               {.part = {low.x, low.y, high.x - low.x, high.y - low.y}});
    }
}

Vec2 sizeOf(const Figure& figure) { return Vec2(figure.picture->aspect(), 1) * figure.height * figure.stretch; }

// A figure that folds has a waist of narrow strips, so that the paper bends instead of breaking.
struct Strip {
  float from, to;
  float fold;  // share of the figure's fold
};
constexpr Strip unfolded[] = {{0, 1, 0}};
constexpr Strip folded[] = {{0, 0.44f, 0},       {0.44f, 0.47f, 0.2f}, {0.47f, 0.5f, 0.4f},
                            {0.5f, 0.53f, 0.6f}, {0.53f, 0.56f, 0.8f}, {0.56f, 1, 1}};

struct Stance {
  Quat turn;
  float narrower;  // factor for the width: figures seen from above look shorter, so they are also made narrower
};

Stance stanceOf(const Figure& figure, Vec3 sight, Vec3 right) {
  const float steepness = std::asin(std::min(std::abs(sight.y), 1.f)) * toDegrees;
  const float standing = std::abs(std::cos(figure.lean / toDegrees));
  const float back = std::max(steepness - steepest, 0.f) * standing;
  return {aboutAxis(right, figure.lean + back) * aboutAxis(cross(right, axis::up), -figure.tilt),
          std::cos(std::min(steepness, steepest) * standing / toDegrees)};
}

}  // namespace

Figure standingOn(const Figure& whole, Vec2 spot, const CameraView& view) {
  const Vec3 sight = view.rotation * axis::forward, right = normalized(cross(axis::up, sight));
  const auto [turn, narrower] = stanceOf(whole, sight, right);
  const Vec3 across = turn * right, up = turn * axis::up;
  const float overWaist = std::max(spot.y - whole.height / 2, 0.f);
  const Vec3 way = across * (spot.x * whole.stretch.x * narrower) +
                   (up * (spot.y - overWaist) + aboutAxis(across, whole.fold) * up * overWaist) * whole.stretch.y;
  Figure piece = whole;
  piece.position += Vec3(way.x, 0, way.z);
  piece.lift += way.y;
  piece.shadow = 0;
  if (overWaist > 0) piece.lean += std::exchange(piece.fold, 0.f);
  return piece;
}

void paintShadow(const DioramaFrame& frame, const Figure& figure) {
  const Vec3 away = cross(frame.right, axis::up);
  const Vec2 size = sizeOf(figure) * figure.shadowSize;
  // A figure that lies down casts its shadow along its whole length.
  const float lying = std::sin(figure.lean / toDegrees) * size.y;
  const Vec3 middle = figure.position + away * (lying / 2);
  const Vec3 across = frame.right * size.x, up = away * std::max(size.x * 0.5f, std::abs(lying) * 0.9f);
  const float strength = figure.shadow * figure.colors.tint.a / (1 + figure.lift);
  const Coloring colors{.tint = paper::shadow.withAlpha(paper::shadow.a * strength)};
  laySheet(frame, marks::shadow(), {middle - (across + up) / 2.f, across, up},
           frame.pictureInk(colors, frame.distance(middle)), {.nearer = groundNearer, .depth = Depth::test});
}

void paintFigure(const DioramaFrame& frame, const Figure& figure) {
  const auto [turn, narrower] = stanceOf(figure, frame.sight, frame.right);
  const Vec2 size = sizeOf(figure);
  const Vec3 across = turn * frame.right * (size.x * narrower);
  Vec3 start = figure.position + axis::up * figure.lift - across / 2.f;
  for (const Strip& strip : figure.fold == 0 ? std::span<const Strip>(unfolded) : std::span<const Strip>(folded)) {
    const float fold = figure.fold * strip.fold;
    const Vec3 up = aboutAxis(across, fold) * turn * axis::up * size.y;
    const float brightness = 0.88f + 0.12f * std::abs(std::cos((figure.lean + fold) / toDegrees));
    layPaper(frame, *figure.picture, {start - up * strip.from, across, up}, figure.colors, brightness,
             {.part = {0, strip.from, 1, strip.to - strip.from}, .flipped = figure.flipped, .nearer = figureNearer});
    start += up * (strip.to - strip.from);
  }
}

void paintCard(const DioramaFrame& frame, const Card& card) {
  const Vec3 up = card.rotation * axis::up * card.size.y;
  const auto lay = [&](float turn, Rect part) {
    const Vec3 across = card.rotation * aboutAxis(axis::up, turn) * axis::right * card.size.x;
    const Sheet sheet{card.position - across / 2.f, across, up};
    // An unturned card in the usual light keeps its colours.
    const float brightness = std::min(0.6f + 0.55f * frame.lightOn(frontOf(sheet)), 1.f);
    layWindow(frame, card, sheet, part, brightness);
  };
  if (card.fold == 0) return lay(0, {0, 0, 1, 1});
  lay(card.fold, {0, 0, 0.5f, 1});
  lay(-card.fold, {0.5f, 0, 0.5f, 1});
}

void paintMark(const DioramaFrame& frame, const Mark& mark) {
  const Quat turn = frame.view.rotation * aboutAxis(axis::forward, -mark.angle);
  const Vec3 across = turn * axis::right * mark.size.x, up = turn * axis::up * mark.size.y;
  laySheet(frame, *mark.picture, {mark.position - (across + up) / 2.f, across, up},
           frame.pictureInk(mark.colors, frame.distance(mark.position)), {.nearer = markNearer, .depth = Depth::test});
}

}  // namespace engine
