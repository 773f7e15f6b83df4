#include "battle/flow/mob_appear_direction.h"

#include <cmath>
#include <optional>

#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/clock.h"
#include "engine/view/things.h"

using namespace engine;

REGISTER(MobAppearDirection)

namespace {

using Handler = Ref<StageAIHandler>;
using AppearValue = MobAppearDirection::AppearValue;

constexpr float riseSpeed = 250;  // degrees a second
constexpr float dropSeconds = 0.35f;
constexpr float fenceDelay = 0.5f;  // seconds after the fence has fallen
constexpr float longestWalk = 40;   // limit for a unit that faces away from the battle, and so would never arrive
constexpr float vineTop = 10, vineEnd = 3;
constexpr float unrollSeconds = 2, slideSeconds = 1 / 0.75f, letGoSeconds = 0.1f;

// The entrances run on the hub, so a unit can be gone before its entrance ends.
bool isThere(const Handler& ai) { return ai && ai->object().activeInTree(); }
bool isInBattle(const Handler& ai) { return battle::play()->IsInSectionRange(ai->object().localPosition()); }
Vec3 groundUnder(const Handler& ai) { return ai->object().localPosition() * Vec3(1, 0, 1); }

// Keeps a point in the camera's view for as long as this object lives.
class CameraPoint {
 public:
  explicit CameraPoint(Vec3 where) : camera(battle::camera()), point(where) {
    if (camera) camera->AddSpecialCameraInPoints(point);
  }
  CameraPoint(const CameraPoint&) = delete;
  ~CameraPoint() {
    if (camera) camera->RemoveSpecialCameraInPoints(point);
  }

 private:
  Ref<CameraManager> camera;
  Vec3 point;
};

// Lets the figure stand up from the page. This is no clip, because walking or an attack would stop it.
Sequence rise(Ref<FigureRenderer> figure) {
  for (float lean = 88; lean > 0 && figure; lean -= riseSpeed * gameClock().frameTime) {
    figure->lean = lean;
    co_await nextFrame();
  }
  if (figure) figure->lean = 0;
}

Sequence walk(Handler ai, AppearValue value) {
  const auto hasArrived = [&](float walked) {
    return value.dist > 0 ? walked >= value.dist : isInBattle(ai) || walked >= longestWalk;
  };
  for (float walked = 0; isThere(ai) && !hasArrived(walked) && ai->aniHandler->getMovingDistance() > 0;) {
    SceneObject& unit = ai->object();
    const float step = ai->aniHandler->getMovingDistance() * gameClock().frameTime;
    ai->aniHandler->playMove(value.speed);
    unit.setLocalPosition(unit.localPosition() + unit.forward() * step);
    walked += step;
    if (isInBattle(ai)) ai->addMobsList();
    co_await nextFrame();
  }
}

// Moves the unit in an arc of the given height.
Sequence fly(Handler ai, Vec3 from, Vec3 to, float time, float height = 0) {
  for (float flown = 0; flown < time && isThere(ai); flown += gameClock().frameTime) {
    const float share = flown / time;
    ai->object().setLocalPosition(engine::lerp(from, to, share) + axis::up * (std::sin(share * pi) * height));
    co_await nextFrame();
  }
  if (ai) ai->object().setLocalPosition(to);
}

void wakeOthers() {
  for (const GameObject& other : battle::units()->others)
    if (StageAIHandler* const ai = StageAIHandler::of(other)) ai->isAIStart = true;
}

Sequence Move(Handler ai, AppearValue value, bool isPreLoading) {
  ai->aniHandler->SetVelocityZero();
  const bool isSuperMonster = ai->unit->kind == Unit::KIND::SUPERMONSTER;
  if (const Ref<SuperMonsterController> body = ai->object().get<SuperMonsterController>(); body && isSuperMonster)
    body->SetDeathParts();

  if (ai->unit->kind == Unit::KIND::BOSS) {  // a boss doesn't walk: the camera comes to it
    const Ref<CameraManager> camera = battle::camera();
    while (camera && camera->cameraNotUpdate) co_await nextFrame();
    battle::play()->StartHeroInBattleEvent();
    co_return;
  }
  std::optional<CameraPoint> inView;
  if (!isPreLoading && ai->aniHandler->aniCome) {
    inView.emplace(ai->object().position());
    co_await seconds(ai->aniHandler->playComeScale(0));
    if (isSuperMonster) wakeOthers();
    if (!isThere(ai) || isInBattle(ai)) co_return;
  }
  if (!isPreLoading && !ai->aniHandler->aniCome)
    battle::hub()->start(rise(ai->object().getInChildren<FigureRenderer>()));
  co_await walk(ai, value);
}

// The height counts from the ground, because the placement has already lifted the unit.
Sequence Fall(Handler ai, AppearValue value) {
  ai->aniHandler->playComeScale(0);
  co_await fly(ai, groundUnder(ai) + axis::up * value.dist, groundUnder(ai), dropSeconds);
}

Sequence Parabolic(Handler ai, AppearValue value) {
  const Vec3 from = ai->object().localPosition();
  ai->aniHandler->playComeScale(value.time);
  co_await fly(ai, from, from + ai->object().forward() * value.dist, value.time, value.height);
}

Sequence WaitFenceDeath(Handler ai) {
  ai->StartHP();
  const Handler fence = StageAIHandler::of(battle::units()->GetFence(ai->object()));
  if (!fence) co_return;
  fence->aniHandler->StartFenceDeath();
  while (fence && !fence->status->isDie()) co_await nextFrame();
  co_await seconds(fenceDelay);
}

void unroll(SceneObject& vine) {
  vine.setActive(true);
  const Ref<ClipPlayer> player = vine.get<ClipPlayer>();
  const Ref<ClipState> come = player ? player->state("come") : nullptr;
  if (!come) return;
  come->wrap = Wrap::hold;
  player->culling = ClipPlayer::Culling::always;
  player->play("come");
}

Sequence VineFall(Handler ai) {
  const Vec3 ground = groundUnder(ai), middle = ground + axis::up * vineEnd;
  if (const GameObject vine = battle::units()->GetSpecialMoveTool(ai->object())) unroll(*vine);
  co_await seconds(unrollSeconds);
  if (isThere(ai)) ai->aniHandler->playComeLoop();
  co_await fly(ai, ground + axis::up * vineTop, middle, slideSeconds);
  if (isThere(ai)) ai->aniHandler->SetState(ActorState::IDLE);
  co_await fly(ai, middle, ground, letGoSeconds);
}

Sequence entrance(EntranceKind kind, Handler ai, AppearValue value, bool isPreLoading) {
  switch (kind) {
    case EntranceKind::MOVE: co_await Move(ai, value, isPreLoading); break;
    case EntranceKind::FALL: co_await Fall(ai, value); break;
    case EntranceKind::PARABOLIC: co_await Parabolic(ai, value); break;
    case EntranceKind::FENCE: co_await WaitFenceDeath(ai); break;
    case EntranceKind::VINE: co_await VineFall(ai); break;
    default: break;
  }
}

}  // namespace

Sequence MobAppearDirection::StartAppearDirection(DIRECTION_KIND kind, GameObject unit, AppearValue value,
                                                  bool isPreLoading) {
  const Handler ai = StageAIHandler::of(unit);
  co_await start(entrance(kind, ai, value, isPreLoading));
  if (ai->status->isDie() && ai->isAddMobsList) co_return;  // killed during its entrance
  // End the state of entering, because nothing else does. In this state a unit neither acts nor is a target.
  ai->aniHandler->playIdle();
  ai->mobMoveEndSetting();
  ai->startAI();
}
