// Everything that is a flat picture: paper figures with their shadows, cards and particles.
#include <algorithm>
#include <array>
#include <cmath>

#include "engine/draw/diorama_frame.h"

namespace engine {

namespace {

// Figures count as nearer than they are by this much, so that feet that dip into the page in a tilt stay whole;
// particles, so that what bursts at a figure's heart is seen before it.
constexpr float figureNearer = 0.25f, markNearer = 0.6f, groundNearer = 0.1f;

// Seen from further above than this, in degrees, a figure leans back to stay in sight.
constexpr float steepest = 45;

constexpr float toDegrees = 180 / pi;

// A picture's place in the world: its lower left corner, and from there its lower and its left edge.
struct Sheet {
  Vec3 corner, across, up;

  Vec3 at(Vec2 place) const { return corner + across * place.x + up * place.y; }
};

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

// Paper is blank behind, and a little darker where it turns from the light.
void layPaper(const DioramaFrame& frame, const CardPicture& picture, const Sheet& sheet, Coloring colors,
              const Showing& showing) {
  const Rect& part = showing.part;
  const Vec3 middle = sheet.at(part.center());
  const Vec3 ahead = frame.view.orthographicSize > 0 ? frame.sight : middle - frame.view.position;
  Vec3 front = normalized(cross(sheet.up, sheet.across));
  const bool behind = dot(front, ahead) > 0;
  if (behind) front = -front;
  const float brightness = std::min(0.6f + 0.55f * frame.lightOn(front), 1.f);
  if (behind) {
    colors.tint = Color{0, 0, 0, colors.tint.a};
    const Color blank = paper::cardEdge;
    colors.glow = Color{blank.r * brightness, blank.g * brightness, blank.b * brightness};
  }
  laySheet(frame, picture, sheet, frame.pictureInk(colors, frame.distance(middle), brightness), showing);
}

// How a figure stands before the viewer.
struct Stance {
  Vec3 foot, across, up;  // the edges have unit length, but `across` is shorter where the view is steep
};

Stance stanceOf(const DioramaFrame& frame, const Figure& figure) {
  const float steepness = std::asin(std::clamp(std::abs(frame.sight.y), 0.f, 1.f)) * toDegrees;
  const float back = std::max(steepness - steepest, 0.f);
  const Vec3 away = cross(frame.right, axis::up);
  const Quat turn = aboutAxis(frame.right, back + figure.lean) * aboutAxis(away, -figure.tilt);
  // An upright figure seen from above looks shorter; this keeps it from looking stout.
  const float shortened = std::cos((steepness - back) / toDegrees);
  return {figure.position + axis::up * figure.lift, turn * frame.right * shortened, turn * axis::up};
}

Vec2 sizeOf(const Figure& figure) { return Vec2(figure.picture->aspect(), 1) * figure.height * figure.stretch; }

// The waist of a folding figure is a few narrow strips, so that the paper bends instead of breaking.
struct Strip {
  float from, to, fold;
};
constexpr std::array<Strip, 6> strips{{{0, 0.44f, 0},
                                       {0.44f, 0.47f, 0.2f},
                                       {0.47f, 0.5f, 0.4f},
                                       {0.5f, 0.53f, 0.6f},
                                       {0.53f, 0.56f, 0.8f},
                                       {0.56f, 1, 1}}};

void paintFolded(const DioramaFrame& frame, const Figure& figure, const Stance& stance, const Showing& showing) {
  const Vec2 size = sizeOf(figure);
  const Vec3 across = stance.across * size.x;
  std::array<Sheet, strips.size()> sheets;
  Vec3 start = stance.foot - across / 2.f;
  for (std::size_t i = 0; i < strips.size(); ++i) {
    const Vec3 up = aboutAxis(stance.across, figure.fold * strips[i].fold) * stance.up * size.y;
    sheets[i] = {start - up * strips[i].from, across, up};
    start += up * (strips[i].to - strips[i].from);
  }
  // What folds away from the viewer lies behind the rest.
  for (std::size_t i = 0; i < strips.size(); ++i) {
    const std::size_t strip = figure.fold > 0 ? strips.size() - 1 - i : i;
    Showing part = showing;
    part.part = {0, strips[strip].from, 1, strips[strip].to - strips[strip].from};
    layPaper(frame, *figure.picture, sheets[strip], figure.colors, part);
  }
}

}  // namespace

void paintShadow(const DioramaFrame& frame, const Figure& figure) {
  const Vec3 away = cross(frame.right, axis::up);
  const Vec2 size = sizeOf(figure);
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
  const Stance stance = stanceOf(frame, figure);
  const Showing showing{.flipped = figure.flipped, .nearer = figureNearer};
  if (figure.fold != 0) return paintFolded(frame, figure, stance, showing);
  const Vec2 size = sizeOf(figure);
  const Sheet sheet{stance.foot - stance.across * (size.x / 2), stance.across * size.x, stance.up * size.y};
  laySheet(frame, *figure.picture, sheet, frame.pictureInk(figure.colors, frame.distance(stance.foot)), showing);
}

void paintCard(const DioramaFrame& frame, const Card& card) {
  const Vec3 right = card.rotation * axis::right, back = card.rotation * axis::forward;
  const Vec3 up = card.rotation * axis::up * card.size.y;
  if (card.fold == 0) {
    const Vec3 across = right * card.size.x;
    return layPaper(frame, *card.picture, {card.position - across / 2.f, across, up}, card.colors, {});
  }
  const Vec3 turned = back * std::sin(card.fold / toDegrees), kept = right * std::cos(card.fold / toDegrees);
  for (int half : {0, 1}) {
    const Vec3 across = (half == 0 ? kept - turned : kept + turned) * card.size.x;
    layPaper(frame, *card.picture, {card.position - across / 2.f, across, up}, card.colors,
             {.part = {half * 0.5f, 0, 0.5f, 1}});
  }
}

void paintMark(const DioramaFrame& frame, const Mark& mark) {
  const Quat turn = frame.view.rotation * aboutAxis(axis::forward, -mark.angle);
  const Vec3 across = turn * axis::right * mark.size.x, up = turn * axis::up * mark.size.y;
  laySheet(frame, *mark.picture, {mark.position - (across + up) / 2.f, across, up},
           frame.pictureInk(mark.colors, frame.distance(mark.position)), {.nearer = markNearer, .depth = Depth::test});
}

}  // namespace engine
