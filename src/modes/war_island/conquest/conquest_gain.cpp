#include "modes/war_island/conquest/conquest_gain.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/conquest/conquest_texts.h"
#include "rules/conquest.h"

using namespace engine;
using Stage = ConquestGameManager::Stage;

REGISTER(ConquestGain)

namespace {

constexpr float patience = 4;  // seconds until the player is told that the server's answer is late

ConquestGameManager& game() { return *ConquestGameManager::Instance(); }

// Whether the player has fought in this conquest. Otherwise the king's fall brings him no box.
bool hasFought() { return game().ownEntry() && game().ownEntry()->battles > 0; }

std::string gainOf(const ConquestGameManager::Gain& gain, const ConquestScript& row, const Stage& stage) {
  const bool isConquered = ConquestGameManager::isConquered(stage);
  if (game().hasKingFallen() && gain.isVoid && stage.id != conquest::throne) return Lang::MSG("CONQUEST_GAIN_REFUSED");
  if (game().hasKingFallen()) return Lang::MSG(hasFought() ? "CONQUEST_GAIN_KING" : "CONQUEST_END_NO_SHARE");
  if (gain.hasConquered && game().LimitTime() <= 0) return "";  // the title says it
  if (gain.hasConquered) return format(Lang::MSG("CONQUEST_GAIN_BUFF"), conquest::buffText(stage.buff));
  if (isConquered && gain.stars > 0) return Lang::MSG("CONQUEST_GAIN_TOGETHER");
  if (isConquered) return Lang::MSG(gain.isVoid ? "CONQUEST_GAIN_EARLIER" : "CONQUEST_GAIN_SINCE");
  if (gain.progress == 0) return Lang::MSG("CONQUEST_GAIN_NONE");
  if (stage.play_count > 0) return Lang::MSG("CONQUEST_GAIN_SHARED");
  const bool isBoss = row.isBossStage(), isStronghold = row.stage_kind == ConquestScript::CONTROL;
  const std::string part = Lang::MSG(isBoss         ? "CONQUEST_GAIN_WOUNDS"
                                     : isStronghold ? "CONQUEST_GAIN_ROUNDS"
                                                    : "CONQUEST_GAIN_PART");
  if (game().LimitTime() <= 0) return part;
  return twoWords(part, Lang::MSG(isBoss ? "CONQUEST_GAIN_FINISH" : "CONQUEST_GAIN_REST"));
}

const char* titleOf(const ConquestGameManager::Gain& gain, const Stage& stage) {
  if (game().hasKingFallen()) return "CONQUEST_END_WON";
  if (!gain.won) return "CONQUEST_GAIN_TITLE";
  return ConquestGameManager::isConquered(stage) ? "CONQUEST_GAIN_CONQUERED" : "CONQUEST_GAIN_UNFINISHED";
}

}  // namespace

void ConquestGain::onCreated() {
  listen(ConquestGameManager::OnGain, &ConquestGain::OnGain);
  listen(ConquestGameManager::OnRefuse, &ConquestGain::OnRefuse);
  listen(ConquestGameManager::OnChangeGameData, &ConquestGain::OnChangeGameData);
}

void ConquestGain::onEnabled() {
  Contribute->setText("");
  showStage();
  show(Lang::MSG("CONQUEST_GAIN_WAIT"), "");
  if (game().gain) return OnGain(*game().gain);
  if (game().isRefused) return OnRefuse();
  after(patience, &ConquestGain::tellOfLateNews);
}

// The battle's report is sent again as soon as the connection is back.
void ConquestGain::tellOfLateNews() { show(Lang::MSG("CONQUEST_GAIN_WAIT"), Lang::MSG("CONQUEST_GAIN_LATE")); }

void ConquestGain::OnGain(const ConquestGameManager::Gain& gain) {
  const TableRow<ConquestScript> row = ConquestScript::GET(gain.stage);
  const Stage* const stage = game().GetStageData(gain.stage);
  if (!activeAndEnabled() || !row || !stage) return;
  cancel(&ConquestGain::tellOfLateNews);
  Contribute->setText(format("+{0}", gain.stars));
  std::string what = gainOf(gain, *row, *stage);
  const char* const damage = gain.starsThere > gain.stars ? "CONQUEST_GAIN_DAMAGE_STARS" : "CONQUEST_GAIN_DAMAGE";
  if (row->isBossStage() && gain.percentThere > 0)
    what = twoWords(format(Lang::MSG(damage), gain.percentThere, gain.starsThere), what);
  if (gain.hasDoneMission) what += (what.empty() ? "" : "\n") + Lang::MSG("CONQUEST_GAIN_MISSION");
  show(Lang::MSG(titleOf(gain, *stage)), what);
}

// The report may have been refused because the king has fallen to another member in the meantime.
void ConquestGain::OnRefuse() {
  if (!activeAndEnabled()) return;
  cancel(&ConquestGain::tellOfLateNews);
  const bool isWon = game().result && game().result->won;
  show(Lang::MSG(isWon ? "CONQUEST_END_WON" : "CONQUEST_GAIN_TITLE"), Lang::MSG("CONQUEST_GAIN_REFUSED"));
}

// Other members may change the stage while the player reads the result, and the time may run out.
void ConquestGain::OnChangeGameData() {
  if (!activeAndEnabled()) return;
  showStage();
  if (game().gain) OnGain(*game().gain);
}

void ConquestGain::showStage() const {
  const TableRow<ConquestScript> row = ConquestScript::GET(game().SelectStageId);
  const Stage* const stage = game().GetStageData(game().SelectStageId);
  if (!row || !stage) return;
  StageIcon->setSprite(conquest::iconOf(*row, false));
  Progress->setText(conquest::progressText(*row, *stage));
}

void ConquestGain::show(const std::string& title, const std::string& desc) const {
  Title->setText(title);
  Desc->setText(desc);
}
