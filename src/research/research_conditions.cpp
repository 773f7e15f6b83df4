/*
 * Turns a research goal into the text of its conditions, and an unmet condition's key into advice
 * on where to get what is missing. conditionsOf gets payments and progress from the goal and
 * passes them one by one to a Writer, which collects the text, the counts and the key of the first
 * unmet condition. That key is what whereToGet takes: it looks the payment up again by it, or
 * falls back to a general text. The order of writing therefore decides which condition the player
 * is sent to first.
 */
#include "research/research_conditions.h"

#include <algorithm>
#include <vector>

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ui_define.h"
#include "data/player/feats.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "research/research_script.h"

using namespace engine;

namespace {

using Payment = ResearchScript::Payment;

// A spray, mod or item to be paid, and the way to obtain it. Both are empty if its table doesn't have it.
struct Thing {
  std::string name, way;
};

std::string nameOf(const SprayScript& spray) { return spray.ColorName; }
std::string nameOf(const auto& thing) { return thing.GetNameWithColor(); }

template <class Script>
Thing lookUp(int id) {
  const TableRow<Script> row = Script::GET(id);
  return row ? Thing{nameOf(*row), row->Drop.GetObtainPath(false)} : Thing();
}

// Matches by prefix, so that "MOD1" and "MOD2" both lead to the mod table. Whatever is neither a
// spray nor a mod is looked up as an item, so currencies, whose id is 0, must be kept away from
// here.
Thing thingOf(const Payment& payment) {
  if (payment.key == "SPRAY") return lookUp<SprayScript>(payment.id);
  return payment.key.starts_with("MOD") ? lookUp<ModScript>(payment.id) : lookUp<ItemScript>(payment.id);
}

// With 5 needed and 3 reached, the 3 is red; from 5 on it is green. ResearchPanel replaces exactly
// these two colour tags, so their spelling must stay the same in both places.
std::string conditionText(const std::string& name, int needed, int now) {
  return format("{0} (<color={1}>{2}</color>)", UIDefine::TEXT_WITH_COUNT(name, needed),
                now >= needed ? "green" : "red", written(now));
}

// The key goes to firstUnmet and may be shared by several feats; text is a key for Lang. Where
// isCounted is false, the line gets neither a count nor a word for completion.
struct Words {
  Feat what;
  const char *key, *text;
  bool isCounted = true;
};
constexpr Words allWords[] = {
    {Feat::World, "WORLD", "RECORD_WORLD"},
    {Feat::League, "LEAGUE", "RECORD_LEAGUE"},
    {Feat::LeagueKills, "LEAGUE", "RECORD_TOTAL_LEAGUEKILL"},
    {Feat::LeagueFirsts, "LEAGUE", "RECORD_TOTAL_LEAGUEONE"},
    {Feat::LeagueBoxes, "LEAGUE", "RECORD_TOTAL_LEAGUEBOXOPEN"},
    {Feat::Defence, "DEFENCE", "RECORD_DEFENCE"},
    {Feat::Summon, "SUMMON", "RECORD_SUMMON"},
    {Feat::Conquest, "CONQUEST", "RECORD_CONQUEST"},
    {Feat::ConquestMissions, "CONQUEST", "RECORD_TOTAL_CONQUESTMISSION"},
    {Feat::ConquestHidden, "CONQUEST", "RECORD_TOTAL_CONQUESTHIDDEN"},
    {Feat::Stage, "WORLD", "RESEARCH_CLEARWORLD"},
    {Feat::Challenge, "WORLDCHALLENGE", "RECORD_CLEAR_CHALLENGEWORLD"},
    {Feat::LeagueGrade, "LEAGUE", "RESEARCH_CLEARLEAGUE", false},
    {Feat::DefenceRound, "DEFENCE", "RESEARCH_CLEARDEFENCE", false},
    {Feat::SummonGrade, "SUMMON", "RESEARCH_ANALISIS_SUMMON_CLEAR", false},
    {Feat::ConquestGrade, "CONQUEST", "RESEARCH_CLEARCONQUEST", false},
};

// Fills the goal's own target into the text where the feat has one. A stage or boss that its table
// doesn't have leaves its name blank, and the line is still written.
std::string nameOf(const ResearchScript& goal, const Words& words) {
  const std::string text = Lang::MSG(words.text);
  switch (words.what) {
    case Feat::World:
    case Feat::League:
    case Feat::Defence:
    case Feat::Summon:
    case Feat::Conquest: return format(Lang::MSG("BATTLES_IN_MODE"), text);
    case Feat::Stage: {
      const TableRow<StageDataScript> stage = StageDataScript::GET(goal.ClearWorld);
      return format(text, goal.ClearWorld, stage ? stage->Name : "");
    }
    case Feat::Challenge: return format(text, goal.ClearChallengeWorld);
    case Feat::LeagueGrade: return format(text, goal.ClearLeague);
    case Feat::DefenceRound: return format(text, goal.ClearDefence);
    case Feat::SummonGrade: {
      const TableRow<StageUnitScript> boss = StageUnitScript::GET(goal.ClearSummonID);
      return format(text, boss ? boss->name : "", goal.ClearSummon);
    }
    case Feat::ConquestGrade: return format(text, goal.ClearConquest);
    default: return text;
  }
}

struct Writer {
  ResearchConditions written;

  void heading(const char* key) {
    written.text += format("{0}[{1}]\n", written.text.empty() ? "" : "\n", Lang::MSG(key));
  }
  // Keeps the key of the first unmet line; later ones only lower the share of met to count.
  void line(const std::string& key, const std::string& text, bool isMet) {
    written.text += text + "\n";
    ++written.count;
    written.met += isMet;
    if (!isMet && written.firstUnmet.empty()) written.firstUnmet = key;
  }
};

// The heading comes with the first payment of a kind: "MOD1" writes it and "MOD2" follows beneath.
// The payments must therefore arrive with the number 1 ahead of the others of its kind.
void write(Writer& writer, const Payment& payment) {
  const auto& [key, id, needed, held] = payment;
  if (key == "SPRAY") writer.heading("SPRAY");
  if (key == "MOD1") writer.heading("MOD");
  if (key == "ITEM1") writer.heading("ITEM");
  writer.line(key,
              id > 0 ? conditionText(thingOf(payment).name, needed, held)
                     : UIDefine::TEXT_WITH_GOAL(Lang::MSG(key), held, needed),
              held >= needed);
}

void write(Writer& writer, const ResearchScript& goal, const Progress& progress) {
  // The result of the search is used unchecked, so every feat that gets here needs a row in
  // allWords. Feat::Sync has none, which is why conditionsOf writes it separately.
  const Words& words = *std::ranges::find(allWords, progress.what, &Words::what);
  std::string text = nameOf(goal, words);
  // A goal of 10 battles with 4 fought shows the count 4 in red. A goal of 1 shows no count, just
  // the word for completion once it is reached.
  if (words.isCounted && progress.needed > 1)
    text = conditionText(text, progress.needed, progress.reached);
  else if (words.isCounted && progress.isReached())
    text += " " + Lang::MSG("RECORD_CLEAR");
  writer.line(words.key, text, progress.isReached());
}

}  // namespace

ResearchConditions conditionsOf(const ResearchScript& goal) {
  const std::vector<Payment> payments = goal.payments();
  // The first payment with id 0 ends the things and starts the currencies. This split holds only
  // while payments() lists all things first.
  const auto currencies = std::ranges::find(payments, 0, &Payment::id);
  const std::vector<Progress> goals = goal.progress(UserRecord::Instance()->feats());
  // Feats after Sync would not be written, so progress() has to put it last.
  const auto sync = std::ranges::find(goals, Feat::Sync, &Progress::what);
  Writer writer;
  for (const Payment& thing : std::ranges::subrange(payments.begin(), currencies)) write(writer, thing);
  // Written even if nothing follows, so the text is never empty. Whether a goal has conditions is
  // told by count.
  writer.heading("Etc");
  for (const Progress& feat : std::ranges::subrange(goals.begin(), sync)) write(writer, goal, feat);
  for (const Payment& currency : std::ranges::subrange(currencies, payments.end())) write(writer, currency);
  if (sync != goals.end()) {
    writer.heading("Sync");
    writer.line("SYNC", UserData::SYNC_WITH_COLOR_FOR_RATE(goal.Sync), sync->isReached());
  }
  return writer.written;
}

// A key such as "LEAGUE" or "GOLD" yields no thing: the title stays empty and the text comes from
// "RESEARCH_CONDITION_LEAGUE" or "RESEARCH_CONDITION_GOLD". The same text key is used for a thing
// without a known way to obtain it.
ResearchTrace whereToGet(const ResearchScript& goal, const std::string& key) {
  const std::vector<Payment> payments = goal.payments();
  const auto payment = std::ranges::find(payments, key, &Payment::key);
  const Thing thing = payment != payments.end() && payment->id > 0 ? thingOf(*payment) : Thing();
  return {thing.name, thing.way.empty() ? Lang::MSG("RESEARCH_CONDITION_" + key) : thing.way};
}
