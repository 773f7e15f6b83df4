// The games service: its sign-in, leaderboards and achievements. Leaderboards and achievements only work for players
// who use this service for their account and are signed in.
//   GooglePlayManager::Instance()->Leaderboard->ReportLeaderBoard(GooglePlayLeaderboard::league, wins);
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "core/base/singleton.h"
#include "engine/base/event.h"
#include "rules/raid_bosses.h"

class GooglePlayLeaderboard : public engine::Component {
  COMPONENT(GooglePlayLeaderboard, engine::Component)

  // The "slayer" kinds have a leaderboard for each rank of their boss, and are selected by the boss's id.
  enum Kind : int {
    kerberos_slayer = 0,
    soul_knight_slayer = 1,
    stone_statue_slayer = 2,
    gargoyle_slayer = 3,
    goblin_king_slayer = 4,
    world = 5,
    league = 6,
    defence = 7,
  };
  static constexpr int KERBEROS_ID = raidBoss::overdue, SOUL_KNIGHT_ID = raidBoss::rubout,
                       STONE_STATUE_ID = raidBoss::mildew, GARGOYLE_ID = raidBoss::dogear,
                       GOBLIN_KING_ID = raidBoss::bookworm;

  void ReportLeaderBoard(Kind kind, int score) const { report(getLeaderboardId(kind), score); }
  void ReportSummonSlayerLeaderBoard(int summon_id, int rank, int score) const {
    report(getSummonLeaderboardID(summon_id, rank), score);
  }
  void ShowLeaderBoardUI(const std::string& leaderboard_id) const;
  void ShowSummonLeaderBoardUI(int summon_id, int rank) const {
    ShowLeaderBoardUI(getSummonLeaderboardID(summon_id, rank));
  }
  // Loads the player's best score of all time.
  void LoadScore(const std::string& leaderboard_id, std::function<void(std::optional<std::int64_t>)> callback) const;

  // Return an empty text if there is no such leaderboard.
  static std::string getLeaderboardId(Kind kind);
  static std::string getSummonLeaderboardID(int summon_id, int rank);

 private:
  static void report(const std::string& leaderboard_id, int score);
};

// Reports lessons that are also achievements.
class GooglePlayAchievement : public engine::Component {
  COMPONENT(GooglePlayAchievement, engine::Component)

  void ReportAchievement(int click_school_id) const;
  // Unlocks achievements that the player has earned while signed out. Does this only once.
  engine::Sequence coInit();
  void Init() { start(coInit()); }
  void ShowAchievementsUI() const;

 private:
  bool isLoadingComplete = false;
};

class GooglePlayManager : public Singleton<GooglePlayManager> {
  COMPONENT(GooglePlayManager, Singleton<GooglePlayManager>)

  engine::Ref<GooglePlayAchievement> Achievement;
  engine::Ref<GooglePlayLeaderboard> Leaderboard;

  static inline engine::Event<const std::string&> LoginCallBack;  // called with the token after a sign-in

  void Initialize() {}  // the service's own class initializes itself
  // If a silent sign-in fails, the player is asked to sign in. If that fails, too, a message appears, and the game
  // quits.
  void Login(bool silent);
  void LogOut();
  // Empty if the player is signed out.
  std::string GetToken() const;
  std::string GetUserId() const;

  void onCreated() override;

 private:
  void signIn(bool silent);
};

// Warns that a service has refused the sign-in; OK quits the game.
void WarnOfFailedSignIn();
