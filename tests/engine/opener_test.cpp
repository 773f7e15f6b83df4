// Files that hang, break or fill what opens them cost themselves alone.
#include "engine/opener/opener.h"

#include <fcntl.h>
#include <gmock/gmock.h>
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
#include "engine/draw/bitmap.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "game_test.h"

using namespace engine;

namespace {

// The library reads the last part of a PNG again and again when its end is missing.
std::string pngThatEndsBehind(const std::string& words) {
  const auto written = [](std::size_t number) {
    std::string bytes;
    for (const int shift : {24, 16, 8, 0}) bytes += char(number >> shift);
    return bytes;
  };
  constexpr std::size_t behindTheSize = 33;
  const std::string note = "tEXt" + words;
  return encodePng(Bitmap(9, 9)).substr(0, behindTheSize) + written(words.size()) + note + written(crc32(note));
}

const std::string drawing = R"(<svg width="30" height="21"><rect width="30" height="21"/></svg>)";

// Ends all that this process has started, and tells how many.
int endChildren() {
  std::istringstream all(readFile("/proc/self/task/" + std::to_string(getpid()) + "/children").value_or(""));
  int count = 0;
  for (pid_t child = 0; all >> child; ++count) {
    kill(child, SIGKILL);
    siginfo_t end;
    waitid(P_PID, id_t(child), &end, WEXITED | WNOWAIT);
  }
  return count;
}

struct OpenerTest : GameTest {};

}  // namespace

TEST_F(OpenerTest, WhatHangsOrGrowsCostsItselfAlone) {
  for (const std::string& file : {pngThatEndsBehind("a"), pngThatEndsBehind(std::string(7'900'000, 'a'))}) {
    EXPECT_FALSE(decodePicture(file, "hostile"));
    EXPECT_TRUE(decodePicture(drawing, "honest"));
  }
  // Newer libraries notice the missing end by themselves.
  EXPECT_EQ(log.count("picture hostile can't be read: "), 2) << log.all();
}

// The system does that when it lacks memory.
TEST_F(OpenerTest, AProcessThatWasEndedWhileItWaitedCostsNoPicture) {
  ASSERT_TRUE(decodePicture(drawing, "first"));
  ASSERT_GT(endChildren(), 0);
  EXPECT_TRUE(decodePicture(drawing, "second"));
  endChildren();
  opener::begin();
  while (endChildren() < 2) std::this_thread::yield();
  EXPECT_TRUE(decodePicture(drawing, "third"));
  EXPECT_EQ(log.count("No process"), 0);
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

// In programs of their own, for it stays so.
TEST_F(OpenerTest, AServerWhosePicturesTakeTooLongCostsTwoSecondsAndFewLines) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  std::string heavy = R"(<svg width="4000" height="4000">)";
  for (int i = 0; i < 5000; ++i) heavy += R"(<circle cx="2000" cy="2000" r="1999" opacity="0.5"/>)";
  heavy += "</svg>";
  const auto tryAll = [&] {
    const opener::SentBy sender(opener::Sender::Stranger);
    for (int i = 0; i < 100; ++i) EXPECT_FALSE(decodePicture(heavy, "heavy"));
    EXPECT_TRUE(opener::hasGivenUp());
    EXPECT_LE(log.count("picture heavy can't be read: it takes too long"), 8) << log.all();
    EXPECT_EQ(log.count("none of the others is opened"), 1);
    rusage used{};
    getrusage(RUSAGE_CHILDREN, &used);
    EXPECT_LE(used.ru_utime.tv_sec, 2);
  };
  EXPECT_EXIT((tryAll(), std::_Exit(HasFailure())), testing::ExitedWithCode(0), "");
}

TEST_F(OpenerTest, WithoutAProcessOnlyOurOwnContentIsOpened) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto tryBoth = [this] {
    writeFile(folder.path / "source" / "a" / "theirs.svg", drawing);
    packContent(folder.path / "source", folder.path / "target");
    std::filesystem::create_directories(folder.path / "nothing");
    packContent(folder.path / "nothing", folder.path / "own");
    const OwnPackages own(folder.path / "own");
    AssetBank ours(folderSource((folder.path / "source" / "a").string()));
    AssetBank theirs(own.files("a", Archive::from(*readFile(folder.path / "target" / "a"))));
    const rlimit tooLittleToShare{1 << 20, 1 << 20};
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &tooLittleToShare);

    const auto isDrawn = [](AssetBank& bank) { return bank.load<Sprite>("theirs")->bitmap().pixel(9, 9) != 0; };
    EXPECT_TRUE(isDrawn(ours));
    EXPECT_EQ(log.count("No process can be started"), 1);
    Lang::Instance()->GetPatchMsg();
    HopelessServer::Instance();
    app->frame();
    EXPECT_FALSE(findFirst<PopupMessage>());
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
