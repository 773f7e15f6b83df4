// The gauge over a unit's head: the hit-point bar, with the rank of an opponent's hero or the sign of a boss. A
// summoned unit has only a timer.
#pragma once

#include "core/base/game_object.h"
#include "data/tables/unit.h"
#include "engine/ui/theme.h"

class HPBar;

class HPGaugeHandler : public engine::Component {
  COMPONENT(HPGaugeHandler, engine::Component)

  void initHPBar();  // creates the hit-point bar
  void UpdateHPBar(float curhp, float basehp);
  void setTeam(int team, int level);  // `team`: 1 blue, 2 red; only red shows its rank
  void setRank(int level);
  void setBoss(Unit::RACE race);
  void setBossColor(engine::Color color);
  void setHunter(const std::string& kind);  // `kind`: "gold", "soul_stone" or "chip"; its sign replaces the rank

  engine::Ref<engine::Graphic> levelImg;
  engine::Ref<engine::Text> levelText;
  engine::Ref<engine::Image> bossImg, hunterImg;
  GameObject summonTimer;
  engine::ThemeColor redBoss, blueBoss, greenBoss;
  engine::Ref<engine::Sprite> gold, soulStone, chip;
  FIELDS(levelImg, levelText, bossImg, hunterImg, summonTimer, redBoss, blueBoss, greenBoss, gold, soulStone, chip)

 private:
  engine::Ref<HPBar> hpBar;
};
