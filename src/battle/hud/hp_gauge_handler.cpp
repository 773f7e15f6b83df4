#include "battle/hud/hp_gauge_handler.h"

#include "battle/hud/hp_bar.h"
#include "core/assets/object_pool.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(HPGaugeHandler)

void HPGaugeHandler::initHPBar() {
  if (hpBar) return;
  hpBar = copy(ObjectPool::Instance()->loadingprefabs->getPrefab("HPBar"), object())->get<HPBar>();
  hpBar->object().toFirstSibling();
}

void HPGaugeHandler::UpdateHPBar(float curhp, float basehp) {
  if (hpBar) hpBar->UpdateHP(curhp, basehp);
}

void HPGaugeHandler::setTeam(int team, int level) {
  const bool isRed = team == 2;
  hpBar->SetHPBar(isRed ? HPBar::ENEMY : HPBar::OWN_TEAM);
  if (isRed) setRank(level);
}

void HPGaugeHandler::setRank(int level) {
  levelImg->object().setActive(true);
  levelText->setText(std::to_string(level));
}

void HPGaugeHandler::setBoss(Unit::RACE race) {
  setBossColor(race == Unit::RACE::HISTORY ? redBoss : race == Unit::RACE::MYTHOLOGY ? blueBoss : greenBoss);
}

void HPGaugeHandler::setHunter(const std::string& kind) {
  for (const auto& [name, sprite] : {std::pair("gold", gold), {"soul_stone", soulStone}, {"chip", chip}})
    if (kind == name) hunterImg->setSprite(sprite);
  levelImg->object().setActive(false);
  hunterImg->object().setActive(true);
}

void HPGaugeHandler::setBossColor(Color color) {
  hpBar->SetHPBar(HPBar::ENEMY);
  bossImg->object().setActive(true);
  bossImg->setColor(color);
}
