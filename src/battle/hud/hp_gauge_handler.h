// The gauge over a unit's head: its bar, and what goes with it for an opponent's hero, a boss or a summoned unit.
#pragma once

#include "core/base/game_object.h"
#include "data/tables/unit.h"
#include "engine/ui/theme.h"

class HPBar;

class HPGaugeHandler : public engine::Component {
  COMPONENT(HPGaugeHandler, engine::Component)

  void initHPBar();  // without this there is none
  void UpdateHPBar(float curhp, float basehp);
  void setTeam(int team, int level);  // 1 blue, 2 red; only the red show their rank
  void setRank(int level);
  void setBoss(Unit::RACE race);
  void setBossColor(engine::Color color);
  void setHunter(const std::string& kind);  // of one who hunts for "gold", "soul_stone" or "chip"; no rank beside it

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
