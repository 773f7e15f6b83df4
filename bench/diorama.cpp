// Time to draw a crowded battle at 1280 × 720 on all cores: a page, mountains, 40 figures and 200 particles.
#include "bench.h"
#include "engine/draw/diorama_painter.h"

using namespace engine;

namespace {

// As detailed as the figures of the game, and twice as large as it is seen.
constexpr std::string_view figure = R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="150">
  <path d="M30 60 L70 60 L78 125 L22 125 Z" fill="#CA4A3A"/><path d="M50 60 L70 60 L78 125 L50 125 Z" fill="#A93A2E"/>
  <path d="M30 125 h16 v20 h-20 Z M54 125 h16 l4 20 h-20 Z" fill="#3A2A3A"/><rect x="27" y="88" width="46" height="8" fill="#FFC838"/>
  <circle cx="50" cy="36" r="25" fill="#F3CFA8"/><path d="M22 34 Q50 -16 78 34 Z" fill="#B9C0CE"/>
  <circle cx="42" cy="40" r="3" fill="#1B2233"/><circle cx="60" cy="40" r="3" fill="#1B2233"/>
  <path d="M42 50 Q51 57 60 50" stroke="#1B2233" stroke-width="2" fill="none"/><rect x="86" y="30" width="5" height="105" fill="#8A5A34"/>
  <rect x="76" y="22" width="24" height="18" fill="#9AA3BC"/></svg>)";
// The second, darker triangle shares the peak and the left foot with the first and is painted over
// it, which shades the left slope.
constexpr std::string_view mountain = R"(<svg xmlns="http://www.w3.org/2000/svg" width="300" height="150">
  <path d="M4 150 L150 6 L296 150 Z" fill="#9FB0D0"/><path d="M4 150 L150 6 L130 150 Z" fill="#8395BA"/></svg>)";

// The edge is added to the decoded pixels, so decoding comes first. This happens once per picture,
// outside the measured time.
CardPicture cutOut(std::string_view svg) {
  return CardPicture(withCutoutEdge(decodePicture(svg, "bench", 2).value(), 6));
}

}  // namespace

int main() {
  // The cards and figures keep pointers to these two pictures, so they must outlive the battle.
  // All 40 figures share one picture.
  const CardPicture hero = cutOut(figure), hill = cutOut(mountain);
  Diorama battle;
  battle.pages = {{}};
  // The figures are less than 20 from the camera and so in front of the fog; the mountains, 37
  // behind it in depth, are within it.
  battle.fog = {.start = 20, .end = 70};
  // The mountains stand from x = -32 to 31 in steps of 9. Being 13 wide, neighbours overlap by 4.
  for (int i = 0; i < 8; ++i)
    battle.cards.push_back({.picture = &hill, .position = {float(i) * 9 - 32, 0, 24}, .size = {13, 6}, .fold = 18});
  // Five rows of eight, from x = -5.6 to 5.6 and z = -3 to 4.2, with every second figure flipped.
  for (int i = 0; i < 40; ++i)
    battle.figures.push_back({.picture = &hero,
                              .position = {float(i % 8) * 1.6f - 5.6f, 0, float(i / 8) * 1.8f - 3},
                              .height = 2.2f,
                              .flipped = i % 2 == 1});
  // The remainders scatter the marks without random numbers, so each run draws the same scene. The
  // positions would repeat only after 300 marks.
  for (int i = 0; i < 200; ++i)
    battle.marks.push_back(
        {.picture = i % 2 ? &marks::disc() : &marks::spark(),
         .position = {float(i * 37 % 100) / 10 - 5, float(i * 61 % 30) / 10, float(i * 17 % 50) / 10 - 2},
         .angle = float(i * 40),
         .colors = {.tint = Color::rgb(0xFFC838)}});

  const CameraView view{.position = {0, 6.5f, -13}, .rotation = fromEuler(18, 0, 0), .fieldOfView = 45};
  DioramaPainter painter;
  // The painter and the bitmap are made once and reused, so setting them up isn't part of a
  // frame's time.
  Bitmap picture(1280, 720);
  const double frame = bench::nanoseconds([&] { painter.paint(battle, view, picture); });
  bench::figure("engine.diorama_frame", frame / 1e6, "ms", "<=6");
}
