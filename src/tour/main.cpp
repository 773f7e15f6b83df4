// Plays one road of the tour in one language: play_tour ROAD LANGUAGE. Fails if the road can't be completed, and on any
// warning, missing text or fault of layout. With PICTURES=FOLDER in the environment, saves pictures in FOLDER/LANGUAGE.
// Without arguments it lists all roads with their languages.
#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "core/tables/lang.h"
#include "core/tables/missing_text.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "tour/tour_script.h"

using namespace engine;

namespace {

// Widths of the picture in units, the smallest and the largest, which alternate between languages.
constexpr int widths[] = {1280, 1560};

int list() {
  for (const TourScript* const script : TourScript::all())
    for (const Lang::Language language : Lang::langValues)
      std::printf("%s %s\n", script->name.data(), nameOf(language).c_str());
  return 0;
}

// Returns the start of the pictures' path, and deletes the pictures of an earlier run.
Path picturesOf(const TourScript& script, const Path& folder) {
  const std::string name = format("{0:00}-{1}", int(script.chapter), std::string(script.name));
  for (const std::string& old : listFiles(folder, name + "-[0-9][0-9]-*.png")) deleteFile(folder / old);
  return folder / name;
}

void follow(const TourScript& script, TourDriver& driver) {
  try {
    script.play(driver);
  } catch (const std::exception& problem) {
    logError("stuck: " + std::string(problem.what()));
    driver.look("stuck");
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) return list();
  const std::string road = arguments[1], language = arguments[2];
  const std::vector<const TourScript*> scripts = TourScript::all();
  const auto script = std::ranges::find(scripts, road, &TourScript::name);
  const auto number = std::ranges::find(Lang::langValues, language, [](Lang::Language one) { return nameOf(one); });
  if (script == scripts.end() || number == Lang::langValues.end()) {
    std::fprintf(stderr, "There is no road %s in %s.\n", road.c_str(), language.c_str());
    return 2;
  }

  static int problems = 0;
  addLogListener([](std::string_view, std::string_view, LogLevel level) { problems += level != LogLevel::Log; });
  whenTextIsMissing = [](std::string_view key) { logWarning("there is no text " + std::string(key)); };
  {
    const char* const folder = std::getenv("PICTURES");
    const Path pictures = folder ? picturesOf(**script, Path(folder) / language) : Path();
    TourProcess process(language, widths[*number % 2], pictures, 1, (*script)->server);
    follow(**script, process.driver());
  }
  forwardThreadLogLines();
  std::printf("%s (%s): %s\n", road.c_str(), language.c_str(), problems == 0 ? "done" : "FAILED");
  return problems == 0 ? 0 : 1;
}
