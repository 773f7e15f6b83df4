#include "modes/war_island/conquest/conquest_game_manager.h"

#include <algorithm>
#include <cmath>

#include "app/game_master.h"
#include "battle/commands/command.h"
#include "battle/commands/helper_command.h"
#include "battle/flow/current_battle.h"
#include "core/base/compress_util.h"
#include "core/tables/lang.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup_message.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/scene/clock.h"
#include "modes/war_island/conquest/boss_damage.h"
#include "modes/war_island/conquest/conquest_messages.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/conquest/untouched_stage.h"
#include "net/http_agent.h"
#include "net/http_wating.h"

using namespace engine;
using namespace Net::WebSocket;
using Stage = ConquestGameManager::Stage;

REGISTER(ConquestGameManager)

namespace {

constexpr float clockStep = 0.5f;  // seconds
constexpr float patience = 2;      // seconds until the player sees that the server's answer is late
constexpr float tolerance = 2;     // seconds that the local clock may be ahead of the server's

ConquestPartyManager& party() { return *ConquestPartyManager::Instance(); }

bool isInBattle() { return GameMaster::Instance()->LoadedScene == GameMaster::CONQUEST && !battle::isOver(); }

// Returns the seconds left by the server's clock. If the local clock is only a little ahead, it keeps its time, because
// a countdown shouldn't go back.
float secondsLeft(float local, float atServer) {
  return atServer > local && atServer < local + tolerance ? local : atServer;
}

Stage untouchedStage(const ConquestScript& row) {
  return conquest::untouchedStage(
      row, party().rank,
      {[](int id) { return SummonScript::GET(id).get(); }, [](int id) { return StageUnitScript::GET(id).get(); }});
}

}  // namespace

// ---- Game

void ConquestGameManager::ConquestStart() {
  limitTime = conquest::gameTime;
  fury = conquest::firstFury / 100.f;
  actionPoint = conquest::firstActionPoints;
  nextPoint = conquest::actionPointTime;
  StageData.clear();
  for (const TableRow<ConquestScript>& row : ConquestScript::GET_LIST()) StageData.push_back(untouchedStage(*row));
  Members.clear();
  Records.clear();
  result.reset();
  isFighting = false;
  unconfirmedReport.clear();
  forgetSignal();
  OnChangeGameData();

  cancel(&ConquestGameManager::updateTime);
  every(0, clockStep, &ConquestGameManager::updateTime);
}

void ConquestGameManager::updateTime() {
  limitTime -= clockStep;
  if (nextPoint > clockStep) nextPoint -= clockStep;  // the server reports the new point
  if (limitTime <= 0) return OnConquestStop();
  OnChangeGameData();
}

void ConquestGameManager::OnConquestStop() {
  cancel(&ConquestGameManager::updateTime);
  limitTime = 0;
  OnChangeGameData();
}

void ConquestGameManager::Update(const ConquestGameData& news) {
  const std::vector<Stage> before = std::exchange(StageData, news.stages);
  keepSignal();
  Members = news.members;
  for (const ConquestGameData::Member& one : Members) party().OnContribute(one.nickname, one.stars);
  limitTime = secondsLeft(limitTime, news.time);
  fury = float(news.fury) / 100;
  if (const ConquestGameData::Member* const own = ownEntry()) {
    actionPoint = own->action_point;
    nextPoint = secondsLeft(nextPoint, float(own->next_point));
  }

  for (const Stage& stage : StageData)
    if (std::ranges::find(before, stage) == before.end()) OnChangeStage(stage.id);
  const auto known = Records.empty() ? news.records.end() : std::ranges::find(news.records, Records.back());
  std::for_each(known == news.records.end() ? news.records.begin() : known + 1, news.records.end(),
                [this](const Record& record) { AddRecord(record); });
  if (isFighting && isDecided() && !reporting.running()) reporting = start(reportDecidedBattle());
  if (limitTime <= 0) return OnConquestStop();
  OnChangeGameData();
}

void ConquestGameManager::Finish(const Result& end) {
  Update(end.game);
  OnConquestStop();
  result = end;
  OnFinish();
}

bool ConquestGameManager::hasKingFallen() const {
  const Stage* const throne = GetStageData(conquest::throne);
  return throne && isConquered(*throne);
}

bool ConquestGameManager::isDecided() const {
  const Stage* const stage = GetStageData(SelectStageId);
  return stage && (isConquered(*stage) || hasKingFallen());
}

// Reports a battle that can't change anything any more before it ends, because what the player has done until now still
// counts.
Sequence ConquestGameManager::reportDecidedBattle() {
  co_await until([] { return GameMaster::Instance()->isLoadingComplete; });
  if (isInBattle()) ReportBattle();  // a battle that has ended reports itself
}

void ConquestGameManager::AddRecord(const Record& record) {
  Records.push_back(record);
  OnAddRecordData(record);
}

const ConquestGameData::Member* ConquestGameManager::ownEntry() const {
  const auto own = std::ranges::find(Members, UserData::Instance()->Nickname, &ConquestGameData::Member::nickname);
  return own == Members.end() ? nullptr : &*own;
}

// Rounds to the nearest integer, because 0.53 as a float would otherwise become 52.
int ConquestGameManager::furyPercent() const { return int(std::lround(fury * 100)); }

// ---- Action points

int ConquestGameManager::nextActionPoint() const { return nextPoint < limitTime ? int(std::ceil(nextPoint)) : 0; }

int ConquestGameManager::priceOfActionPoints() const {
  return ACTION_POINT_PRICE.at(std::size_t(party().rank)) * (mostActionPoints - actionPoint);
}

void ConquestGameManager::BuyActionPoint() {
  const int price = priceOfActionPoints();
  if (UserData::Instance()->Gold < price) return PopupMessage::NOT_ENOUGH_GOLD(price);
  ConquestActionPoint::REQ();
}

// ---- Stages

const Stage* ConquestGameManager::GetStageData(int id) const {
  const auto found = std::ranges::find(StageData, id, &Stage::id);
  return found == StageData.end() ? nullptr : &*found;
}

Stage ConquestGameManager::GetSelectStageData() const {
  const Stage* const stage = GetStageData(SelectStageId);
  return stage ? *stage : Stage();
}

bool ConquestGameManager::isConquered(const Stage& stage) {
  const TableRow<ConquestScript> row = ConquestScript::GET(stage.id);
  return row && stage.progress >= row->goal();
}

int ConquestGameManager::roundsLeft(const Stage& stage) {
  const int goal = ConquestScript::GET(stage.id)->goal();
  return (goal - stage.progress) * conquest::strongholdRounds / goal;
}

void ConquestGameManager::SendSignal(int id, SignalKind kind) {
  const auto stage = std::ranges::find(StageData, id, &Stage::id);
  if (stage == StageData.end() || stage->signal != None) return;
  stage->signal = kind;
  unconfirmedSignal = {id, kind};
  OnChangeStage(id);
  ConquestSignal::REQ(id, kind);
}

// Keeps the player's latest signal if the server sent the new state before it received the signal.
void ConquestGameManager::keepSignal() {
  const auto stage = std::ranges::find(StageData, unconfirmedSignal.stage, &Stage::id);
  if (stage == StageData.end()) return;
  if (stage->signal != None || isConquered(*stage)) return forgetSignal();
  stage->signal = unconfirmedSignal.kind;
}

void ConquestGameManager::repeatSignal() {
  if (unconfirmedSignal.stage != 0) ConquestSignal::REQ(unconfirmedSignal.stage, unconfirmedSignal.kind);
}

// ---- The player's battle

bool ConquestGameManager::mayFight() const {
  const bool isPlaying = party().NowState == ConquestPartyManager::Game && limitTime > 0;
  return isPlaying && actionPoint > 0 && !GetSelectStageData().stage_lock && !isDecided();
}

// Sends an unconfirmed report of the last battle first, because it would otherwise count for the new one.
void ConquestGameManager::AskForBattle() {
  if (!Nets::CONQUEST().IsOpen()) return reconnect();
  waiting.stop();
  waiting = start(waitForAnswer());
  ReportAgain();
  ConquestBattle::REQ(SelectStageId);
}

// Waits for the server's answer as long as for other replies, with the same circle, but only while the connection is
// open.
Sequence ConquestGameManager::waitForAnswer() {
  IgnoreClicks::ON(*this, HttpAgent::longestWait);
  const double now = gameClock().realTime;
  const auto waitUntil = [](double end) {
    return until([end] { return !Nets::CONQUEST().IsOpen() || gameClock().realTime >= end; });
  };
  co_await waitUntil(now + patience);
  HttpWating::ADD(*this);
  co_await waitUntil(now + HttpAgent::longestWait);
  OnAnswer();
  reconnect();
}

// Warns the player, and reconnects if the connection is closed.
void ConquestGameManager::reconnect() {
  party().ConnectSocket();
  PopupMessage::MSG_WARNING({}, Lang::MSG("CONQUEST_LINE_DOWN"));
}

bool ConquestGameManager::OnAnswer() {
  IgnoreClicks::OFF(*this);
  HttpWating::REMOVE(*this);
  const bool isAwaited = waiting.running();
  waiting.stop();
  return isAwaited;
}

// Starts the battle that the server has granted. If the player has given up waiting meanwhile, cancels it at the
// server, unless the player has asked twice and is already fighting.
void ConquestGameManager::BeginBattle() {
  if (!OnAnswer()) {
    if (!isFighting) ConquestBattleEnd::TakeBack();
    return;
  }
  reporting.stop();
  isFighting = true;
  gain.reset();
  damage.clear();
  isRefused = false;
  GameMaster::Instance()->SceneToConquest();
}

void ConquestGameManager::ReportDamage(const std::string& total) {
  damage = total;
  if (isFighting) ConquestDamage::REQ(damage);
}

void ConquestGameManager::ReportBattle() {
  if (const Ref<BossDamage> damageToBoss = findFirst<BossDamage>()) damageToBoss->report();
  if (!std::exchange(isFighting, false)) return;
  // Completes the battle log: if the player leaves early, it is still open, and `battleLog` is the previous battle's.
  Command::close();
  unconfirmedReport = CompressUtil::Compression(UIDataManager::Instance()->battleLog);
  ReportAgain();
}

// Before the login the server would refuse the report. The login's answer calls this again.
void ConquestGameManager::ReportAgain() {
  if (!unconfirmedReport.empty() && party().isLoggedIn) ConquestBattleEnd::REQ(unconfirmedReport, damage);
}

void ConquestGameManager::OnReported(const Gain& news) {
  unconfirmedReport.clear();
  gain = news;
  OnGain(news);
}

void ConquestGameManager::OnRefused(bool isKnown) {
  unconfirmedReport.clear();
  if (isKnown) return;
  isRefused = true;
  OnRefuse();
}

std::vector<int> ConquestGameManager::partyBuffs() const {
  std::vector<int> buffs;
  for (const Stage& stage : StageData)
    if (isConquered(stage)) buffs.push_back(stage.buff);
  const int bonds =
      std::clamp(party().GetSameClanCount() - conquest::leastClanMembers + 1, 0, int(conquest::clanPartyBuffs.size()));
  buffs.insert(buffs.end(), conquest::clanPartyBuffs.begin(), conquest::clanPartyBuffs.begin() + bonds);
  return buffs;
}
