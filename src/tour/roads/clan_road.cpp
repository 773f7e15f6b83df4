// Clans: joins the rivals' clan from the list, takes part in it, leaves and founds a new one.
#include "community/clan/clan_data.h"
#include "engine/ui/press.h"
#include "server/community/clans.h"
#include "server/game_server.h"
#include "tour/tour_script.h"

using namespace std::chrono_literals;

namespace {

bool hasHeard(ClanData::ChatKind kind) {
  return std::ranges::count(ClanData::Instance()->chat_list, kind, &ClanData::ChatData::kind) > 0;
}

void joinTheRivals(TourDriver& player) {
  player.go("Clan/Button").go("Clan 0/Crest").look("list");
  player.go("Clan 0/Info").look("page").back(1);
  player.go("Clan 0/Crest").go("Clan 0/Action/Join").look("question").go("YesButton").go("OkButton", 1);
  player.awaitMessage([] { return !ClanData::Instance()->connect_member_list.empty(); }).look("home");
}

void takePart(TourDriver& player) {
  player.go("SituationAttendance").go("SituationAttendance", 3).look("attendance-reward");
  for (int step = 0; step < 10 && engine::findShown("SituationAttendance/Complete"); ++step) player.back(2);
  player.go("MacroTab").go("MacroChattingScrollContent/1").go("MacroChattingScrollContent/6");
  ClanData::Instance()->ReqLooting(RecordTypes::Place::World, 401, 0, "3,1");
  player.awaitMessage([] { return hasHeard(ClanData::Event) && hasHeard(ClanData::Member); }).look("phrases");
  player.go("MemberTab").go("Person 1").look("friendly-battle").go("CloseLineup");
  player.go("Person 1")
      .go("BattleButton")
      .awaitResult()
      .look("friendly-result")
      .back(0)
      .throughLoading()
      .look("home-again");
}

void foundOne(TourDriver& player) {
  player.go("Ways/Info").go("Button1").go("YesButton", 1.5f);
  player.type("inputClanName", "Bookworms").go("VisibleToggle").go("ClanCreateButton").go("OkButton", 1);
  player.go("Ways/List", 1).go("Clan 0/ShowGreeting").type("GreetingMsgInput", "Bookworms!\n:-)").look("greeting");
  player.go("GreetingMsgChangeYesButton").look("own-clan");
  player.passTime(1min).atServer([](GameServer& game) {
    game.database.transact([&] { game.clans->advanceTime(); });  // normally called every second
  });
  player.go("Clan 0/Info", 1).go("Person 0").look("applicant").go("Button2");
}

void play(TourDriver& player) {
  player.passTime(4 * 24h);  // on Sunday the rivals have signed in often enough for the reward
  player.arrive(prepared::rich());
  joinTheRivals(player);
  takePart(player);
  foundOne(player);
}

const TourScript road(TourScript::Community, "clan", play);

}  // namespace
