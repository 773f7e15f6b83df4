/*
 * Paints a frame in a fixed order: background, pages, then everything else as a sorted list.
 * collect() gives each visible item a step and a distance, and paint() draws the entries step by
 * step, the farthest first within each. The raster must begin before anything is drawn and paint
 * after the last entry.
 */
#include "engine/draw/diorama_painter.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace engine {

namespace {

// What lies on the ground is drawn after the opaque shapes, because it may lie on them, and before everything else.
enum Step { solids, prints, shadows, groundLines, others };

// Allows a tilt of about 2.5 degrees from lying exactly flat.
bool liesFlat(const Card& card) { return std::abs((card.rotation * axis::forward).y) > 0.999f; }

}  // namespace

// Empties the lists only; light, fog, background and opacity keep their values.
void Diorama::clear() {
  pages.clear();
  figures.clear();
  cards.clear();
  shapes.clear();
  marks.clear();
  ribbons.clear();
  rings.clear();
}

Raster DioramaPainter::raster_;
ShapeScratch DioramaPainter::scratch_;
std::vector<DioramaPainter::Entry> DioramaPainter::entries_;

void DioramaPainter::paint(const Diorama& diorama, const CameraView& view, Bitmap& target) {
  const Rect& seen = view.viewport;
  // The raster counts rows from the top: in a picture 600 high, a viewport whose top is at 500
  // starts at row 100.
  raster_.begin(target, {seen.x, float(target.height()) - seen.top(), seen.width, seen.height});
  const DioramaFrame frame(raster_, scratch_, view, diorama, target.height());
  paintBackground(frame);
  for (const Page& page : diorama.pages) paintPage(frame, page);
  collect(frame);
  std::sort(entries_.begin(), entries_.end(), [](const Entry& a, const Entry& b) {
    // `a` and `b` are swapped for the distance alone, which puts farther things first, so that
    // translucent ones blend over what is behind them. The number makes every order definite,
    // although std::sort isn't stable.
    return std::tie(a.step, b.distance, a.number) < std::tie(b.step, a.distance, b.number);
  });
  for (const Entry& entry : entries_) entry.paint(frame, entry.item);
  raster_.paint();
}

template <auto paintItem, class Item>
void DioramaPainter::add(const Item& item, int step, float distance) {
  // Restores the item's type, so that one list can hold all kinds of items.
  const auto paint = [](const DioramaFrame& frame, const void* it) { paintItem(frame, *static_cast<const Item*>(it)); };
  // Only the address is kept, so the diorama must not change until the entries are painted.
  entries_.push_back({step, distance, entries_.size(), paint, &item});
}

void DioramaPainter::collect(const DioramaFrame& frame) {
  const Diorama& diorama = frame.diorama;
  entries_.clear();
  // Translucent shapes wait for the later step because they test depth without writing it.
  for (const Shape& shape : diorama.shapes)
    if (shape.mesh) add<paintShape>(shape, shape.color.a < 1 ? others : solids, frame.distance(shape.position));
  for (const Card& card : diorama.cards)
    if (card.picture) add<paintCard>(card, liesFlat(card) ? prints : others, frame.distance(card.position));
  for (const Figure& figure : diorama.figures) {
    if (!figure.picture) continue;
    const float distance = frame.distance(figure.position);
    // A figure can have two entries, as its shadow belongs to an earlier step.
    if (figure.shadow > 0) add<paintShadow>(figure, shadows, distance);
    add<paintFigure>(figure, others, distance);
  }
  for (const Ring& ring : diorama.rings) add<paintRing>(ring, groundLines, frame.distance(ring.center));
  // paintRibbon() reads a second point, so shorter ribbons are left out. The middle point stands
  // for the whole ribbon in the sorting.
  for (const Ribbon& ribbon : diorama.ribbons)
    if (ribbon.points.size() > 1)
      add<paintRibbon>(ribbon, ribbon.onGround ? groundLines : others,
                       frame.distance(ribbon.points[ribbon.points.size() / 2].position));
  for (const Mark& mark : diorama.marks)
    if (mark.picture) add<paintMark>(mark, others, frame.distance(mark.position));
}

}  // namespace engine
