// StagePlayController: sections. The battlefield is a strip along x, cut into sections. When one is cleared, the party
// walks to the next.
#include <algorithm>
#include <cmath>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/placement_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/world_map_setting_manager.h"
#include "battle/terrain/environment_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/physics/queries.h"
#include "engine/scene/clock.h"
#include "engine/scene/layers.h"

using namespace engine;
using namespace battle;

namespace {

constexpr float sectionDepth = 15;     // size of a section along z
constexpr float sectionMargin = 0.5f;  // width of a section's edge, where no unit stands
constexpr float arrivalDepth = 1;      // how far a unit must walk into the next section to have arrived

constexpr float walkSpeed = 6;        // units a second
constexpr float ahead = 90;           // the yaw that faces +x
constexpr float turnTime = 0.2f;      // seconds
constexpr float turnSpeed = 900;      // degrees a second
constexpr float turnSnap = 10;        // degrees
constexpr float scrollRate = 0.375f;  // sections a second

constexpr int placeTries = 30;
constexpr float placeMargin = 1.5f;
constexpr float placeRadius = 0.5f;

void placeWeather(float x) { hub()->enviromentmanager->SetEnvironmentEffectPosition(x, sectionDepth); }

void PlayObjectDieBeforeMoveSection() {
  Units objects;
  hub()->unitController->GetRemainObjects(objects);
  for (const GameObject& thing : objects) {
    if (!thing) continue;  // destroyed together with an object before it
    const Ref<StageUnitStatus> status = thing->get<StageUnitStatus>();
    status->curHp = 0;
    status->UpdateHP();
    thing->get<StageAnimationHandler>()->playObjectDeath(nullptr);
  }
}

// Shows the monsters of the next section that the party sees as it walks in.
void SetPreLoadingMobs() {
  Units mobs;
  hub()->unitController->getInvisibleMobs(mobs, true);
  for (const GameObject& mob : mobs) {
    mob->setActive(true);
    mob->get<StageAIHandler>()->StartShadow();
  }
}

// A hero destroyed while haltParty() waits counts as movable, so it can't hold up the party.
bool IsHeroMovable(const GameObject& hero) { return !hero || hero->get<StageAnimationHandler>()->IsSectionMoveable(); }

// Makes a hero stand still if its state allows that, and cuts a loop skill short. Leaves heroes alone that a debuff
// holds.
void halt(const GameObject& hero) {
  if (!hero) return;
  StageAnimationHandler& actions = *hero->get<StageAnimationHandler>();
  if (actions.IsSectionMoveable())
    actions.playIdle();
  else if (!actions.isDebuffMove())
    actions.shortenLoopSkill();
}

}  // namespace

void StagePlayController::SetStartSection() {
  camera()->object().setPosition({waveLength * float(mapSetting()->stage.SS - 1), 0, 0});
  placeWeather(GetWaveStartPosX());
  if (const auto scenery = hub()->worldMapSettingManager) scenery->SetStartSection(mapSetting()->stage.SS - 1);
}

// Battles with waves stay in the same section.
int StagePlayController::mapSection() const { return (isWaveType ? 0 : wave()) + mapSetting()->stage.SS - 1; }
float StagePlayController::GetWaveStartPosX() const { return waveLength * float(mapSection()); }

std::span<Vec3> StagePlayController::heroVecs() const { return hub()->placementmanager->GetHeroVecs(); }

bool StagePlayController::IsInSectionRange(Vec3 pos) const {
  const float begin = GetWaveStartPosX();
  return pos.x >= begin + sectionMargin && pos.x <= begin + waveLength - sectionMargin && pos.z >= sectionMargin &&
         pos.z <= sectionDepth - sectionMargin;
}

bool StagePlayController::IsEmptyPosition(Vec3 pos, float zSize) const {
  const auto isFloor = [floor = layerNamed("floor")](const auto& collider) {
    return collider->object().layer == floor;
  };
  // The range test comes first and spares the physics query for places outside. An empty query
  // result counts as empty ground, since all_of is then true.
  return IsInSectionRange(pos) && std::ranges::all_of(overlapSphere(pos, zSize), isFloor);
}

// Tries up to 30 random places, then settles for the middle, which isn't tested; isIn false or
// isCenter true leads there at once. Places are measured from the camera but tested against the
// section of wave(), so while the camera is between two sections some can fail the range test.
Vec3 StagePlayController::GetRandomPosition(const GameObject&, bool isIn, bool isCenter) const {
  const float left = camera()->object().position().x;
  for (int tries = 0; isIn && !isCenter && tries < placeTries; ++tries) {
    const float x = left + randomFloat(placeMargin, waveLength - placeMargin);
    const Vec3 place(x, 0, randomFloat(placeMargin, sectionDepth - placeMargin));
    if (IsEmptyPosition(place, placeRadius)) return place;
  }
  return {left + waveLength / 2, 0, sectionDepth / 2};
}

// Runs one change of section from beginning to end. isPlayingSection turns away further calls
// until startSection() clears it. That happens when the first unit has arrived, so the next run
// may begin while others still walk; it then waits for isAllArrive and for the end of the camera's
// scroll.
Sequence StagePlayController::playNextSection() {
  if (isPlayingSection) co_return;
  isPlayingSection = true;
  // The first hero to arrive may have cleared the section alone.
  co_await until([this] { return isAllArrive && !isCameraScroll; });
  clearSection();
  co_await finishSection();
  if (judgePostponedDefeat()) co_return;

  startWalking();
  co_await waitHeroArrive();
  startSection();
  if (judgePostponedDefeat()) co_return;

  // Each walk takes one off arriveCount, even if its unit died. By now startSection() has raised
  // wave(), so outside battles with waves mapSection() is the section just entered.
  co_await until([this] { return arriveCount < 1; });
  isAllArrive = true;
  if (const auto scenery = hub()->worldMapSettingManager) scenery->TurnOffBeforeSection(mapSection());
  CheckGameEnd(false, false);  // units may have died during the walk, when nothing was checked
}

Sequence StagePlayController::finishSection() {
  co_await haltParty();
  isCameraDefault = true;
  if (!hasEndStory() || defeatPostponed_) co_return;
  co_await waitForStories();
  co_await playEndStory();
}

Sequence StagePlayController::waitHeroArrive() {
  // Without walkers nobody would set isFirstArrive, and the wait would not end.
  co_await until([this] { return isFirstArrive || moveHeros.empty(); });
}

// Must run before startSection() raises wave(), because mapSection() has to be the section being
// left here.
void StagePlayController::clearSection() {
  if (const auto scenery = hub()->worldMapSettingManager) scenery->TurnOnAfterSection(mapSection());
  PlayLineOutMobOut();
  PlayAutoSkillMobStop();
  PlayObjectDieBeforeMoveSection();
  SetPreLoadingMobs();
}

void StagePlayController::PlayLineOutMobOut() {
  Units mobs;
  hub()->unitController->GetLineOutMobs(mobs);
  for (const GameObject& mob : mobs) start(mob->get<StageAIHandler>()->PlayLineOutMobOut());
}

void StagePlayController::PlayAutoSkillMobStop() {
  Units mobs;
  hub()->unitController->GetAutoSkillMobs(mobs);
  for (const GameObject& mob : mobs) mob->get<StageAIHandler>()->PlayAutoSkillMobStop();
}

Sequence StagePlayController::haltParty() {
  const Units party = hmanager->party();
  for (const GameObject& hero : party) hero->get<StageAIHandler>()->stopMoveToTarget();
  // Halts the party again in every frame, because a hero that isn't movable yet can only be put to
  // idle later. A postponed defeat ends the wait, and finishSection() then skips the stories as
  // well.
  for (bool ready = false; !ready && !defeatPostponed_;) {
    std::ranges::for_each(party, halt);
    ready = std::ranges::all_of(party, IsHeroMovable);
    co_await nextFrame();
  }
}

// The order matters. isWaveStart must be false before the camera scroll starts, as that sequence
// waits for it before it starts the boss. setMoveUnits() has to fill moveHeros before arriveCount
// takes its size, and the count must be set before the walks start, since each one reduces it.
void StagePlayController::startWalking() {
  isWaveStart = false;
  switchScroll();
  setMoveUnits();
  hub()->gameTimeManager->SetDefaultTimeScaleForBattle();
  pauseBuffTimer();
  StageAIHandler::pauseHeroAI();
  isAllArrive = false;
  isFirstArrive = false;
  arriveCount = int(moveHeros.size());

  camera()->playMotionBlur();
  camera()->playWaveCamera();
  start(PlayCameraScroll());
  // wave() still belongs to the section being left. If waveLength were 20 and this section began
  // at 20, the next would begin at 40 and the walks would run until x 41.
  const float nextSection = GetWaveStartPosX() + waveLength;
  placeWeather(nextSection);
  for (std::size_t i = 0; i < moveHeros.size(); ++i) start(playMoveDirection(i, nextSection + arrivalDepth));
}

// Sets where each unit walks to, straight ahead: heroes to their places in the formation, summons to the middle of the
// next section.
void StagePlayController::setMoveUnits() {
  Units heroes;
  hub()->unitController->GetMoveUnits(heroes);
  const auto isHero = [](const GameObject& unit) { return !unit->get<StageAIHandler>()->isBlueSummon; };
  // The partition is stable so that heroes keep their order: the hero at index i walks to slot i.
  const auto firstSummon = std::stable_partition(heroes.begin(), heroes.end(), isHero);
  const Units summons(firstSummon, heroes.end());
  heroes.erase(firstSummon, heroes.end());

  moveHeros.clear();
  const auto sendTo = [this](const GameObject& unit, float x) {
    moveHeros.emplace_back().SetData(unit, {x, 0, unit->position().z});
  };
  // This is a view of the placement manager's own places, so the shifts add up from section to
  // section. Slots without a hero are shifted too, which keeps the formation together.
  const std::span<Vec3> formation = heroVecs();
  for (std::size_t slot = 0; slot < formation.size(); ++slot) {
    formation[slot].x += waveLength;
    if (slot < heroes.size()) sendTo(heroes[slot], formation[slot].x);
  }
  if (linkunit) sendTo(linkunit, hub()->placementmanager->linkVec.x += waveLength);
  for (const GameObject& summon : summons) sendTo(summon, GetWaveStartPosX() + 1.5f * waveLength);
}

void StagePlayController::SectionMoveHero::SetData(const GameObject& unit, Vec3 pos) {
  hero = unit;
  anihandler = unit->get<StageAnimationHandler>();
  aihandler = unit->get<StageAIHandler>();
  status = unit->get<StageUnitStatus>();
  heroPos = pos;
  // Chooses the shorter way round. Yaw 180 gives -1, so playMoveDirection() starts at 90 + 90 and
  // counts down to 90. Yaw 300 gives 1 and starts at 90 - 150 = -60, which is the same heading.
  const float yaw = unit->euler().y;
  rotate = yaw > ahead && yaw <= ahead + 180 ? -1 : 1;

  aihandler->stopMoveToTargetPhycis();
  anihandler->SetCollider(false);
  aihandler->isPause = true;
}

bool StagePlayController::SectionMoveHero::IsDie() const { return !status || status->isDie(); }

// A unit that dies on the way counts as arrived.
Sequence StagePlayController::playMoveDirection(std::size_t index, float aiStartPosX) {
  // A copy, because the sequence lasts many frames and setMoveUnits() clears and refills moveHeros
  // for the next walk.
  const SectionMoveHero walker = moveHeros[index];
  const Vec3 from = walker.hero->position();
  const float pace = walkSpeed / walker.status->getUnit()->hero_move_range_value;
  const auto goesOn = [this, &walker] { return !walker.IsDie() && !isOver; };
  const auto step = [&walker, pace](float yaw) {
    walker.anihandler->playDoMove(pace);
    walker.hero->setRotation(fromEuler(0, yaw, 0));
  };

  // The angle is at most 180 degrees, which turnSpeed covers in exactly turnTime. A turn of 90 is
  // done after 0.1 seconds, and the unit faces ahead for the rest. The snap also catches a step
  // that went below zero.
  float toTurn = std::abs(std::remainder(walker.hero->euler().y - ahead, 360.f));
  for (float turning = 0; turning < turnTime && goesOn(); turning += gameClock().frameTime) {
    step(ahead - float(walker.rotate) * toTurn);
    toTurn -= gameClock().frameTime * turnSpeed;
    if (toTurn < turnSnap) toTurn = 0;
    co_await nextFrame();
  }

  // The share of the way covered per second: 12 units at speed 6 give 0.5, so t reaches 1 after
  // two seconds. A target behind the unit gives a negative rate and no walk. In the loop goesOn()
  // comes before the position is read, because the unit may be gone.
  const float rate = walkSpeed / (walker.heroPos.x - from.x);
  for (float t = 0; t < 1 && rate > 0 && goesOn() && walker.hero->position().x < aiStartPosX;) {
    step(ahead);
    t += gameClock().frameTime * rate;
    walker.hero->setPosition(lerp(from, walker.heroPos, t));
    co_await nextFrame();
  }

  // The first walk to get here releases waitHeroArrive() while others are still under way. A
  // living unit then covers the rest of its way: 7 units for a place at x 48 and an aiStartPosX of
  // 41.
  isFirstArrive = true;
  --arriveCount;
  moveHeros[index].isArriveBeforeStart = true;
  if (goesOn()) start(walker.aihandler->DirectMoveBeforeAttack(walkSpeed, walker.heroPos.x - aiStartPosX));
}

// The wall moves with the camera, and would push the walking units: it is put at the next section until the camera is
// there.
Sequence StagePlayController::PlayCameraScroll() {
  const GameObject rig = camera()->object();
  const GameObject wall = hub()->worldWall->object();
  const Vec3 from = rig->position(), to = from + Vec3(waveLength, 0, 0);
  const Vec3 wallPlace = wall->localPosition();

  // The scroll runs beside the walks and takes about 2.7 seconds, 1 / 0.375. If isCameraScroll is
  // cleared elsewhere, the loop ends early and the camera jumps to its goal.
  isCameraScroll = true;
  for (float t = 0; t < 1 && isCameraScroll;) {
    t += gameClock().frameTime * scrollRate;
    rig->setPosition(lerp(from, to, t));
    wall->setPosition(wallPlace + to);
    co_await nextFrame();
  }
  isCameraScroll = false;
  rig->setPosition(to);
  wall->setLocalPosition(wallPlace);

  // The first arrival may come before or after the end of the scroll; the boss waits for both.
  co_await until([this] { return isWaveStart; });
  StartBossAI();
}

void StagePlayController::startSection() {
  hub()->gameTimeManager->SetTimeScale();
  switchScroll();
  setWave(wave() + 1);
  isWaveStart = true;
  StageAIHandler::startAllAI();
  camera()->stopMotionBlur();
  isPlayingSection = false;
  isCameraDefault = false;
}

// This is a toggle, so calls must come in pairs: startWalking() flips the two flags and
// startSection() flips them back.
void StagePlayController::switchScroll() {
  isScroll = !isScroll;
  isPlay = !isScroll;
}
