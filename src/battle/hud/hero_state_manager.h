// Keeps a gauge over a unit's head. The gauge is an object of its own, on the battle screen's layer for the unit's
// side.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/math.h"

class HPGaugeHandler;
class StageUnitStatus;

class HeroStateManager : public engine::Component {
  COMPONENT(HeroStateManager, engine::Component)

  enum HP_GAUGE_TYPE { NONE = 0, DEFAULT = 1, LEAGUE = 2, BOSS = 3, SUMMON = 4 };

  void InitHpGauge(HP_GAUGE_TYPE gaugeType);  // call this after the unit's team was set
  void SetInfo();                             // sets the gauge's look; creates the gauge if there is none
  void UpdateHP(int curhp, int basehp);
  void UpdateTimer(float t);  // `t`: seconds that a summoned unit has left
  void TurnOnHP();
  void TurnOffHP();
  void RemoveHP();

  GameObject hpGauge;

  void onEnabled() override { show(); }
  void onDisabled() override { show(); }
  void onFrameEnd() override { SetPosition(); }
  void onDestroyed() override;

 private:
  void Init();
  void SetHPGauge();
  void show();
  void SetPosition();
  float freeLift();

  HP_GAUGE_TYPE type = NONE;
  engine::Ref<StageUnitStatus> status;
  engine::Ref<HPGaugeHandler> hpHandler;
  engine::Ref<engine::Text> timerText;
  float height = 0;
  bool isOn = false;

  // Positions on the screen, in units of the interface.
  engine::Vec2 home{0};  // above the unit's head
  float lift = 0;        // offset above `home`, so that the gauge doesn't cover those in front
};
