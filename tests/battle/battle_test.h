// Fixture for tests of battles: the shipped content, a player who owns every hero, and two ways to start a battle.
//
//   startStage(3, 2);                                // as in the game, up to the start of the fight
//
//   openField();                                     // without any unit; the battle never ends
//   const auto maren = place(1, BLUE, {8, 0, 7});    // with its AI
//   const auto blot = place(101, RED, {12, 0, 7}, NO_AI);
#pragma once

#include "battle/commands/command_manager.h"
#include "battle/loading/factory_manager.h"
#include "core/base/game_object.h"
#include "core/scene_test.h"

class MapSettingManager;
class StagePlayController;

struct BattleTest : SceneTest {
  enum Team { BLUE, RED };
  enum Mind { WITH_AI, NO_AI };  // without it a unit takes hits and commands, but decides nothing

  // The line-up is Maren, Tobin, Thessa, Quill and Bastion at rank 10. Random numbers are the same in every run.
  BattleTest();
  ~BattleTest() override;

  void setLineup(std::vector<int> heroes, int rank = 10, int formation = 0);

  // For a challenge, `part` is the level. To use a map of your own: content->add("3-2", json).
  struct Battle {
    bool isChallenge = false;
    CommandManager::Mode mode = CommandManager::RECODING;
  };
  void loadStage(int stage, int part, Battle battle);   // returns when the loading panel has gone
  void startStage(int stage, int part, Battle battle);  // also waits, past an opening story, until the clock runs
  void loadStage(int stage, int part) { loadStage(stage, part, Battle()); }
  void startStage(int stage, int part) { startStage(stage, part, Battle()); }

  // Section 1 of stage 2: x from 0 to 24, z from 0 to 15. The clock runs and commands are recorded.
  void openField();
  // Places a unit, started, with full hit points and facing the other side. This takes one frame. Blue heroes take
  // the next slot.
  GameObject place(int unitId, Team team, engine::Vec3 position, Mind mind = WITH_AI, int rank = 0);

  // Returns false if the condition never became true. The default time is longer than a battle's time limit.
  bool playUntil(const std::function<bool()>& condition, float atMostSeconds = 400) {
    return app->runUntil(condition, atMostSeconds);
  }

  // With PICTURES=folder in the environment, battles are drawn and this saves the current picture. Otherwise it does
  // nothing.
  void picture(const std::string& name);

  static FactoryManager& factory() { return *FactoryManager::Instance(); }
  static StageResourceManager& hub() { return *factory().ResourceManager; }
  static StagePlayController& controller();
};
