// Times for 500 controls and labels: drawing a frame, and reading all positions without a change and after one.
#include "bench.h"
#include "core/base/game_object.h"
#include "engine/app/app.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/gauge.h"
#include "engine/ui/painting.h"
#include "engine/ui/panel.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

// Seven columns of twelve cards: a panel, a name, a count, a gauge, and a button with its text.
void buildCards(SceneObject& canvas) {
  const GameObject grid = create("Cards", canvas);
  grid->add<Grid>()->setCell({176, 56});
  grid->get<Grid>()->setSpacing(4);
  // Each card makes six objects: itself, name, count, gauge, button and label. 84 of them give
  // 504.
  for (int i = 0; i < 84; ++i) {
    const GameObject card = create("Card", grid);
    card->add<Panel>();
    card->add<Row>()->setSpacing(4);
    card->get<Row>()->setPadding({4, 4, 4, 8});
    // Names alternate between Latin and Korean letters, so text in both scripts is measured.
    create("Name", card)->add<Text>()->setText(i % 2 == 0 ? "Maren" : "유나");
    create("Count", card)->add<Text>()->setText(std::to_string(i * 37));
    // Fills run from 0 to 83/84, so the gauges all differ.
    create("Gauge", card)->add<Gauge>()->setFill(float(i) / 84);
    const GameObject button = create("Open", card);
    button->add<Button>()->setStyle("next");
    create("Label", button)->add<Text>()->setText("Go");
  }
}

}  // namespace

int main() {
  App app({.mode = RunMode::Offscreen});
  const GameObject canvas = create("Canvas");
  canvas->add<Canvas>();
  buildCards(*canvas);
  app.frame();

  // Collected once, so that the figures below hold the reading of positions but not the search for
  // the rectangles.
  const std::vector<Ref<Rectangle>> all = canvas->getAllInChildren<Rectangle>();
  // Asks every rectangle for its position and width. The sum only gives the reads a result; its
  // value means nothing.
  const auto askAll = [&all] {
    float sum = 0;
    for (const Ref<Rectangle>& rectangle : all) sum += rectangle->object().position().x + rectangle->width();
    return sum;
  };
  bench::figure("engine.interface_frame", bench::nanoseconds([] { drawOverlays(screen().begin()); }) / 1e6, "ms",
                "<=8");
  // Nothing changes between these calls, so this is the cost of asking alone, to compare with the
  // figure after a change.
  bench::figure("engine.layout_idle", bench::nanoseconds(askAll) / 1000, "us", "<=1000");
  const Ref<Text> count = canvas->findByName("Count")->get<Text>();
  int number = 0;
  // The number rises with each call, so the label never gets the text it already has. The time
  // covers both setting this one text and reading all positions afterwards.
  bench::figure("engine.layout_change", bench::nanoseconds([&] {
                                          count->setText(std::to_string(++number));
                                          askAll();
                                        }) / 1000,
                "us", "<=1000");
}
