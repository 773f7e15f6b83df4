#include "data/tables/buff_string.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/tables/buff_kind.h"
#include "data/tables/buff_script.h"
#include "engine/base/format.h"

using engine::format;

namespace {

const TableFile<BuffString> file("buff_string");

std::string number(float value) { return written(value, "0.##"); }

// Describes a buff that gives another one below a share of hit points: "Below 30% HP: Shield 20% (5s), 1 time". `timer`
// is the id of that other buff. If it is of the same kind, it is left out, as two such buffs could describe each other
// endlessly.
std::string thresholdText(float value, float timer, float value2) {
  const TableRow<BuffScript> gained = BuffScript::GET(int(timer));
  const bool known = gained && gained->Kind != Unit::BUFF_KIND::BUFF_HP_UNDER_GET;
  return format(Lang::MSG("BUFF_HP_UNDER_GET_TO_STRING"), number(value), known ? gained->BuffToString() : "",
                number(value2));
}

}  // namespace

void BuffString::read(Cells& row) {
  row.read(id, 0, 9999);
  row.text(parameter, "parameter");
  row.read(output, 0, 3);
  row.read(type, 16);
}

std::string BuffString::BuffToString(float value, float timer, float value2) const {
  const auto kind = Unit::BUFF_KIND(id);
  if (kind == Unit::BUFF_KIND::BUFF_HP_UNDER_GET) return thresholdText(value, timer, value2);

  const std::string seconds = Lang::MSG("sec");
  if (kind == Unit::BUFF_KIND::BUFF_KNOCK_DOWN_TIME)
    return parameter + " " + (value > 0 ? "+" : "") + number(value) + seconds;

  const bool hasUnit = type != "0", isReduction = output == 3, isShownWithoutUnit = output == 1;
  std::string text = parameter;
  if (hasUnit)
    text += " " + std::string(isReduction ? "-" : "") + number(value) + type;
  else if (isShownWithoutUnit)
    text += " " + number(value);
  if (timer != 0) text += " (" + number(timer) + seconds + ")";
  return text;
}
