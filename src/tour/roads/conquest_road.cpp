// Conquest: first a game found by the search, with its room, its map and the three kinds of battle, which is left
// early; then one with the clan until its end.
#include "app/game_master.h"
#include "community/clan/clan_data.h"
#include "engine/ui/press.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "rules/conquest.h"
#include "tour/tour_script.h"

namespace {

ConquestPartyManager& party() { return *ConquestPartyManager::Instance(); }

bool isPlaying() { return party().NowState == ConquestPartyManager::Game; }
bool isSettingOut() { return !GameMaster::Instance()->isLoadingComplete; }
bool isAnswered() {  // the server has sent the battle's result, or refused the report
  const ConquestGameManager& game = *ConquestGameManager::Instance();
  return game.gain || game.isRefused;
}

void gather(TourDriver& player) {
  player.go("WarIsland/Button").go("ToConquest", 5).look("first-visit").go("FocusArea", 1.5f);
  player.look("page").go("RankUp").look("closed-grade").go("RankDown");
  player.go("SearchButton").look("fee").go("YesButton", 0);
  player.awaitMessage([] { return party().NowState != ConquestPartyManager::None; }, 0.6f).look("search");
  player.awaitMessage([] { return party().isInRoom(); }).look("alone");
  player.awaitMessage([] { return party().UserList.size() == 2; }).go("Member2").look("member").back();
  player.go("Handle").go("MacroScrollContent/1", 0).awaitMessage([] {
    return bool(engine::findShown("Member2/MacroPanel"));
  });
  player.look("phrases").go("CloseSheet");
  player.awaitMessage([] { return party().isGameStartCounting; }, 2.5f).look("countdown").until(isPlaying);
  // Wait for the state of the map.
  player.awaitMessage([] { return ConquestGameManager::Instance()->GetStageData(17)->stage_lock; });
}

// Marks a stage with the chosen signal. Waits until the server has confirmed it, because the game keeps only one
// unconfirmed signal.
void mark(TourDriver& player, int stage) {
  const auto isConfirmed = [stage] { return ConquestGameManager::Instance()->GetStageData(stage)->signal_number > 0; };
  player.go("Stage" + std::to_string(stage)).awaitMessage(isConfirmed, 0);
}

void lookAround(TourDriver& player) {
  mark(player.go("BattleSignal"), 2);
  mark(player.go("HelpSignal").look("signal"), 8);
  player.look("map");
  player.go("Handle").go("BoxTab").look("box").go("BuffTab").look("bonds").back();
}

// Saves a picture, unless `subject` is empty.
void look(TourDriver& player, const std::string& subject, const std::string& moment) {
  if (!subject.empty()) player.look(subject + moment);
}

// Starts a battle. `awaitMessage` slows the frames down, so that a late reply doesn't cost minutes of the game's time,
// in which the rivals would progress.
void begin(TourDriver& player, const std::string& stage, const std::string& subject = "") {
  look(player.go(stage), subject, "");
  look(player.go("BattleButton", 0).awaitMessage(isSettingOut, 0).untilLoading(0.6f), subject, "-loading");
  look(player.awaitFight(5), subject, "-fight");
}

void comeBack(TourDriver& player, const std::string& subject = "") {
  player.awaitResult(0).awaitMessage(isAnswered, 5);
  look(player, subject, "-result");
  player.go("exitButton", 0).throughLoading();
}

void fight(TourDriver& player) {
  begin(player, "Stage2", "stage");
  comeBack(player, "stage");
  begin(player, "Stage6", "monster");  // before the rivals reach it
  comeBack(player, "monster");
  player.look("map-again").go("Stage17").look("king").go("CloseStage");
  begin(player, "Stage4", "stronghold");  // without a signal, rivals don't attack it
  for (int round = 1; round < 5; ++round) player.goWhenPossible("Card4/Take", 2);
  comeBack(player, "stronghold");
  player.go("ActionPointPlus").look("points").go("YesButton");
  player.go("Handle").go("RecordTab").look("battle-records").back();
}

void leaveEarly(TourDriver& player) { player.back().look("leave").go("YesButton", 1.5f).back(1); }

bool mayConquer(int stage) {
  const ConquestGameManager& game = *ConquestGameManager::Instance();
  const ConquestGameManager::Stage& now = *game.GetStageData(stage);
  return !game.result && game.LimitTime() > 0 && !now.stage_lock && !game.isConquered(now);
}
// Whether other players are fighting on the stage. The king's stage doesn't count, because only the player can finish
// it.
bool isContested(int stage) {
  return stage < 17 && mayConquer(stage) && ConquestGameManager::Instance()->GetStageData(stage)->play_count > 0;
}
bool hasActionPoint() { return ConquestGameManager::Instance()->ActionPoint() > 0; }

// Waits until no other player fights on the stage. If one conquered it first, the own battle would count for nothing.
void awaitGuests(TourDriver& player, int stage) {
  while (isContested(stage))
    player.passTime(std::chrono::seconds(5)).awaitMessage([frames = 0]() mutable { return ++frames > 20; }, 0);
}

// Conquers the stages on the way to the king and the king's own, except those that other players conquer first.
void goToTheKing(TourDriver& player) {
  for (const int stage : {3, 6, 9, 12, 14, 15, 16, 17})
    for (int battles = 0; battles < 4 && mayConquer(stage); ++battles) {
      if (!hasActionPoint()) player.go("ActionPointPlus").go("YesButton", 0).awaitMessage(hasActionPoint);
      awaitGuests(player, stage);
      if (!mayConquer(stage)) break;
      begin(player, "Stage" + std::to_string(stage));
      comeBack(player);
    }
}

void end(TourDriver& player) {
  player.passTime(std::chrono::seconds(conquest::gameTime));
  player.awaitMessage([] { return bool(ConquestGameManager::Instance()->result); }, 1.5f).look("end").go("LeaveButton");
}

void inviteTheClan(TourDriver& player) {
  player.go("Clan/Button").go("Clan 0/Crest").go("Clan 0/Action/Join").go("YesButton").go("OkButton", 1);
  player.awaitMessage([] { return !ClanData::Instance()->connect_member_list.empty(); }).back(1);
  player.go("WarIsland/Button").go("ToConquest").go("CreateButton").go("SecretSwitch").look("create");
  player.go("YesButton", 0).awaitMessage([] { return party().isInRoom(); });
  for (std::size_t members = 2; members <= 5; ++members) {
    const std::string guest = ClanData::Instance()->connect_member_list.at(members - 2);
    player.go("Member" + std::to_string(members)).go("InviteScrollContent/" + guest).go("YesButton", 0);
    player.awaitMessage([members] { return party().UserList.size() == members; });
  }
  player.look("invitations").go("CloseSheet").go("Member2").go("Delegate").go("YesButton", 0);
  player.awaitMessage([] { return !party().IsPartyMaster(); }, 1.5f).look("awaited").go("Member1", 0);
  player.awaitMessage(isPlaying, 10).expect(ConquestGameManager::Instance()->LimitTime() > 1188, "the clock runs true");
}

void play(TourDriver& player) {
  player.arrive(prepared::rich() + prepared::heroesAt(100, 70) +
                prepared::tutorialsUnseen({TutorialScript::SORT::FIRST_CONQUEST_VIEW}));
  gather(player);
  lookAround(player);
  fight(player);
  leaveEarly(player);
  inviteTheClan(player);
  begin(player, "Stage1", "with-the-clan");
  comeBack(player, "with-the-clan");
  goToTheKing(player);
  end(player);
}

const TourScript road(TourScript::WarIsland, "conquest", play);

}  // namespace
