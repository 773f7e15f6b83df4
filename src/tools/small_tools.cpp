/*
 * Measures the frame rate in an endless coroutine started by `onStarted`, tints a material,
 * carries a list of colours between memory and a JSON file below the content folder, and hides two
 * buttons when a tool starts.
 */
#include "tools/small_tools.h"

#include <cmath>
#include <stdexcept>

#include "core/assets/edited_content.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "engine/data/json.h"
#include "engine/scene/clock.h"
#include "engine/ui/text.h"
#include "engine/view/renderer.h"

using namespace engine;

REGISTER(ShowFps)
REGISTER(ShaderColorSelector)
REGISTER(StageMenu4Tool)
REGISTER(ShaderChnage)

namespace {

constexpr const char* maskColorFile = "packages/tables/maskColor.json";

struct MaskColors {
  std::vector<std::string> colors;
  FIELDS(colors)
};

}  // namespace

void ShowFps::onStarted() {
  fpsText = object().getInChildren<Text>();
  start(measure());
}

// The rate is the number of frames divided by the real time that passed, while `frequency` only
// sets the wait between two measurements: 30 frames in 0.5 real seconds give 60.
Sequence ShowFps::measure() {
  for (;;) {
    const Clock before = gameClock();
    co_await seconds(frequency);
    const double rate = double(gameClock().frame - before.frame) / (gameClock().realTime - before.realTime);
    framesPerSec = int(std::nearbyint(rate));
    fpsText->setText(format("{0} fps", framesPerSec));
  }
}

void ShaderColorSelector::setColor(const std::string& colorStr) {
  object().get<Renderer>()->material().colors["_MaskColor"] = Color::parse("#" + colorStr).value_or(Color{0, 0, 0, 0});
}

void ShaderColorSelector::save() const { writeStringToFile(toJson(MaskColors{colors}), maskColorFile); }

// Reads the file instead of the cached resource, which can be older: saving it would undo later changes.
void ShaderColorSelector::load() {
  const std::optional<std::string> text = readText(folders().content / maskColorFile);
  if (!text) return;
  // Parses into a copy, so an error throws before `colors` is touched.
  MaskColors saved{colors};
  if (const JsonError error = fromJson(*text, saved)) throw std::runtime_error("maskColor.json: " + error.text);
  colors = saved.colors;
}

// Ends the file with a line break, which the JSON text lacks.
void ShaderColorSelector::writeStringToFile(const std::string& str, const std::string& filename) {
  writeContentFile(folders().content / filename, str + "\n");
}

void StageMenu4Tool::onStarted() {
  ToolBtn->setActive(false);
  RestartBtn->setActive(false);
}
