// A mistake in a template affects only what it is about: it neither crashes the program nor takes much time.
#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/data/template.h"
#include "engine/scene/world.h"
#include "input_limits.h"

using namespace engine;

namespace {

struct TemplateMistakesTest : testing::Test {
  App app{{.mode = RunMode::Offscreen}};
  std::string lines;
  const int listener = addLogListener([this](std::string_view text, std::string_view, LogLevel level) {
    if (level != LogLevel::Log) lines += std::string(text) + "\n";
  });
  TemplateMistakesTest() { setLogOutput(false); }
  ~TemplateMistakesTest() override {
    setLogOutput(true);
    removeLogListener(listener);
  }

  void show(const std::string& components) {
    const std::string text =
        R"({ "children": [ { "name": "Eye", "position": [0, 3, -9], "Camera": {} }, { "name": "Ink", )" + components +
        " } ] }";
    const InputLimits limit(text);
    const Ref<SceneObject> made = copy(buildObjects(text, "slip", *templateRoot()));
    made->setActive(true);
    app.frames(3);
    destroy(made);
    app.frame();
  }
};

}  // namespace

TEST_F(TemplateMistakesTest, MistakeAffectsOnlyItsField) {
  const struct {
    const char *components, *line;
  } cases[] = {
      {R"("ScreenEffect": { "kind": 1000 })", "ScreenEffect.kind: no value has the number 1000"},
      {R"("ScreenEffect": { "kind": "1000" })", "ScreenEffect.kind: no value has the number"},
      {R"("ParticleSystem": { "mark": -7, "rate": 50 })", "ParticleSystem.mark: no value has the number -7"},
      {R"("ShapeRenderer": { "solid": 6 })", "ShapeRenderer.solid: no value has the number 6"},
      {R"("PageRenderer": { "lineSpacing": 1 }, "position": [0, -1e9, 0])", ""},
      {R"("PageRenderer": { "lineSpacing": 1 }, "position": [1e9, 0, 0])", ""},
      {R"("Canvas": {}, "children": [ { "Rectangle": { "height": 76 }, "Panel": {}, "rotation": [1, 1, 0] } ])", ""},
      {R"("Canvas": {}, "children": [ { "Panel": { "style": "leaf" }, "scale": 1000 } ])", ""},
      {R"("Canvas": {}, "children": [ { "Panel": { "style": "leaf" }, "rotation": [0, 0, 5], "scale": 1000 } ])", ""},
  };
  for (const auto& [components, line] : cases) {
    lines.clear();
    show(components);
    if (*line)
      EXPECT_NE(lines.find(line), std::string::npos) << components << "\n" << lines;
    else
      EXPECT_EQ(lines, "") << components;
  }
}
