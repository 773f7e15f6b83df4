// The running conquest, as the server tells it. Between two of its messages the clock runs on here.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "engine/base/event.h"
#include "modes/war_island/conquest/conquest_game_data.h"
#include "rules/conquest.h"

class PopupMessage;

class ConquestGameManager : public Singleton<ConquestGameManager> {
  COMPONENT(ConquestGameManager, Singleton<ConquestGameManager>)

  using SignalKind = ConquestGameData::SignalKind;
  using enum ConquestGameData::SignalKind;
  using Stage = ConquestGameData::Stage;
  using Record = ConquestGameData::Record;

  // What the player's last battle has brought the party.
  struct Gain {
    int stage = 0;
    bool won = false;
    int progress = 0;  // of the stage's goal
    int stars = 0;     // for the player's own sum
    bool hasDoneMission = false, hasConquered = false;
    int struck = 0, starsThere = 0;  // percent of a boss, and what that has brought, in all battles there
    int pointsBack = 0;              // others were quicker: it is no defeat, and has cost nothing
  };
  struct Result {
    bool won = false;       // the king has fallen
    int gold = 0, mod = 0;  // of the player's box
    int box = 0;            // the number of its picture, from 1
    ConquestGameData game;
  };

  static constexpr int mostActionPoints = conquest::mostActionPoints;
  static constexpr auto& ACTION_POINT_PRICE = conquest::actionPointPrice;

  std::vector<Stage> StageData;
  std::vector<ConquestGameData::Member> Members;  // in the order of the party
  std::vector<Record> Records;                    // the earliest first
  int SelectStageId = 0;                          // 0: none
  std::optional<Gain> gain;                       // of the last battle, once the server has read its report
  bool isRefused = false;                         // that report came too late to count
  bool hasHelp = false;                           // friends strike the boss of the battle, too
  std::optional<Result> result;                   // once the game is over, until the party is left

  static inline engine::Event<int> OnChangeStage;
  static inline engine::Event<> OnChangeGameData;
  static inline engine::Event<const Record&> OnAddRecordData;
  static inline engine::Event<const Gain&> OnGain;  // the server has read the report of the player's battle
  static inline engine::Event<> OnRefuse;           // or hasn't let it count
  static inline engine::Event<> OnFinish;           // there is a result

  void ConquestStart();
  void OnConquestStop();
  void Update(const ConquestGameData& news);
  void Finish(const Result& end);

  float LimitTime() const { return limitTime; }    // seconds
  float SkeletonKingFury() const { return fury; }  // of 1
  int furyPercent() const;
  int ActionPoint() const { return actionPoint; }
  int nextActionPoint() const;      // seconds until one returns; 0 when none does before the end
  int priceOfActionPoints() const;  // of all that are missing
  void BuyActionPoint();

  const Stage* GetStageData(int id) const;  // none when there is no such stage
  Stage GetSelectStageData() const;         // an empty one then
  int GetSummonId() const { return GetSelectStageData().named_id; }
  std::string placeOf(const std::string& member) const;  // where he fights now; empty for nowhere
  static bool isConquered(const Stage& stage);
  static int roundsLeft(const Stage& stage);  // of a stronghold
  bool hasKingFallen() const;
  bool isDecided() const;                    // by his fall, or because the selected stage is conquered
  void SendSignal(int id, SignalKind kind);  // the first one stays
  void AddRecord(const Record& record);

  // The player's battle. The server lets it begin, and hears of its end, also when it was left.
  bool mayFight() const;  // at the selected stage, as far as it is known here
  void AskForBattle();
  bool OnAnswer();  // returns whether it was still awaited
  void BeginBattle();
  void LeaveBattle();  // for the map
  void TellBlows(const ConquestGameData::Blows& blows) const;
  void ReportBattle();
  void ReportAgain();                                                      // when the connection was lost meanwhile
  bool hasBattle() const { return isFighting || !unheardReport.empty(); }  // that the server doesn't know the end of
  void OnReported(const Gain& news);
  void OnRefused(bool isKnown);

  std::vector<int> partyBuffs() const;               // for every battle
  const ConquestGameData::Member* ownEntry() const;  // none before the server has told of the party

 private:
  void updateTime();
  void tellOfSignals(const std::vector<Stage>& before) const;
  engine::Sequence callBack();
  bool endsByItself() const;  // the battle, once its stage is conquered
  void tellOfDeadLine();

  float limitTime = 0, fury = 0, nextPoint = 0;
  int actionPoint = 0;
  bool isFighting = false;
  std::string unheardReport;
  engine::SequenceHandle calling;
};
