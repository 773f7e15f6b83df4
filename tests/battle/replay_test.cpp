// Every stage is played to its end, and its battle log replayed with other dice to the same course.
#include "battle/commands/command_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/setting_panel.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle_test.h"
#include "core/base/setting_manager.h"
#include "engine/base/format.h"
#include "engine/base/random.h"

using namespace engine;

namespace {

// Each unit's hit points and whether it has fallen, at the end of every frame of the battle log in which they changed.
class Course {
 public:
  void note() {
    const Ref<CommandManager> bus = CommandManager::Instance();
    const int frame = bus->getNowFrameCount();
    for (int id = 0; bus->hasTarget(std::to_string(id)); ++id) {
      const StageAnimationHandler* unit = StageAnimationHandler::of(bus->getTarget(std::to_string(id)));
      const bool isThere = unit && unit->status;
      if (!isThere && !now_.contains(id)) continue;
      const ActorState state = isThere ? unit->GetNowState() : ActorState::DEATH;  // summons may be gone at once
      Condition& known = now_[id];
      const Condition seen{isThere ? unit->status->curHp : 0,
                           state == ActorState::DEATH || state == ActorState::DEATH_DEALY};
      if (std::exchange(known, seen) != seen) changes_[{frame, id}] = seen;
    }
  }

  // Who is struck down in the last frame may lie down before or after the battle log is closed.
  std::vector<std::string> lines(int lastFrame) const {
    std::vector<std::string> all;
    for (const auto& [when, what] : changes_) {
      const bool isDead = what.second && when.first != lastFrame;
      all.push_back(format("{0}: unit {1} has {2}{3}", when.first, when.second, what.first, isDead ? ", dead" : ""));
    }
    return all;
  }

 private:
  using Condition = std::pair<int, bool>;
  std::map<int, Condition> now_;
  std::map<std::pair<int, int>, Condition> changes_;
};

struct ReplayTest : BattleTest {
  // Until the battle log is closed. The last line is the result.
  std::vector<std::string> play(int stage, int part, Battle battle) {
    startStage(stage, part, battle);
    isWin = false;
    Course course;
    const Ref<CommandManager> bus = CommandManager::Instance();
    const auto isClosed = [&] {
      course.note();
      isWin |= hub().ResultWin->active();  // which goes with the last winner
      if (hub().gameTimeManager->GetChainTimeScaleOn()) ++slowFrames;
      if (battle.mode == pausedMode) pauseNowAndThen();
      return bus->commandMode == CommandManager::CLIENT;
    };
    EXPECT_TRUE(playUntil(isClosed)) << "it never ends";
    endFrame = bus->getNowFrameCount();
    EXPECT_EQ(hub().gameTimeManager->GetRemainTime() <= 0, endsByTime) << "a fight that stalls replays well, too";
    std::vector<std::string> lines = course.lines(endFrame);
    lines.push_back(format("{0}: {1}", endFrame, isWin ? "won" : "lost"));
    destroy(master->battleResource);  // before it reports to a server that isn't there
    return lines;
  }

  void playAndReplay(int stage, int part, bool isChallenge = false) {
    SCOPED_TRACE(format("stage {0}-{1}", stage, part));
    const std::vector<std::string> recorded = play(stage, part, {.isChallenge = isChallenge});
    EXPECT_TRUE(
        std::ranges::any_of(recorded, [](const std::string& line) { return line.find(" has 0") != line.npos; }));
    seedRandom(std::uint64_t(stage * 100 + part));
    const std::vector<std::string> replayed = play(stage, part, {isChallenge, CommandManager::REPLAY});

    const auto [was, is] = std::ranges::mismatch(recorded, replayed);
    EXPECT_TRUE(was == recorded.end()) << "recorded " << *was << "\nreplayed " << (is == replayed.end() ? "" : *is);
  }

  // The party is as strong as a player's who has come so far.
  void playAllParts(int first, int last) {
    for (int stage = first; stage <= last; ++stage) {
      setLineup({1 + stage % 4, 5 + stage % 4, 9 + stage % 4, 1 + (stage + 1) % 4, 5 + (stage + 2) % 4}, 4 + 2 * stage);
      const int completed = StageDataScript::GET(stage)->SubStageCount + 1;  // has a map of its own
      for (int part = 1; part <= completed; ++part) playAndReplay(stage, part);
    }
    EXPECT_EQ(log.all(), "");
  }

  // For 7 frames out of 47. A boss's entrance, which goes by real time, hides the pause button.
  void pauseNowAndThen() {
    const bool pauses = ++framesPlayed % 47 >= 40 && !controller().isPlayingBossDirection;
    if (std::exchange(isPaused, pauses) != pauses) hub().gameTimeManager->SetTimeType(GameTimeManager::PAUSE, pauses);
  }

  std::optional<CommandManager::Mode> pausedMode;
  int framesPlayed = 0, slowFrames = 0;
  bool isPaused = false;
  bool endsByTime = false;
  bool isWin = false;
  int endFrame = 0;
};

// Suites of their own, which run side by side.
using ReplayStages1To4Test = ReplayTest;
TEST_F(ReplayStages1To4Test, EveryPart) { playAllParts(1, 4); }
using ReplayStages5To7Test = ReplayTest;
TEST_F(ReplayStages5To7Test, EveryPart) { playAllParts(5, 7); }
using ReplayStages8To10Test = ReplayTest;
TEST_F(ReplayStages8To10Test, EveryPart) { playAllParts(8, 10); }
using ReplayStages11To12Test = ReplayTest;
TEST_F(ReplayStages11To12Test, EveryPart) { playAllParts(11, 12); }
using ReplayStages13To14Test = ReplayTest;
TEST_F(ReplayStages13To14Test, EveryPart) { playAllParts(13, 14); }
using ReplayStage15Test = ReplayTest;
TEST_F(ReplayStage15Test, EveryPart) { playAllParts(15, 15); }

TEST_F(ReplayTest, DefeatsInChallenges) {
  for (int stage = 1; stage <= 12; ++stage) {
    setLineup({stage, 1 + (stage + 4) % 12, 1 + (stage + 9) % 12}, 5);
    playAndReplay(stage, 6, true);
    EXPECT_FALSE(isWin);
  }
}

using ReplayAfterPausesTest = ReplayTest;
TEST_F(ReplayAfterPausesTest, OfTheRecording) {
  pausedMode = CommandManager::RECODING;
  playAllParts(4, 5);
}
TEST_F(ReplayAfterPausesTest, OfTheReplay) {
  pausedMode = CommandManager::REPLAY;
  playAllParts(4, 5);
}

TEST_F(ReplayTest, ADefeatByTime) {
  content->add("6-2", R"({ "S": { "SS": 1, "ES": 1, "WC": 2, "WT": 400 }, "BFPX": 7, "BFPZ": 7.5, "P": [
    { "ID": 101, "S": 1, "PX": 16, "PZ": 7, "DD": 0, "WN": 0 }, { "ID": 101, "S": 2, "PX": 16, "PZ": 7, "DD": 0, "WN": 1 } ] })");
  endsByTime = true;
  playAndReplay(6, 2);
  EXPECT_FALSE(isWin);
  EXPECT_NEAR(endFrame, 30000, 2);
}

TEST_F(ReplayTest, ChainAttacksInBothForms) {
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 7, "BFPZ": 7.5, "P": [
    { "ID": 9131, "S": 1, "PX": 15, "PZ": 7.5, "DD": 0, "RY": 270 } ] })");
  std::string buffs = readFile(folders().content / "packages/tables/buff.csv").value();
  content->add("buff", buffs.replace(buffs.find("\n178,0,102,6,85"), 15, "\n178,0,102,6,0"));  // each throw succeeds
  ASSERT_TRUE(BuffScript::INIT());
  SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  settings.battleSettings[SettingPanel::CHAIN_AUTO_USE] = true;
  for (const auto& [opener, form] : {std::pair(1, 1), {4, 0}, {6, 1}, {10, 0}}) {
    setLineup({opener, 5, 3, 8, 12}, 40);
    settings.chainSkill = form;
    slowFrames = 0;
    playAndReplay(2, 2);
    EXPECT_GT(slowFrames, 0) << "hero " << opener << " opens no chain attack";
  }
  EXPECT_EQ(log.all(), "");
}

TEST_F(ReplayTest, TheLastToStartRaisesTheHealthOfAll) {
  setLineup({6, 10, 5, 8, 16}, 20);
  playAndReplay(2, 2);
}

TEST_F(ReplayTest, ABossWithParts) {
  content->add("2-2", R"({ "S": { "SS": 1, "ES": 1 }, "BFPX": 7, "BFPZ": 7.5, "P": [
    { "ID": 9400, "S": 1, "PX": 17, "PZ": 7.5, "DD": 0, "RY": 270 } ] })");
  playAndReplay(2, 2);
}

}  // namespace
