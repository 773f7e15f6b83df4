#include "screen_test.h"

#include <cstdlib>
#include <sstream>

#include "engine/device/input.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"
#include "tour/tour_driver.h"

using namespace engine;

namespace {

const char* pictureFolder() { return std::getenv("PICTURES"); }

}  // namespace

ScreenTest::ScreenTest() {
  if (!pictureFolder()) return;
  app.reset();
  app = std::make_unique<App>(AppOptions{.mode = RunMode::Offscreen});
  addContentFolders();
  UIDataManager::Instance()->Init();
}

void ScreenTest::TearDown() {
  forwardThreadLogLines();
  std::istringstream lines(log.all());
  for (std::string line; std::getline(lines, line);)
    if (std::ranges::none_of(expectedInLog_, [&](const std::string& text) { return line.find(text) != line.npos; }))
      ADD_FAILURE() << "in the log: " << line;
}

void ScreenTest::enterLobby(const Preparation& preparation, const std::string& nickname) {
  logIn(nickname, preparation);
  openLobby();
  closeLoginPopups(*app);
  TopPanel::execNotice = false;
}

void ScreenTest::openLobby() {
  ASSERT_TRUE(loadScene("UIFlow"));
  wait(0.5f);
}

void ScreenTest::go(const std::string& button, float seconds) {
  app->runUntil([] { return !findFirst<HttpAgent>(); }, 1);  // presses are ignored while a reply is pending
  ASSERT_EQ(press(button), "") << button;
  wait(seconds);
}

void ScreenTest::back(float seconds) {
  input().feedKeyDown(Key::Escape);
  input().feedKeyUp(Key::Escape);
  app->frames(2);
  wait(seconds);
}

void ScreenTest::wait(float seconds) {
  awaitReplies();
  if (gameClock().timeScale > 0) return app->runFor(seconds);
  app->runUntil([] { return false; }, seconds);  // the battle is paused
}

void ScreenTest::look(const std::string& name) {
  if (pictureFolder() && !name.empty())
    writeFile(Path(pictureFolder()) / (name + ".png"), encodePng(screen().picture()));
  for (const std::string& fault : layoutFaults()) ADD_FAILURE() << name << ": " << fault;
}

void ScreenTest::expectInLog(const std::string& text) {
  EXPECT_GT(log.count(text), 0) << "not in the log: " << text;
  expectedInLog_.push_back(text);
}

bool ScreenTest::isShown(const std::string& path) { return bool(findShown(path)); }

std::string ScreenTest::textAt(const std::string& path) {
  const GameObject object = findShown(path);
  const Ref<Text> text = object ? object->getInChildren<Text>() : nullptr;
  EXPECT_TRUE(text) << "no text is shown at " << path;
  return text ? text->text() : "";
}
