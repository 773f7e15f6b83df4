/*
 * Reports scores and achievements to the device's games service, and runs the sign-in that both
 * depend on. GooglePlayManager adds the two other components to its own object when it is created,
 * and hands the token to LoginCallBack once a sign-in succeeds. Leaderboard and achievement calls
 * check isSignedIn first and do nothing if it is false. Leaderboard names and lesson names pass
 * through identifier, which swaps them for the ids of the current deployment, before they reach
 * the service.
 */
#include "services/google_play_manager.h"

#include <algorithm>
#include <map>

#include "app/game_master.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "core/ui/popup_message.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/device/services.h"
#include "engine/scene/scene_object.h"
#include "rules/errors.h"

using namespace engine;

REGISTER(GooglePlayLeaderboard)
REGISTER(GooglePlayAchievement)
REGISTER(GooglePlayManager)

namespace {

// Ranks run from 1 to this one; getSummonLeaderboardID returns an empty id for others.
constexpr int highestSummonRank = 6;

// Ranges of lessons that are also achievements: first and last id.
constexpr std::pair<int, int> achievementLessons[] = {{2000, 2014}, {2050, 2054}, {2070, 2075}, {2090, 2095},
                                                      {2110, 2115}, {2130, 2135}, {2150, 2155}, {2300, 2305},
                                                      {2400, 2419}, {2500, 2508}};

// Dereferences the pointer without a check, so services().games has to be set before anything here
// is called.
GamesService& service() { return *services().games; }

// Whether the player is signed in, and the account uses this service: a guest can be signed in to it for another game.
bool isSignedIn() { return !SettingManager::Instance()->settingData.googleId.empty() && service().isSignedIn(); }

// Looks up the id that the deployment has for our name. A name that isn't in the map is passed on
// as it is, so "stories" stays "stories" without an entry.
std::string identifier(const std::string& name) {
  const auto issued = deployment().gamesServiceIds.find(name);
  return issued == deployment().gamesServiceIds.end() ? name : issued->second;
}

// Ids of the achievements, by lesson.
const std::map<int, std::string>& ACHIEVEMENT_LIST() {
  // Built on the first call and kept, so the deployment's ids must be known by then; later changes
  // to them have no effect here.
  static const std::map<int, std::string> all = [] {
    std::map<int, std::string> made;
    // Both ends belong to the range: {2000, 2014} yields 15 entries, from "lesson_2000" to
    // "lesson_2014".
    for (const auto& [first, last] : achievementLessons)
      for (int lesson = first; lesson <= last; ++lesson) made[lesson] = identifier(format("lesson_{0}", lesson));
    return made;
  }();
  return all;
}

}  // namespace

// ---- Sign-in

void GooglePlayManager::onCreated() {
  Achievement = object().add<GooglePlayAchievement>();
  Leaderboard = object().add<GooglePlayLeaderboard>();
}

// A login that isn't silent takes a short way if the service is already signed in: it calls
// LoginCallBack at once. This asks the service alone, not the helper isSignedIn, so an empty
// googleId doesn't matter here. A silent login goes through signIn in any case.
void GooglePlayManager::Login(bool silent) {
  if (!silent && service().isSignedIn()) return LoginCallBack(GetToken());
  signIn(silent);
}

void GooglePlayManager::signIn(bool silent) {
  service().signIn(silent, whileAlive([this, silent](bool done, const std::string&) {
                     if (done) return LoginCallBack(GetToken());
                     // Tries again with the service's visible sign-in. As that attempt isn't
                     // silent, its failure ends in the lines below, so there is one repetition at
                     // most.
                     if (silent) return signIn(false);
                     LogOut();
                     WarnOfFailedSignIn();
                   }));
}

void GooglePlayManager::LogOut() { service().signOut(); }
std::string GooglePlayManager::GetToken() const { return service().idToken(); }
std::string GooglePlayManager::GetUserId() const { return service().userId(); }

// ---- Leaderboards

std::string GooglePlayLeaderboard::getLeaderboardId(Kind kind) {
  // The name differs from the enumerator here. The slayer kinds get an empty id, because theirs
  // also needs a rank and comes from getSummonLeaderboardID.
  if (kind == world) return "stories";
  return kind == league || kind == defence ? nameOf(kind) : "";
}

std::string GooglePlayLeaderboard::getSummonLeaderboardID(int summon_id, int rank) {
  // The position in raidBoss::all doubles as the value of Kind, so a new boss must be added at the
  // same place in both. For example, position 1 with rank 3 gives the name of soul_knight_slayer
  // followed by "_3".
  const int* const boss = std::ranges::find(raidBoss::all, summon_id);  // they are in the order of `Kind`
  if (boss == std::end(raidBoss::all) || rank < 1 || rank > highestSummonRank) return "";
  return format("{0}_{1}", nameOf(Kind(boss - raidBoss::all)), rank);
}

// The empty id of an unknown kind, boss or rank ends here, so callers needn't check it.
void GooglePlayLeaderboard::report(const std::string& leaderboard_id, int score) {
  if (!leaderboard_id.empty() && isSignedIn()) service().reportScore(identifier(leaderboard_id), score);
}

void GooglePlayLeaderboard::ShowLeaderBoardUI(const std::string& leaderboard_id) const {
  if (!leaderboard_id.empty() && isSignedIn()) service().showBoard(identifier(leaderboard_id));
}

void GooglePlayLeaderboard::LoadScore(const std::string& leaderboard_id,
                                      std::function<void(std::optional<std::int64_t>)> callback) const {
  // Without a sign-in the callback is not called at all, so a caller must not wait for it.
  if (isSignedIn()) service().loadScore(identifier(leaderboard_id), std::move(callback));
}

// ---- Achievements

void GooglePlayAchievement::ReportAchievement(int click_school_id) const {
  // Most lessons may have no achievement; an id outside the list is ignored, so callers can pass
  // any lesson.
  const auto achievement = ACHIEVEMENT_LIST().find(click_school_id);
  if (achievement != ACHIEVEMENT_LIST().end() && isSignedIn()) service().unlock(achievement->second);
}

Sequence GooglePlayAchievement::coInit() {
  // Leaving early because of a missing sign-in keeps isLoadingComplete false, so a later Init can
  // still catch up.
  if (isLoadingComplete || !isSignedIn()) co_return;
  // Waits for the flag of GameMaster, not the component's own of the same name, before UserRecord
  // is read below.
  co_await until([] { return GameMaster::Instance()->isLoadingComplete; });
  for (const auto& [lesson, achievement] : ACHIEVEMENT_LIST()) {
    // If the service can't tell the state, the achievement counts as unlocked and isn't reported.
    const bool isLocked = !service().isUnlocked(achievement).value_or(true);
    // ReportAchievement checks the sign-in again, which matters because the player may have signed
    // out during the wait above.
    if (isLocked && UserRecord::Instance()->IsAlreadyRewardSchool(lesson)) ReportAchievement(lesson);
  }
  isLoadingComplete = true;
}

void GooglePlayAchievement::ShowAchievementsUI() const {
  if (isSignedIn()) service().showAchievements();
}

void WarnOfFailedSignIn() { PopupMessage::MSG_WARNING({}, Lang::ERROR_MSG(int(Error::SignInFailed)), true, quit); }
