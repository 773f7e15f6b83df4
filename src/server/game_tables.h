// The server's own copy of the data tables: the client's files and row classes, read once and never changed. Of a row
// only its columns count here; its texts are empty, and what its class looks up in other tables is the client's.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "core/tables/cells.h"
#include "engine/base/fields.h"

// Who reads a row includes its header.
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

// In the order of the file.
template <class Row>
class Rows : public std::vector<Row> {
 public:
  // nullptr if there is no such row.
  const Row* find(int id) const {
    const auto place = std::ranges::find(ids_, id);
    return place == ids_.end() ? nullptr : &(*this)[std::size_t(place - ids_.begin())];
  }
  // The row that a client names; refuses when there is none.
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

// What newcomers are told, in each language.
struct ServerNotice {
  int number = 0;
  std::vector<std::string> title, content;
  int event = 0;  // it is withdrawn when that event ends; 0: never
  FIELDS(number, title, content, event)
};

// What the house says where no person is there to say it, each text in each language.
struct ServerWords {
  std::vector<std::vector<std::string>> heroReviews, lineupReviews;
  std::vector<std::vector<std::string>> clanGreetings;  // of the clans of the house; a silent one has none
  std::vector<std::string> answerToInquiry;
  ServerNotice heroesLeft;  // with what was spent on those who were combined
  FIELDS(heroReviews, lineupReviews, clanGreetings, answerToInquiry, heroesLeft)
};

struct GameTables {
  // From the package "tables". Throws when one is missing or damaged.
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
