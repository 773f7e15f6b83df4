#include "modes/war_island/conquest/conquest_game_manager.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "core/ui/popup_message.h"
#include "data/player/user_data.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"

using namespace engine;
using Stage = ConquestGameManager::Stage;

REGISTER(ConquestGameManager)

namespace {

constexpr float gameTime = 1200, clockStep = 0.5f;  // seconds
constexpr float firstFury = 0.2f;
constexpr int firstActionPoints = 3;
constexpr int lastMission = 6;
constexpr int stageBuff = 7116;
constexpr int throneStage = 17, throneBoss = 9400, usualBoss = 9410;
constexpr std::size_t hitPointEntries = 9;  // the core and eight parts
constexpr const char* sampleNickname = "Doodle";

int grade() { return ConquestPartyManager::Instance()->rank; }

std::string fullHitPoints(int bossId, int rank) {
  std::vector<int> all;
  const auto add = [&](int id) {
    const TableRow<StageUnitScript> unit = StageUnitScript::GET(id);
    all.push_back(unit ? int(unit->GetSuperMonsterHPByRank(rank)) : 0);
  };
  if (const TableRow<SummonScript> boss = SummonScript::GET(bossId)) {
    add(boss->id);
    for (const SummonPartInfo& part : boss->partsInfos)
      if (part.partId >= 1) add(part.partId);
  }
  all.resize(hitPointEntries);
  return joinIds(all);
}

Stage untouchedStage(int id) {
  const int boss = id == throneStage ? throneBoss : usualBoss;
  return {.id = id,
          .mission = std::clamp(id - 1, 1, lastMission),
          .buff = stageBuff,
          .named_id = boss,
          .named_hp = fullHitPoints(boss, ConquestScript::GET_RANK(id, grade()))};
}

}  // namespace

void ConquestGameManager::ConquestStart() {
  limitTime = gameTime;
  fury = firstFury;
  actionPoint = firstActionPoints;
  StageData.clear();
  for (int id = 1; id <= ConquestScript::CONQUEST_STAGE_MAX(); ++id) StageData.push_back(untouchedStage(id));
  OnChangeGameData();

  cancel(&ConquestGameManager::updateTime);
  every(0, clockStep, &ConquestGameManager::updateTime);
}

void ConquestGameManager::updateTime() {
  limitTime -= clockStep;
  if (limitTime <= 0) return OnConquestStop();
  OnChangeGameData();
}

void ConquestGameManager::OnConquestStop() {
  cancel(&ConquestGameManager::updateTime);
  limitTime = 0;
  OnChangeGameData();
}

int ConquestGameManager::priceOfActionPoints() const {
  return ACTION_POINT_PRICE.at(std::size_t(grade())) * (mostActionPoints - actionPoint);
}

void ConquestGameManager::BuyActionPoint() {
  const int price = priceOfActionPoints();
  if (UserData::Instance()->Gold < price) return PopupMessage::NOT_ENOUGH_GOLD(price);
  actionPoint = mostActionPoints;
  OnChangeGameData();
}

const Stage* ConquestGameManager::GetStageData(int id) const {
  const auto found = std::ranges::find(StageData, id, &Stage::id);
  return found == StageData.end() ? nullptr : &*found;
}

Stage ConquestGameManager::GetSelectStageData() const {
  const Stage* const stage = GetStageData(SelectStageId);
  return stage ? *stage : Stage();
}

void ConquestGameManager::SendSignal(int id, SignalKind kind) {
  const auto stage = std::ranges::find(StageData, id, &Stage::id);
  if (stage == StageData.end() || stage->signal != None) return;
  stage->signal = kind;
  OnChangeStage(id);
}

void ConquestGameManager::AddRecord() { OnAddRecordData({1, false, sampleNickname, Date::localNow()}); }
