// Fuzz test: loading damaged files of a package must return an asset or nothing, soon and without a sanitizer's error.
//   FUZZ_SECONDS=120 FUZZ_SEED=7 ./test 'DamagedAssets*'
// runs for that long with each kind of file.
#include <chrono>
#include <random>

#include "app/script_manager.h"
#include "core/tables/missing_text.h"
#include "engine/base/files.h"
#include "engine/data/pack.h"
#include "engine/data/packages.h"
#include "engine/data/template.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip.h"
#include "engine/scene/world.h"
#include "engine/view/particles.h"
#include "game_test.h"
#include "input_limits.h"

using namespace engine;

namespace {

// Files taken from one kind in a round, spread over its sorted names; a kind with fewer fails the
// test.
constexpr std::size_t filesOfAKind = 8;
constexpr int damagesOfAFile = 12;

// A test passes the bytes of intact files through damaged() and hands the result to a loader,
// which may refuse it but must not throw. The damage comes from one seeded generator, so a failure
// can be met again with the same seed if the same rounds run before it.
struct DamagedAssetsTest : GameTest {
  static int setting(const char* name, int otherwise) {
    return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise;
  }

  std::mt19937 random{unsigned(setting("FUZZ_SEED", 7))};
  // Counted from the start of the single test, as gtest builds a new fixture for each one. With
  // the default of 0 seconds the time is over at the first check, and again() stops after one
  // round.
  const std::chrono::steady_clock::time_point end =
      std::chrono::steady_clock::now() + std::chrono::seconds(setting("FUZZ_SECONDS", 0));
  const TextsMayBeMissing keysAreDamaged;

  DamagedAssetsTest() { addContentFolders(); }

  std::string damaged(std::string bytes) {
    // Makes one to three changes. An erasure may take the last byte, and a remainder by a size of
    // zero must not be computed, so an empty text ends the loop.
    for (auto times = 1 + random() % 3; times > 0 && !bytes.empty(); --times) {
      const std::size_t at = random() % bytes.size(), length = 1 + random() % 40;
      const std::size_t digit = bytes.find_first_of("0123456789", at);
      switch (random() % 4) {
        case 0: bytes[at] = char(random()); break;
        case 1: bytes.erase(at, length); break;
        case 2: bytes.insert(at, bytes.substr(random() % bytes.size(), length)); break;
        default:
          // Turns numbers negative or huge, to reach sizes and counts: "rate": 5 can become
          // "rate": 98765432. Without a digit from that place on, nothing changes.
          if (digit != bytes.npos) bytes.replace(digit, 1, random() % 2 ? "-1" : "98765432");
      }
    }
    return bytes;
  }

  void tryBytes(const std::string& bytes, const std::function<void(const std::string&)>& load) {
    for (int i = 0; i < damagesOfAFile; ++i) {
      const std::string input = damaged(bytes);
      const InputLimits limit(input);
      EXPECT_NO_THROW(load(input));
    }
  }

  void again(const std::function<void()>& round) {
    do round();
    while (std::chrono::steady_clock::now() < end);
  }

  // Tries some of the shipped files with that ending.
  void tryFiles(const std::string& ending, const std::function<void(const std::string&)>& load) {
    const auto content = folderSource((folders().content / "packages").string());
    std::vector<std::string> names = content->names();
    std::erase_if(names, [&](const std::string& name) { return !name.ends_with(ending); });
    // The order must not depend on how the folder lists its names, or the same seed would damage
    // other files.
    std::ranges::sort(names);
    ASSERT_GE(names.size(), filesOfAKind) << ending;
    for (std::size_t i = 0; i < filesOfAKind; ++i) {
      // With 20 names, those at 0, 2, 5, 7, 10, 12, 15 and 17 are taken.
      SCOPED_TRACE(names[i * names.size() / filesOfAKind]);
      tryBytes(*content->read(names[i * names.size() / filesOfAKind]), load);
    }
  }
};

}  // namespace

TEST_F(DamagedAssetsTest, Templates) {
  again([this] {
    tryFiles(".template", [this](const std::string& bytes) {
      const auto read = Template::read(bytes, "damaged");
      if (!read || !read->object) return;
      const Ref<SceneObject> shown = copy(read->object);
      // A template that can be read must also survive being copied, run for two frames and
      // destroyed.
      app->frames(2);
      destroy(shown);
      app->frame();
    });
  });
}

TEST_F(DamagedAssetsTest, ClipsAndArchives) {
  again([this] {
    tryFiles(".clip", [](const std::string& bytes) { Clip::read(bytes, "damaged"); });
    tryFiles(".animator", [](const std::string& bytes) { AnimatorController::read(bytes, "damaged"); });
  });

  writeFile(folder.path / "source" / "a" / "Hello.txt", std::string(300, 'a') + "hello");
  packContent(folder.path / "source", folder.path / "target");
  for (int i = 0; i < 20; ++i)
    tryBytes(readFile(folder.path / "target" / "a").value(), [](const std::string& bytes) {
      // An archive may open although an entry in it is damaged, so the entries are read too.
      if (const auto files = archiveSource(bytes))
        for (const std::string& name : files->names()) files->read(name);
    });
}

TEST_F(DamagedAssetsTest, Tables) {
  const auto tables = folderSource((folders().content / "packages" / "tables").string());
  again([&] {
    for (const std::string& name : tables->names()) {
      SCOPED_TRACE(name);
      const std::string input = damaged(*tables->read(name));
      const InputLimits limit(input);
      content->add(name.substr(0, name.find('.')), input);
      EXPECT_NO_THROW(ScriptManager::LoadAllScripts());
    }
  });
}

TEST_F(DamagedAssetsTest, HugeParticleRateIsLimited) {
  // The same number that damaged() writes. Some particles must appear, and the three frames must
  // come to an end.
  const auto read = Template::read(R"({"ParticleSystem": {"rate": 98765432}})", "dust");
  const Ref<SceneObject> shown = copy(read->object);
  app->frames(3);
  EXPECT_GT(shown->get<ParticleSystem>()->count(), 0);
}
