#include "battle/units/hit_event.h"

#include "battle/commands/command_parameters.h"

HitEvent HitEvent::read(const CommandParameters& p) {
  const auto flag = [&p](int index) { return p.asInt(index) == 1; };
  return {p.asUnit(0), p.asInt(1), flag(2), flag(3), flag(4), flag(5), flag(6)};
}

CommandParameters HitEvent::parameters() const {
  return {attacker, damage, int(critical), int(skill), int(secondary), int(knocked), int(chain)};
}
