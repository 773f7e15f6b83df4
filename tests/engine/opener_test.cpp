// Files that hang, break or fill what opens them cost themselves alone.
#include "engine/opener/opener.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <sstream>
#include <thread>

#include "app/hopeless_server.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/app/quit.h"
#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/data/archive.h"
#include "engine/data/own_packages.h"
#include "engine/data/pack.h"
#include "engine/data/pictures.h"
#include "engine/draw/bitmap.h"
#include "engine/opener/process.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "one_input.h"

using namespace engine;

namespace {

constexpr std::size_t behindTheSize = 33;  // of a PNG

// The library reads the last part of a PNG again and again when its end is missing.
std::string pngThatEndsBehind(const std::string& words) {
  const auto written = [](std::size_t number) {
    std::string bytes;
    for (const int shift : {24, 16, 8, 0}) bytes += char(number >> shift);
    return bytes;
  };
  const std::string note = "tEXt" + words;
  return encodePng(Bitmap(9, 9)).substr(0, behindTheSize) + written(words.size()) + note + written(crc32(note));
}

const std::string drawing = R"(<svg width="30" height="21"><rect width="30" height="21"/></svg>)";

// Ends all that this process has started and that has worked so long, and tells how many.
int endChildren(double seconds = 0) {
  std::istringstream all(readFile("/proc/self/task/" + std::to_string(getpid()) + "/children").value_or(""));
  int count = 0;
  for (pid_t child = 0; all >> child;) {
    clockid_t clock{};
    timespec worked{};
    clock_getcpuclockid(child, &clock);
    clock_gettime(clock, &worked);
    if (double(worked.tv_sec) + double(worked.tv_nsec) * 1e-9 < seconds) continue;
    kill(child, SIGKILL);
    siginfo_t end;
    waitid(P_PID, id_t(child), &end, WEXITED | WNOWAIT);
    ++count;
  }
  return count;
}

// A drawing that takes a while, the longer the more circles.
std::string heavy(int circles) {
  std::string all = R"(<svg width="1000" height="1000">)";
  for (int i = 0; i < circles; ++i) all += R"(<circle cx="500" cy="500" r="499" opacity="0.5"/>)";
  return all + "</svg>";
}

struct OpenerTest : GameTest {};

// In a program of its own, where strangers' files get so much less time that it is soon used up.
void expectAsAStranger(const char* program, double patience, const std::function<void()>& test) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto inIt = [&] {
    opener::replace(program, patience);
    const opener::SentBy sender(opener::Sender::Stranger);
    test();
    std::fflush(stdout);
    std::_Exit(testing::Test::HasFailure());
  };
  EXPECT_EXIT(inIt(), testing::ExitedWithCode(0), "");
}

}  // namespace

TEST_F(OpenerTest, WhatHangsOrGrowsCostsItselfAlone) {
  expectAsAStranger("opener", 0.1, [this] {
    for (const std::string& file : {pngThatEndsBehind("a"), pngThatEndsBehind(std::string(7'900'000, 'a'))}) {
      const OneInput limit(file);
      EXPECT_FALSE(decodePicture(file, "hostile"));
      EXPECT_TRUE(decodePicture(drawing, "honest"));
    }
    // Newer libraries notice the missing end by themselves.
    EXPECT_EQ(log.count("picture hostile can't be read: "), 2) << log.all();
  });
}

// The library has a word of warning for each of its parts.
TEST_F(OpenerTest, APictureWithManySlipsIsOpenedLikeAnyOther) {
  std::string file = encodePng(Bitmap(9, 9));
  const std::string part("\0\0\0\1tEXta", 9), wrongSum = "sums";
  for (int i = 0; i < 1000; ++i) file.insert(behindTheSize, part + wrongSum);
  EXPECT_TRUE(decodePicture(file, "full of slips")) << log.all();
}

// The system does that when it lacks memory.
TEST_F(OpenerTest, AProcessThatTheSystemHasEndedCostsNoPicture) {
  ASSERT_TRUE(decodePicture(drawing, "first"));
  ASSERT_GT(endChildren(), 0);
  EXPECT_TRUE(decodePicture(drawing, "second"));
  endChildren();
  std::thread whileItWorks([] {
    while (endChildren(0.1) == 0) std::this_thread::yield();
  });
  EXPECT_TRUE(decodePicture(heavy(100), "third")) << log.all();
  whileItWorks.join();
  EXPECT_EQ(log.all(), "");
}

TEST_F(OpenerTest, AProcessHoldsNothingThatTheClientHasOpen) {
  endChildren();
  std::array<int, 2> ends{};
  ASSERT_EQ(pipe(ends.data()), 0);  // as some libraries do it, for all who are started later
  EXPECT_TRUE(decodePicture(drawing, "picture"));
  close(ends[1]);
  fcntl(ends[0], F_SETFL, O_NONBLOCK);
  char byte = 0;
  EXPECT_EQ(read(ends[0], &byte, 1), 0) << "somebody still holds the other end";
  close(ends[0]);
}

TEST_F(OpenerTest, AServerGetsSoMuchTimeForAllItsPictures) {
  for (const int circles : {5000, 2})  // each takes too long, or none
    expectAsAStranger("opener", 0.05, [this, circles] {
      const std::string file = heavy(circles);
      int opened = 0;
      for (int i = 0; i < 1000; ++i) opened += decodePicture(file, "heavy").has_value();
      EXPECT_TRUE(opener::hasGivenUp());
      EXPECT_EQ(opened > 0, circles == 2);
      EXPECT_LE(log.count("picture heavy can't be read: it takes too long"), 8) << log.all();
      EXPECT_EQ(log.count("none of the others is opened"), 1);
      const opener::SentBy us(opener::Sender::Us);
      EXPECT_TRUE(decodePicture(drawing, "ours"));
    });
}

TEST_F(OpenerTest, WhatTheClientDoesToAServersPicturesCountsAsWell) {
  expectAsAStranger("opener", 0.01, [] {
    const auto damaged = Sprite::read(encodePng(Bitmap(9, 9)).substr(0, 40), "damaged");
    const PackedBitmap theirs = Bitmap(500, 500, {1, 0, 0, 0.5f});
    const opener::SentBy us(opener::Sender::Us);
    EXPECT_EQ(opener::senderOf(damaged->bitmap().stamp()), opener::Sender::Stranger) << "the room that it keeps";
    for (int i = 0; i < 1000 && !opener::hasGivenUp(); ++i) makeSprite("theirs", theirs)->cutout();
    EXPECT_TRUE(opener::hasGivenUp());
  });
}

TEST_F(OpenerTest, AFileThatTakesAProcessOverGainsLittle) {
  using opener::Sender;
  const std::tuple<const char*, const char*, Sender> cases[] = {{"sleep", "it takes too long", Sender::Stranger},
                                                                {"work", "it takes too long", Sender::Stranger},
                                                                {"crash", "it breaks what opens it", Sender::Stranger},
                                                                {"lie", "it has another size", Sender::Stranger},
                                                                {"spoil", "", Sender::Stranger},
                                                                {"spoil", "", Sender::Player}};
  expectAsAStranger("taken_over", 0.1, [&] {
    for (const auto& [deed, problem, sender] : cases) {
      const opener::SentBy whose(sender);
      const std::string file = std::string(R"(<svg width="30" height="21"><!--)") + deed + "--></svg>";
      const OneInput limit(file);
      EXPECT_EQ(decodePicture(file, deed).has_value(), !*problem);
      EXPECT_EQ(log.count(std::string("picture ") + deed + " can't be read: " + problem), *problem ? 1 : 0)
          << log.all();
      const opener::SentBy us(opener::Sender::Us);
      const std::optional<Bitmap> ours = decodePicture(drawing, "ours");
      ASSERT_TRUE(ours);
      EXPECT_EQ(ours->at(9, 9), Color(0, 1, 0, 1)) << deed;
    }
  });
}

// One client ends without a word to the process that it has started, and this program inherits that.
TEST(OpenerDeathTest, NothingOutlivesTheClient) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto inheritOne = [](const std::string& deed) {
    prctl(PR_SET_CHILD_SUBREAPER, 1);
    const pid_t client = fork();
    if (client == 0) {
      opener::Process process("taken_over");
      EXPECT_ANY_THROW(process.ask({opener::Request::Picture, std::uint32_t(deed.size())}, deed, 0.01, {}));
      std::_Exit(0);
    }
    int end = 0;
    while (wait(&end) == client) continue;
    std::_Exit(WTERMSIG(end));
  };
  for (const char* const deed : {"sleep", "work"})
    EXPECT_EXIT(inheritOne(deed), testing::ExitedWithCode(SIGKILL), "") << deed;
}

TEST_F(OpenerTest, WithoutAProcessOnlyOurOwnContentIsOpened) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto tryBoth = [this] {
    const std::string withArm = R"(<svg width="30" height="21"><g id="arm"/><rect width="30" height="21"/></svg>)";
    writeFile(folder.path / "source" / "a" / "theirs.svg", withArm);
    for (const char* const both : {"source", "mine"})
      writeFile(folder.path / both / "a" / "armless.crop", R"({"picture": "theirs", "without": "arm"})");
    packContent(folder.path / "source", folder.path / "target");
    packContent(folder.path / "mine", folder.path / "own");
    const OwnPackages own(folder.path / "own");
    AssetBank ours(folderSource((folder.path / "source" / "a").string()));
    AssetBank& theirs =
        addPackage("a", own.files("a", Archive::from(*readFile(folder.path / "target" / "a"))))->assets();
    const rlimit tooLittleToShare{1 << 20, 1 << 20};
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &tooLittleToShare);

    const auto isDrawn = [](AssetBank& bank, const char* name = "theirs") {
      return bank.load<Sprite>(name)->bitmap().pixel(9, 9) != 0;
    };
    EXPECT_TRUE(isDrawn(ours));
    EXPECT_EQ(log.count("No process can be started"), 1);
    {
      const opener::SentBy player(opener::Sender::Player);
      EXPECT_FALSE(decodePicture(drawing, "picked")) << "which is no server's fault";
    }
    Lang::Instance()->GetPatchMsg();
    HopelessServer::Instance();
    app->frame();
    EXPECT_FALSE(findFirst<PopupMessage>());
    EXPECT_FALSE(isDrawn(theirs, "armless")) << "our window onto their drawing";
    EXPECT_FALSE(isDrawn(theirs));
    EXPECT_EQ(log.count("can't be read"), 0) << "one line has said it for all";
    EXPECT_TRUE(decodePicture(drawing, "ours"));
    app->frame();
    ASSERT_TRUE(findFirst<PopupMessage>()) << "the player is told";
    EXPECT_THAT(findFirst<PopupMessage>()->Desc->text(), testing::HasSubstr("leaving it"));
    findFirst<PopupMessage>()->clickOk();
    EXPECT_TRUE(takeQuit());
  };
  EXPECT_EXIT((tryBoth(), std::_Exit(HasFailure())), testing::ExitedWithCode(0), "");
}
