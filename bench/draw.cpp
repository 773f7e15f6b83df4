// Times to draw a frame of interface at 1280 × 720, and the first picture.
#include "bench.h"
#include "engine/draw/screen.h"

using namespace engine;

namespace {

// Spreads things over the picture so that they overlap as on a full screen.
Rect slot(int i, float width, float height) {
  return {float(i * 131 % int(1280 - width)), float(i * 71 % int(720 - height)), width, height};
}

// 500 elements: panels, buttons, pictures at their own size and scaled, texts of which one in ten changes every frame.
void drawInterface(Painter& painter, const PackedBitmap& face, const std::vector<TextLayout>& labels, int frame) {
  const PanelStyle panel{.fill = Color::rgb(0x222B42), .line = Color::rgb(0x4A5A80)};
  const PanelStyle button{.fill = Color::rgb(0x33405F), .edge = Color::rgb(0x1B2233), .edgeHeight = 4};
  for (int i = 0; i < 50; ++i) painter.panel(slot(i, 260, 120), panel);
  for (int i = 0; i < 100; ++i) painter.panel(slot(i, 112, 56), button);
  for (int i = 0; i < 100; ++i) painter.picture(face, slot(i, 96, 96));
  for (int i = 0; i < 50; ++i) painter.picture(face, slot(i, 48, 48), {.tint = Color::rgb(0xFFC838)});
  for (int i = 0; i < 180; ++i) {
    const Rect at = slot(i, 200, 24);
    painter.text(labels[std::size_t(i) % labels.size()], {at.x, at.y});
  }
  const TextPaint outlined{.color = Color::rgb(0xFFC838), .outline = Color::rgb(0x10151F), .outlineWidth = 2};
  for (int i = 0; i < 20; ++i) {
    const Rect at = slot(i, 80, 30);
    const std::string damage = std::to_string(frame * 37 + i * 101);
    painter.text(layOut(damage, {.size = 24, .bold = true}, {80, 30}), {at.x, at.y}, outlined);
  }
}

}  // namespace

int main() {
  const bench::Stopwatch start;
  const auto screen = Screen::open({.mode = RunMode::Offscreen});
  std::vector<TextLayout> labels;
  for (const char* text : {"World map", "전투 준비", "Chapter 1 · The Torn Page", "Año nuevo", "撕破的书页", "48,250"})
    labels.push_back(layOut(text, {.size = 17, .bold = labels.size() % 2 == 0}, {200, 24}));
  const PackedBitmap face = Bitmap(96, 96, Color::rgb(0xCA4A3A, 0.9f));
  drawInterface(screen->begin(), face, labels, 0);
  screen->show();
  bench::figure("engine.first_picture", start.milliseconds(), "ms", "<=150");

  int frame = 0;
  const auto drawFrame = [&] {
    drawInterface(screen->begin(), face, labels, ++frame);
    screen->show();
  };
  bench::figure("engine.draw_500_elements", bench::nanoseconds(drawFrame) / 1e6, "ms", "<=5");
}
