#include "battle/hud/hero_state_manager.h"

#include <algorithm>
#include <cmath>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/actor_node.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/shadow_script.h"
#include "battle/hud/hp_gauge_handler.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/assets/object_pool.h"
#include "core/tables/written.h"
#include "data/player/hero_data.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(HeroStateManager)

namespace {

// Height above the floor, even if the unit is thrown into the air. Taller figures have their gauge above the head.
constexpr float gaugeHeight = 1.8f, bossGaugeHeight = 2.5f;
constexpr Color lesserBoss = Color::rgb(0xFFAF00);

// Distances in units of the interface.
constexpr Vec2 room{70, 12};     // space that a gauge needs
constexpr float liftSpeed = 90;  // units per second
constexpr float nearlyLevel = 6;
constexpr float rounding = 0.01f;

// The visible gauges, from the front of the picture to the back.
std::vector<Ref<HeroStateManager>> gauges;

void forget(const HeroStateManager* gauge) {
  std::erase_if(gauges, [gauge](const Ref<HeroStateManager>& each) { return !each || each.get() == gauge; });
}

bool isBlue(const SceneObject& unit) { return unit.get<StageAIHandler>()->IsBlueTeam(); }

}  // namespace

void HeroStateManager::InitHpGauge(HP_GAUGE_TYPE gaugeType) {
  type = gaugeType;
  RemoveHP();
  SetInfo();
}

void HeroStateManager::SetInfo() {
  if (!hpGauge) SetHPGauge();
  const StageUnitScript& script = *status->getUnit();
  if (type == LEAGUE) hpHandler->setTeam(isBlue(object()) ? 1 : 2, status->GetHeroData()->Rank);
  if (type != BOSS) return;
  if (script.IsBossTypeHPGauge() || script.kind == Unit::KIND::SUPERMONSTER)
    hpHandler->setBoss(script.race);
  else
    hpHandler->setBossColor(lesserBoss);
}

void HeroStateManager::Init() {
  if (status) return;
  status = object().get<StageUnitStatus>();
  status->SetHeroStateManager(this);
}

void HeroStateManager::SetHPGauge() {
  Init();
  hpGauge = copy(ObjectPool::Instance()->loadingprefabs->getPrefab("HPGauge"),
                 battle::hub()->getHeroHPCanvasParent(isBlue(object())));
  hpHandler = hpGauge->get<HPGaugeHandler>();
  if (type == SUMMON) {
    hpHandler->summonTimer->setActive(true);
    timerText = hpHandler->summonTimer->getInChildren<Text>();
  } else if (type != NONE) {
    hpHandler->initHPBar();
  }
  height = std::max(type == BOSS ? bossGaugeHeight : gaugeHeight, ActorNode::headHeightOf(object()));
  isOn = true;
  show();
}

// Shows or hides the gauge. It is hidden while it is switched off or the unit is inactive, as before its entrance.
void HeroStateManager::show() {
  if (!hpGauge) return;
  hpGauge->setActive(isOn && activeAndEnabled());
  forget(this);
  if (hpGauge->active()) gauges.push_back(this);
}

void HeroStateManager::SetPosition() {
  if (!hpGauge || !hpGauge->active()) return;
  const ShadowScript* const figure = ShadowScript::of(object());
  const Vec3 feet = object().position() + (figure ? figure->aside() : Vec3(0));
  home = Vec2(battle::camera()->getUICameraPos({feet.x, height, feet.z}));
  const float step = liftSpeed * gameClock().frameTime;
  lift += std::clamp(freeLift() - lift, -step, step);
  hpGauge->setPosition({home.x, home.y + lift, 0});
}

// Returns the lowest offset at which the gauge covers none of those in front. Gauges at nearly the same height keep
// their order.
float HeroStateManager::freeLift() {
  auto own = std::ranges::find(gauges, Ref<HeroStateManager>(this));
  for (; own != gauges.begin() && (*(own - 1))->home.y > home.y + nearlyLevel; --own) std::iter_swap(own, own - 1);
  for (; own + 1 != gauges.end() && (*(own + 1))->home.y < home.y - nearlyLevel; ++own) std::iter_swap(own, own + 1);

  float free = 0;
  const auto isInTheWay = [&](const Ref<HeroStateManager>& other) {
    return other && std::abs(other->home.x - home.x) < room.x &&
           std::abs(other->home.y + other->lift - home.y - free) < room.y - rounding;
  };
  for (auto other = std::find_if(gauges.begin(), own, isInTheWay); other != own;
       other = std::find_if(gauges.begin(), own, isInTheWay))
    free = (*other)->home.y + (*other)->lift + room.y - home.y;
  return free;
}

void HeroStateManager::UpdateHP(int curhp, int basehp) {
  if (hpHandler) hpHandler->UpdateHPBar(float(curhp), float(basehp));
}

// Shows the last second in tenths.
void HeroStateManager::UpdateTimer(float t) {
  if (timerText) timerText->setText(written(t > 1 ? int(t) : int(std::max(t, 0.f) * 10) / 10.0, "0.#"));
}

void HeroStateManager::TurnOnHP() {
  if (hpGauge) status->UpdateHP();
  isOn = true;
  show();
}

void HeroStateManager::TurnOffHP() {
  isOn = false;
  show();
}

void HeroStateManager::RemoveHP() {
  forget(this);
  destroy(hpGauge);
}

void HeroStateManager::onDestroyed() { RemoveHP(); }
