// The server's own copy of the data tables. It uses the client's files and row classes, is read once and never changes.
// Only a row's columns can be used here: its texts are empty, and functions that look up other tables use the client's.
#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "core/tables/cells.h"
#include "engine/base/fields.h"

// To use a row, include the header of its class.
class BannerScript;
class ClanMissionScript;
class ClickSchoolScript;
class ConquestScript;
class DefenceWaveScript;
class FellowshipScript;
class HeroUpgradeScript;
class ItemScript;
class MacroScript;
class MissionScript;
class ModScript;
class ResearchScript;
class SkinScript;
class SprayScript;
class StageDataScript;
class StageUnitScript;
class SummonScript;
class TutorialScript;
class WeeklyRewardScript;
class WorldMissionScript;
namespace engine {
class FileSource;
}

[[noreturn]] void refuseUnknownRow();

// The rows of a table, in the order of the file.
template <class Row>
class Rows : public std::vector<Row> {
 public:
  // Returns nullptr if there is no such row.
  const Row* find(int id) const {
    const auto place = std::ranges::find(ids_, id);
    return place == ids_.end() ? nullptr : &(*this)[std::size_t(place - ids_.begin())];
  }
  // Returns the row that a request names. Refuses the request if there is none.
  const Row& named(int id) const {
    const Row* const row = find(id);
    if (!row) refuseUnknownRow();
    return *row;
  }

  void add(Cells& cells) {
    this->emplace_back().read(cells);
    ids_.push_back(cells.id());
  }

 private:
  std::vector<int> ids_;
};

// A notice or a letter to players, in each language.
struct ServerNotice {
  int number = 0;
  std::vector<std::string> title, content;
  int event = 0;  // the notice is only shown while this event runs; 0: always
  FIELDS(number, title, content, event)
};

// Texts that the server writes in the name of rivals and of the support, each in every language.
struct ServerWords {
  std::vector<std::vector<std::string>> heroReviews, lineupReviews;
  // The greetings of the server's own clans, in the clans' order; empty for a clan without one.
  std::vector<std::vector<std::string>> clanGreetings;
  // By language: greetings in the chat, in lower case, and a rival's answer to each.
  std::vector<std::map<std::string, std::string>> answersToGreetings;
  std::vector<std::string> answerToInquiry;
  ServerNotice heroesLeft;  // the mail that refunds the levels of combined heroes
  FIELDS(heroReviews, lineupReviews, clanGreetings, answersToGreetings, answerToInquiry, heroesLeft)
};

struct GameTables {
  // Reads the files of the package "tables". Throws if a table is missing or a file is damaged.
  explicit GameTables(const engine::FileSource& files);
  ~GameTables();

  Rows<StageUnitScript> units;
  Rows<StageDataScript> stages;
  Rows<ItemScript> items;
  Rows<ModScript> mods;
  Rows<SprayScript> sprays;
  Rows<SkinScript> skins;
  Rows<BannerScript> banners;
  Rows<WeeklyRewardScript> rankings;
  Rows<HeroUpgradeScript> upgrades;  // by level
  Rows<MissionScript> missions;
  Rows<WorldMissionScript> worldMissions;
  Rows<ResearchScript> research;
  Rows<ClickSchoolScript> lessons;
  Rows<TutorialScript> tutorial;
  Rows<SummonScript> summons;
  Rows<DefenceWaveScript> waves;
  Rows<FellowshipScript> fellowship;
  Rows<ConquestScript> conquest;
  Rows<ClanMissionScript> clanMissions;
  Rows<MacroScript> phrases;

  std::vector<ServerNotice> notices;  // the newest first
  ServerNotice firstWeekLetter;
  ServerWords words;
  std::vector<int> heroes;  // the units that players can own
};
