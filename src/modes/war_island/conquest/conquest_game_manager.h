// The state of the running conquest, as the server sends it. Between two messages the clock runs on locally.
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
  using Gain = ConquestGameData::Gain;

  struct Result {
    bool won = false;       // whether the king has fallen
    int gold = 0, mod = 0;  // content of the player's box; mod 0: none
    int box = 0;            // number of the box's picture, from 1
    ConquestGameData game;
  };

  static constexpr int mostActionPoints = conquest::mostActionPoints;
  static constexpr auto& ACTION_POINT_PRICE = conquest::actionPointPrice;

  std::vector<Stage> StageData;
  std::vector<ConquestGameData::Member> Members;  // in the order of the party
  std::vector<Record> Records;                    // oldest first
  int SelectStageId = 0;                          // 0: none
  std::optional<Gain> gain;                       // result of the last battle, once the server has answered its report
  bool isRefused = false;        // whether the server has refused that report, e.g. because the game had ended
  std::optional<Result> result;  // set when the game is over, until the next one starts

  static inline engine::Event<int> OnChangeStage;
  static inline engine::Event<> OnChangeGameData;
  static inline engine::Event<const Record&> OnAddRecordData;
  // The server has accepted the report of the player's battle, or other members have changed its gain since.
  static inline engine::Event<const Gain&> OnGain;
  static inline engine::Event<> OnRefuse;  // the server has refused the report
  static inline engine::Event<> OnFinish;  // the game is over, and `result` is set

  void ConquestStart();
  void OnConquestStop();
  void Update(const ConquestGameData& news);
  void Finish(const Result& end);

  float LimitTime() const { return limitTime; }    // seconds left
  float SkeletonKingFury() const { return fury; }  // 0 to 1
  int furyPercent() const;
  int ActionPoint() const { return actionPoint; }
  int nextActionPoint() const;      // seconds until the next one is added; 0 if none will be before the end
  int priceOfActionPoints() const;  // gold for all points that are missing
  void BuyActionPoint();

  const Stage* GetStageData(int id) const;  // nullptr if there is no such stage
  Stage GetSelectStageData() const;         // an empty stage if none is selected
  int GetSummonId() const { return GetSelectStageData().named_id; }
  static bool isConquered(const Stage& stage);
  static int roundsLeft(const Stage& stage);  // rounds until a control point is conquered
  bool hasKingFallen() const;
  // Whether the selected stage is conquered or the king has fallen, so that a battle there changes nothing.
  bool isDecided() const;
  void SendSignal(int id, SignalKind kind);        // does nothing if the stage has a signal already
  void forgetSignal() { unconfirmedSignal = {}; }  // called if the server has refused the latest signal
  void repeatSignal();  // sends an unconfirmed signal again, because it may have been lost with the connection
  void AddRecord(const Record& record);

  // The player's battle. The server grants its start and gets a report of its end, also if the player leaves it early.
  bool mayFight() const;  // at the selected stage, as far as the client knows
  void AskForBattle();
  bool OnAnswer();  // handles the server's answer; returns false if none was awaited, e.g. after the timeout
  void BeginBattle();
  void ReportDamage(const std::string& total);
  std::string damage;  // to the battle's boss, as last reported
  void ReportBattle();
  void ReportAgain();  // sends an unconfirmed report again, e.g. after the connection was lost
  // Whether a battle is running, or its report is unconfirmed.
  bool hasBattle() const { return isFighting || !unconfirmedReport.empty(); }
  void OnReported(const Gain& news);
  void OnRefused(bool isKnown);

  std::vector<int> partyBuffs() const;  // ids of the buffs that the party has in every battle
  // The player's entry in Members; nullptr until the server has sent it.
  const ConquestGameData::Member* ownEntry() const;

 private:
  void updateTime();
  void keepSignal();
  engine::Sequence reportDecidedBattle();
  engine::Sequence waitForAnswer();
  void reconnect();

  float limitTime = 0, fury = 0, nextPoint = 0;
  int actionPoint = 0;
  // The player's latest signal, until the server has confirmed it.
  struct {
    int stage = 0;  // 0: none
    SignalKind kind = None;
  } unconfirmedSignal;
  bool isFighting = false;
  std::string unconfirmedReport;
  engine::SequenceHandle reporting, waiting;
};
