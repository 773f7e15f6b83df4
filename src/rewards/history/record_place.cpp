// Where something came from, as a picture and in words.
#include <array>
#include <sstream>

#include "community/clan/clan_mission_script.h"
#include "core/tables/lang.h"
#include "core/assets/resources.h"
#include "data/tables/mission_script.h"
#include "rewards/history/record_view.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "data/tables/world_mission.h"
#include "shop/store/product_script.h"
#include "shop/research/research_script.h"
#include "tutorial/click_school_script.h"

using namespace engine;
using Place = RecordTypes::Place;

namespace {

// The parts of an entry's text; what is missing is empty or 0.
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

// Names of what has left the tables since then.
constexpr const char* unknown = "?";

template <class Script, class Key>
std::string nameOfRow(const Key& key, std::string Script::*name) {
  const TableRow<Script> row = Script::GET(key);
  return row ? (*row).*name : unknown;
}

std::string missionTitle(int slot) {
  const TableRow<MissionScript> mission =
      slot >= 0 && slot < UserRecord::MISSION_MAX ? UserRecord::Instance()->GetMission(slot) : nullptr;
  return mission ? mission->GetTitle() : unknown;
}

std::string raceOf(int hero) {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(hero);
  return unit ? Lang::MSG(nameOf(unit->race)) : unknown;
}

std::string giverOf(int worldMission) {
  const TableRow<WorldMissionScript> mission = WorldMissionScript::GET(worldMission);
  return mission ? Lang::MSG(nameOf(mission->npc) + "_NAME") : unknown;
}

// "mod", "Spray" and so on.
std::string kindName(std::string kind) {
  for (char& c : kind) c = char(std::toupper(static_cast<unsigned char>(c)));
  return kind.empty() ? unknown : Lang::MSG(kind);
}

// What the place's text tells: {0} and {1}.
std::array<std::string, 2> told(Place place, const Parts& parts) {
  switch (place) {
    case Place::World:
    case Place::WorldFirstClear: return {parts[1]};
    case Place::Summon:
    case Place::SummonLoot: return {nameOfRow(parts.number(0), &StageUnitScript::name)};
    case Place::Defence:
    case Place::Fellowship: return {parts[0], parts[1]};
    case Place::LeagueBox: return {Lang::MSG("DROP_LEAGUE")};
    case Place::Attendance:
    case Place::LeagueWeekend: return {parts[0]};
    case Place::Mission: return {missionTitle(parts.number(0))};
    case Place::Research: return {nameOfRow(parts.number(0), &ResearchScript::Name)};
    case Place::ClanMission: return {nameOfRow(parts.number(0), &ClanMissionScript::name)};
    case Place::ToChips:
    case Place::Combination: return {kindName(parts[0])};
    case Place::Exploration: return {raceOf(parts.number(0)), format(Lang::MSG("TIME"), parts.number(1) == 1 ? 1 : 8)};
    case Place::StageWeekMission: return {giverOf(parts.number(0))};
    case Place::ClickSchool: return {nameOfRow(parts.number(0), &ClickSchoolScript::name)};
    case Place::Package: return {nameOfRow(parts[0], &ProductScript::title)};
    default: return {};
  }
}

const char* iconOf(Place place) {
  switch (place) {
    case Place::World:
    case Place::WorldFirstClear:
    case Place::StageRandomBall:
    case Place::StageWeekMission: return "icon_m_world";
    case Place::League:
    case Place::LeagueBox:
    case Place::LeagueWeekend: return "icon_m_league";
    case Place::Summon:
    case Place::Defence:
    case Place::SummonLoot: return "icon_m_warisland";
    case Place::Ball:
    case Place::BallSuper: return "icon_m_ball";
    case Place::MessageAdmin: return "icon_m_gm";
    case Place::Attendance:
    case Place::ClickSchool: return "icon_m_lulu";
    case Place::Mission: return "icon_m_mission";
    case Place::Research: return "icon_m_research";
    case Place::RelayStationToday: return "icon_m_today";
    case Place::RelayStationGoods: return "icon_m_goods";
    case Place::ClanAttendance:
    case Place::ClanMission: return "icon_m_clan";
    case Place::ToChips:
    case Place::Combination: return "icon_m_to_chips";
    case Place::Exploration: return "icon_m_exploration";
    case Place::Fellowship: return "icon_m_fellowship";
    case Place::Package: return "icon_m_package";
    case Place::WeeklyReward:
    case Place::MonthlyReward: return "icon_weekly_reward";
    case Place::EventPush:
    case Place::EventReview:
    case Place::EventWordPoint:
    case Place::EventWord:
    case Place::EventAprilFoolLulu:
    case Place::EventAprilFoolBox: return "icon_m_event";
    default: return "";
  }
}

}  // namespace

Ref<Sprite> Record::GET_PLACE_SPRITE(Place place) {
  return Resources::Load<Sprite>(std::string("message/") + iconOf(place));
}

std::string Record::GET_PLACE_TITLE(Place place, const std::string& data) {
  const std::string title = Lang::MSG("Place" + nameOf(place));
  return "[" + tryFormat(title, nameOfRow(Parts(data).number(0), &StageDataScript::Name)).value_or(title) + "]";
}

std::string Record::GET_PLACE_DESC(Place place, const std::string& data) {
  const Parts parts(data);
  if (place == Place::Attendance && parts[0] == "0") return Lang::MSG("SUPER_PASS_ATTENDANCE_REWARD");
  const std::string text = Lang::MSG("PlaceDesc" + nameOf(place));
  const auto [first, second] = told(place, parts);
  return tryFormat(text, first, second).value_or(text);
}
