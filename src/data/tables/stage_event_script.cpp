#include "data/tables/stage_event_script.h"

#include <algorithm>

#include "engine/base/number.h"

namespace {

const TableFile<StageEventScript> file("stage_event");

using Direction = StageEventScript::SCREEN_DIRECTION;

template <class Condition>
TableRow<StageEventScript> first(const Condition& condition) {
  const StageEventScript::Events& all = StageEventScript::GET_LIST();
  const auto event = std::ranges::find_if(all, [&](const auto& row) { return condition(*row); });
  return event == all.end() ? nullptr : *event;
}

bool isDefence(const StageEventScript& event, StageEventScript::DEFENCE_KIND kind) {
  return event.sort == StageEventScript::SORT::DEFENCE && event.defence_kind == kind;
}

}  // namespace

void StageEventScript::read(Cells& row) {
  row.read(ID, 0);
  row.read(sort);
  row.read(defence_kind);
  row.read(defence_buff_id, 0, 999);
  row.read(MAIN_STAGE, 0, 99);
  row.read(SUB_STAGE, 0, 99);
  row.read(SECTION, 0, 99);
  row.read(section_kind);
  row.read(direction_kind);

  row.read(character_left, 32);
  row.text(character_left_name, "character_left_name");
  row.read(character_left_alpha, 0, 1);
  row.read(character_right, 32);
  row.text(character_right_name, "character_right_name");
  row.read(character_right_alpha, 0, 1);
  row.read(description_type);
  for (const char* property : {"desc1", "desc2", "desc3"}) {
    std::string line;
    row.text(line, property);
    if (!line.empty() && line != "0") descriptions.push_back(line);
  }
  row.read(description_cycle, 0, 99);
  row.read(description_kind);
  row.read(isLock, 0, 1);

  row.read(sound_id, 32);
  row.read(sound_probability, 0, 100);

  row.read(screen_direction);
  row.read(screen_direction_speed, 0, 9.9f);
  row.read(screen_direction_value, 32);
  row.read(screen_direction_value2, 0, 9999);
}

void StageEventScript::GetAllCurrentEvents(int stage, int subStage, Events& events) {
  events.clear();
  std::ranges::copy_if(GET_LIST(), std::back_inserter(events), [&](const TableRow<StageEventScript>& event) {
    return event->MAIN_STAGE == stage && event->SUB_STAGE == subStage;
  });
}

TableRow<StageEventScript> StageEventScript::FindDefenceEvent(DEFENCE_KIND kind, int buff_id) {
  return first(
      [&](const StageEventScript& event) { return isDefence(event, kind) && event.defence_buff_id == buff_id; });
}

TableRow<StageEventScript> StageEventScript::FindDefenceWaveEvent(DEFENCE_KIND kind, int id) {
  return first([&](const StageEventScript& event) { return isDefence(event, kind) && event.ID == id; });
}

std::vector<StageEventScript::Group> StageEventScript::FindHeros(int stage, int subStage) {
  std::vector<Group> groups;
  Events events;
  GetAllCurrentEvents(stage, subStage, events);
  for (const TableRow<StageEventScript>& event : events) {
    if (event->direction_kind != DIRECTION_KIND::SCREEN) continue;
    const Group group = event->screen_direction == Direction::SKILL_PLAY
                            ? setEventHeroList(event->screen_direction_value2)
                            : setEventHeroList(event->screen_direction_value);
    if (!checkExistEventHeroSet(groups, group)) groups.push_back(group);
  }
  return groups;
}

bool StageEventScript::checkExistEventHeroSet(const std::vector<Group>& groups, const Group& group) {
  const auto holds = [](const Group& all) { return [&all](int id) { return std::ranges::count(all, id) > 0; }; };
  return std::ranges::any_of(groups, [&](const Group& other) {
    return other.size() == group.size() && std::ranges::all_of(group, holds(other)) &&
           std::ranges::all_of(other, holds(group));
  });
}

StageEventScript::Group StageEventScript::setEventHeroList(const std::vector<std::string>& ids) {
  Group group;
  for (const std::string& id : ids)
    if (const std::optional<int> number = engine::parseInt(id)) group.push_back(*number);
  return group;
}

Direction StageEventScript::GetSameTimeDirection(Direction direction) {
  switch (direction) {
    case Direction::CENTER_LEFT_PREV_TO_NEXT_SECTION_AND_MSG:
      return Direction::CENTER_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG;
    case Direction::CENTER_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG:
      return Direction::CENTER_LEFT_PREV_TO_NEXT_SECTION_AND_MSG;
    case Direction::EDGE_LEFT_PREV_TO_NEXT_SECTION_AND_MSG: return Direction::EDGE_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG;
    case Direction::EDGE_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG: return Direction::EDGE_LEFT_PREV_TO_NEXT_SECTION_AND_MSG;
    default: return Direction::NO;
  }
}
