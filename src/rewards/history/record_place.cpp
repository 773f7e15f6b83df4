// Icon, title and description of the place where something was received.
#include <array>
#include <sstream>

#include "community/clan/clan_mission_script.h"
#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "data/tables/mission_script.h"
#include "data/tables/product_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/world_mission.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "research/research_script.h"
#include "rewards/history/record_view.h"
#include "tutorial/click_school_script.h"

using namespace engine;
using Source = RecordTypes::Place;

namespace {

// The comma-separated parts of a record's data; missing parts are empty or 0.
class Parts {
 public:
  explicit Parts(const std::string& data) {
    std::istringstream text(data);
    for (std::string& part : parts_) std::getline(text, part, ',');
  }
  const std::string& operator[](std::size_t i) const { return parts_[i]; }
  int number(std::size_t i) const { return parseInt(parts_[i]).value_or(0); }

 private:
  std::array<std::string, 2> parts_;
};

// Name of things that are no longer in the tables.
constexpr const char* unknown = "?";

template <class Script, class Key>
std::string nameOfRow(const Key& key, std::string Script::* name) {
  const TableRow<Script> row = Script::GET(key);
  return row ? (*row).*name : unknown;
}

std::string missionTitle(int id) {
  const TableRow<MissionScript> mission = MissionScript::GET(id);
  return mission ? mission->GetTitle() : unknown;
}

std::string raceOf(int hero) {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(hero);
  return unit ? Lang::MSG(nameOf(unit->race)) : unknown;
}

std::string giverOf(int worldMission) {
  const TableRow<WorldMissionScript> mission = WorldMissionScript::GET(worldMission);
  return mission ? WorldMissionScript::nameOf(mission->npc) : unknown;
}

// Translates a kind, such as "mod" or "Spray".
std::string kindName(std::string kind) {
  for (char& c : kind) c = char(std::toupper(static_cast<unsigned char>(c)));
  return kind.empty() ? unknown : Lang::MSG(kind);
}

// Returns the values for {0} and {1} in the text of a place.
std::array<std::string, 2> told(Source place, const Parts& parts) {
  switch (place) {
    case Source::World:
    case Source::WorldFirstClear: return {parts[1]};
    case Source::Summon:
    case Source::SummonLoot: return {nameOfRow(parts.number(0), &StageUnitScript::name)};
    case Source::Defence:
    case Source::Fellowship: return {parts[0], parts[1]};
    case Source::LeagueBox: return {Lang::MSG("DROP_LEAGUE")};
    case Source::Attendance:
    case Source::LeagueWeekend: return {parts[0]};
    case Source::Mission: return {missionTitle(parts.number(1))};
    case Source::Research: return {nameOfRow(parts.number(0), &ResearchScript::Name)};
    case Source::ClanMission: return {nameOfRow(parts.number(0), &ClanMissionScript::name)};
    case Source::ToChips:
    case Source::Combination: return {kindName(parts[0])};
    case Source::Exploration: return {raceOf(parts.number(0)), format(Lang::MSG("TIME"), parts.number(1) == 1 ? 1 : 8)};
    case Source::StageWeekMission: return {giverOf(parts.number(0))};
    case Source::ClickSchool: return {nameOfRow(parts.number(0), &ClickSchoolScript::name)};
    case Source::Package: return {nameOfRow(parts[0], &ProductScript::title)};
    default: return {};
  }
}

const char* iconOf(Source place) {
  switch (place) {
    case Source::World:
    case Source::WorldFirstClear:
    case Source::StageRandomBall:
    case Source::StageWeekMission: return "icon_m_world";
    case Source::League:
    case Source::LeagueBox:
    case Source::LeagueWeekend: return "icon_m_league";
    case Source::Summon:
    case Source::Defence:
    case Source::SummonLoot:
    case Source::Conquest: return "icon_m_warisland";
    case Source::Ball:
    case Source::BallSuper: return "icon_m_ball";
    case Source::MessageAdmin: return "icon_m_gm";
    case Source::Attendance:
    case Source::ClickSchool: return "icon_m_lulu";
    case Source::Mission: return "icon_m_mission";
    case Source::Research: return "icon_m_research";
    case Source::RelayStationToday: return "icon_m_today";
    case Source::RelayStationGoods: return "icon_m_goods";
    case Source::ClanAttendance:
    case Source::ClanMission: return "icon_m_clan";
    case Source::ToChips:
    case Source::Combination: return "icon_m_to_chips";
    case Source::Exploration: return "icon_m_exploration";
    case Source::Fellowship: return "icon_m_fellowship";
    case Source::Package: return "icon_m_package";
    case Source::WeeklyReward:
    case Source::MonthlyReward: return "icon_weekly_reward";
    case Source::EventPush:
    case Source::EventReview:
    case Source::EventWordPoint:
    case Source::EventWord:
    case Source::EventAprilFoolLulu:
    case Source::EventAprilFoolBox: return "icon_m_event";
    default: return "";
  }
}

}  // namespace

Ref<Sprite> Record::GET_PLACE_SPRITE(Source place) {
  return Resources::Load<Sprite>(std::string("message/") + iconOf(place));
}

std::string Record::GET_PLACE_TITLE(Source place, const std::string& data) {
  const std::string title = Lang::MSG("Place" + nameOf(place));
  return "[" + tryFormat(title, nameOfRow(Parts(data).number(0), &StageDataScript::Name)).value_or(title) + "]";
}

std::string Record::GET_PLACE_DESC(Source place, const std::string& data) {
  const Parts parts(data);
  if (place == Source::Attendance && parts[0] == "0") return Lang::MSG("SUPER_PASS_ATTENDANCE_REWARD");
  const std::string text = Lang::MSG("PlaceDesc" + nameOf(place));
  const auto [first, second] = told(place, parts);
  return tryFormat(text, first, second).value_or(text);
}
