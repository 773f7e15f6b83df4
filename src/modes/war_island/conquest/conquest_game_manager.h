// The running conquest. It lives on this device alone: the server hears nothing of it, and no battle writes into it.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "engine/base/date.h"
#include "engine/base/event.h"

class ConquestGameManager : public Singleton<ConquestGameManager> {
  COMPONENT(ConquestGameManager, Singleton<ConquestGameManager>)

  enum SignalKind { None = 0, Battle = 1, Help = 2 };

  struct Stage {
    int id = 0;
    int progress = 0;  // of 5, or in percent for bosses and hidden ones
    int play_count = 0;
    SignalKind signal = None;
    int signal_number = 0;
    bool stage_lock = false;
    int mission = 0;
    int buff = 0;
    int named_id = 0;           // the boss
    std::string named_hp = {};  // what is left of it and of its parts: "1500,300,300,0,0,0,0,0,0"
  };
  struct Record {
    int id = 0;  // the stage
    bool result = false;
    std::string nickname;
    engine::Date time;
  };

  static constexpr int mostActionPoints = 5;
  static constexpr std::array ACTION_POINT_PRICE{10000, 20000, 40000, 60000, 100000, 150000};  // gold, by grade

  std::vector<Stage> StageData;
  int SelectStageId = 0;  // 0: none

  static inline engine::Event<int> OnChangeStage;
  static inline engine::Event<> OnChangeGameData;
  static inline engine::Event<const Record&> OnAddRecordData;

  void ConquestStart();
  void OnConquestStop();

  float LimitTime() const { return limitTime; }    // seconds
  float SkeletonKingFury() const { return fury; }  // of 1
  int ActionPoint() const { return actionPoint; }
  int priceOfActionPoints() const;  // of all that are missing
  void BuyActionPoint();            // asks for the gold, and takes none

  const Stage* GetStageData(int id) const;  // none when there is no such stage
  Stage GetSelectStageData() const;         // an empty one then
  int GetSummonId() const { return GetSelectStageData().named_id; }
  void SendSignal(int id, SignalKind kind);  // the first one stays
  void AddRecord();                          // a sample

 private:
  void updateTime();

  float limitTime = 0, fury = 0;
  int actionPoint = 0;
};
