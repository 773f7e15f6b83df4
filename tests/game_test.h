// Base class for tests of the game: an application without a window, the shipped content, a temporary data folder, a
// device in English, and the lines of the log.
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/assets/resources.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/data/pictures.h"
#include "engine/device/device.h"
#include "engine/net/http.h"
#include "engine/temporary_folder.h"

// The files of all content packages. Texts that the test adds take precedence.
class TestContent : public IAssetManager {
 public:
  void add(const std::string& name, const std::string& text) {
    // Adding a name again replaces its asset with a new one.
    own_[name] = std::make_unique<engine::TextAsset>();
    own_[name]->text = text;
  }
  engine::Ref<engine::Object> Load(std::string_view path, const engine::AssetKind& type) override {
    // Packages know files by name alone. In a path without a slash, `rfind` returns `npos`, and
    // adding 1 wraps to 0, which keeps the whole path.
    const std::string name(path.substr(path.rfind('/') + 1));
    const auto own = own_.find(name);
    // Kinds are compared by address. A test's text hides only a shipped text; another kind of
    // asset with the same name still comes from the packages.
    if (own != own_.end() && &type == engine::assetKind<engine::TextAsset>()) return own->second.get();
    const engine::Ref<engine::Object> shipped = packages_.load(name, type);
    return shipped ? shipped : IAssetManager::Load(path, type);
  }

 private:
  engine::AssetBank packages_{engine::folderSource((engine::folders().content / "packages").string())};
  std::map<std::string, std::unique_ptr<engine::TextAsset>> own_;
};

class LogLines {
 public:
  LogLines() { engine::setLogOutput(false); }
  ~LogLines() {
    engine::removeLogListener(listener_);
    engine::setLogOutput(true);
  }
  // The number of errors and warnings so far that contain `text`.
  int count(std::string_view text) const {
    int found = 0;
    // The comparison adds 1 for a match, so a line counts once however often it contains the text.
    for (const std::string& line : lines_) found += line.find(text) != line.npos;
    return found;
  }
  std::string all() const {
    std::string text;
    for (const std::string& line : lines_) text += line + "\n";
    return text;
  }

 private:
  std::vector<std::string> lines_;
  // Declared after `lines_`, so the list exists before the first line can arrive. The destructor
  // removes the listener before the list goes.
  int listener_ = engine::addLogListener([this](std::string_view text, std::string_view, engine::LogLevel level) {
    if (level != engine::LogLevel::Log) lines_.emplace_back(text);
  });
};

class GameTest : public testing::Test {
 protected:
  GameTest() {
    engine::folders().data = folder.path / "data";
    engine::folders().cache = folder.path / "cache";
    // A fixed seed makes random choices the same in every run.
    engine::seedRandom(1);
    engine::setDevice(std::make_unique<engine::Device>());
    auto made = std::make_unique<TestContent>();
    // The manager owns the content from the next line on. This pointer stays valid until the
    // destructor installs another manager.
    content = made.get();
    Resources::assetManager = std::move(made);
    // Created last, so that the app starts with the folders, device and content of the test.
    app = std::make_unique<engine::App>();
  }
  ~GameTest() override {
    // The app goes first, while its content and device still exist. Requests that are still
    // running are cancelled before the content is replaced.
    app.reset();
    engine::http::cancelAll();
    Resources::assetManager = std::make_unique<NoAssetBundleManager>();
    engine::setDevice(nullptr);
    engine::folders() = before_;
  }

 private:
  // Initialised before the constructor's body changes the folders, so it holds the values to
  // restore.
  const engine::Folders before_ = engine::folders();

 protected:
  LogLines log;
  TemporaryFolder folder;
  TestContent* content;
  std::unique_ptr<engine::App> app;
};
