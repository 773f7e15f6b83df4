// EventSceneHandler: what a story shows on the battlefield. Actors come, walk, speak and go, and the camera looks at
// them.
#include <algorithm>
#include <limits>

#include "battle/chain/chain_attack_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/item_transfrom_script.h"
#include "battle/fx/shadow_script.h"
#include "battle/hud/bubble_talk_handler.h"
#include "battle/loading/battle_mode.h"
#include "battle/sound/sound_handler.h"
#include "battle/story/event_scene_handler.h"
#include "core/assets/object_pool.h"
#include "data/player/hero_data.h"
#include "data/tables/figures.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/motion/clip_player.h"
#include "engine/physics/collider.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;
using namespace battle;
using Actor = GameObject;
using enum StageEventScript::SCREEN_DIRECTION;

namespace {

// The lengths, speeds and times of all walks below follow from this value, so a change to the wave
// length also changes where actors come to a halt.
constexpr float sectionLength = StagePlayController::waveLength;
constexpr float middleLine = 7.5f;  // z

// Along x, from the beginning of the section.
constexpr float entranceX = 15;
constexpr float farAheadX = 47;
// Negative, so walkers start 12 before the section begins. PlayMoveHero() also uses it as the
// distance they cover before they talk.
constexpr float behindX = -12;
constexpr float entranceYaw = 265;  // toward the party, and a little toward the viewer

// Actors that walk right through a section.
constexpr Vec3 walkThrough{2 * sectionLength, 0, 0};
constexpr Vec3 walkerGap{4, 0, 0};
// A direction whose actors walk right through. `z` sets the line they walk along, and `talks`
// gives each of them a bubble.
struct Lane {
  StageEventScript::SCREEN_DIRECTION direction;
  std::optional<float> z;  // nullopt: the actors begin where they stand
  bool talks;
};
// Having a row here is what makes a direction a walk: act() looks in this table before it
// considers anything else.
constexpr Lane lanes[] = {
    {POS_TO_NEXT_SECTION, std::nullopt, false},
    {PREV_TO_NEXT_SECTION, 8.f, false},
    {LEFT_PREV_TO_NEXT_SECTION_AND_MSG, 14.5f, true},
    {RIGHT_PREV_TO_NEXT_SECTION_AND_MSG, 0.5f, true},
    {CENTER_LEFT_PREV_TO_NEXT_SECTION_AND_MSG, 8.5f, true},
    {CENTER_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG, 6.5f, true},
    {EDGE_LEFT_PREV_TO_NEXT_SECTION_AND_MSG, 13.5f, true},
    {EDGE_RIGHT_PREV_TO_NEXT_SECTION_AND_MSG, 1.5f, true},
};

constexpr float bubbleTime = 2;  // seconds
constexpr float bubbleHeight = 1.6f;

// The figure of the first stage that the camera zooms in on.
constexpr int zoomInStage = 1;
constexpr int zoomInUnit = 1001;
constexpr Vec3 zoomInPlace{58.5f, 5.3f, -4.5f};
constexpr float zoomInYaw = -20.37f;

// nullptr means that the row is no walk. PlayMoveHero() dereferences the result unchecked, so it
// may only be called for rows that have a lane.
const Lane* laneOf(const StageEventScript& row) {
  const Lane* lane = std::ranges::find(lanes, row.screen_direction, &Lane::direction);
  return lane == std::end(lanes) ? nullptr : lane;
}

float GetSectionPositionX(float offset) { return play()->GetWaveStartPosX() + offset; }

// CreateHero() stores the unit's id as the actor's name, and this reads it back. Renaming an actor
// would break the search in GetHeros() and the speed lookup. A missing actor or a name that is no
// number gives 0.
int idOf(const Actor& actor) { return actor ? parseInt(actor->name).value_or(0) : 0; }
std::vector<int> castOf(const StageEventScript& row) {
  return StageEventScript::setEventHeroList(row.screen_direction_value);
}
bool isOfDefence(const StageEventScript& row) { return row.sort == StageEventScript::SORT::DEFENCE; }

// Replaces a speed of 0, because such a walk would never end.
float speedOf(const StageEventScript& row) { return row.screen_direction_speed > 0 ? row.screen_direction_speed : 1; }
// A move range of 3 at speed 2 gives 6 units per second. A range of 0 or less counts as 1, so the
// result stays positive as long as `speed` is, and PlayMove() can divide by it.
float unitsPerSecond(const Actor& actor, float speed) {
  const float own = StageUnitScript::GET(idOf(actor))->hero_move_range_value;
  return (own > 0 ? own : 1) * speed;
}

// Plays a clip and returns its length.
float playClip(const Actor& actor, const std::string& name, float speed = 1) {
  const Ref<ClipPlayer> player = actor ? actor->getInChildren<ClipPlayer>() : nullptr;
  const Ref<ClipState> clip = player ? player->state(name) : nullptr;
  // Without an actor, player or clip the length is 0, so a sequence that waits for the clip simply
  // goes on.
  if (!clip) return 0;
  clip->speed = speed;
  player->play(name);
  // This is the length at normal speed. The callers that wait for it leave `speed` at 1.
  return clip->length();
}

// Returns nullptr if the unit has no row or no figure. The callers leave such an id out of their
// cast.
Actor CreateHero(int id) {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(id);
  const Actor model = unit ? unitFigure(*unit) : nullptr;
  if (!model) return nullptr;

  const Actor actor = copy(model, hub()->object().parent());
  actor->name = std::to_string(id);
  actor->setActive(false);
  actor->setLocalScale(Vec3(unit->GetSize()));
  actor->getOrAdd<ShadowScript>();
  actor->getOrAdd<SoundHandler>();
  // With its collider off, the actor neither blocks nor touches the units that are fighting.
  if (const Ref<Collider> collider = actor->get<Collider>()) collider->setEnabled(false);
  if (unit->kind == Unit::KIND::BOSS || Unit::isHeroDirectionKind(unit->kind))
    ItemTransfromScript::EQUIP_ITEM(actor, id, HeroData(id, 0, 0).Item.get(), ItemTransfromScript::Auto, true);
  return actor;
}

void SetActiveHero(const Actor& actor) {
  actor->setActive(true);
  actor->get<ShadowScript>()->TurnOnShadow();
}

// Unlike PlayEnter(), this doesn't add the actor to `directionUnits`, so neither the camera
// positions nor addActorsOnStage() include it.
Sequence PlayEnterDefence(Actor actor) {
  actor->setLocalPosition(Vec3(0));
  actor->setLocalRotation(fromEuler(0, 180, 0));
  SetActiveHero(actor);
  heroes()->PlayHeroAppear(actor);
  actor->get<SoundHandler>()->Come(HeroData(idOf(actor), 0, 0));
  co_await seconds(playClip(actor, "come"));
  playClip(actor, "idle");
}

// The actor is only hidden. It stays in its set, so a later row can bring it back, and ClearHero()
// destroys it.
Sequence PlayOutDestroy(Actor actor, bool withEffect) {
  if (withEffect) {
    heroes()->PlayHeroExit(actor);
    co_await seconds(StageHeroManager::HeroAppearExitTerm);
  }
  // The actor may have been destroyed during the wait.
  if (actor) actor->setActive(false);
  co_await nextFrame();
}

// The row's second value picks the clip: 2 plays "skill2". If the figure has no such clip, the
// actor goes straight to "idle".
Sequence PlaySkill(Actor actor, int skill) {
  actor->setActive(true);
  co_await seconds(playClip(actor, format("skill{0}", skill)));
  playClip(actor, "idle");
}

Sequence PlayChainAttack() {
  hub()->chainAttackManager->PlayEventChainAttack();
  co_await nextFrame();
}

GameObject CreateBubble() {
  const GameObject bubble = copy(ObjectPool::Instance()->loadingprefabs->getPrefab("talk_02"));
  bubble->get<BubbleTalkHandler>()->InitBubble(true);
  return bubble;
}

// Asked again after every wait, because the actor can walk off or be destroyed while a bubble
// sequence is suspended.
bool isBubbleOnOK(const Actor& actor, const GameObject& bubble) { return bubble && actor && actor->activeInTree(); }

Sequence settingMoveBubblePos(Actor actor, GameObject bubble, std::string line, float time) {
  bubble->get<BubbleTalkHandler>()->SetBubbleText(line, false);
  bubble->get<BubbleTalkHandler>()->StandOver(actor, bubbleHeight);
  bubble->setActive(true);
  for (; time > 0 && isBubbleOnOK(actor, bubble); time -= gameClock().frameTime) co_await nextFrame();
  if (bubble) bubble->setActive(false);
}

// Shows a line for as long as the actor is there. If the row has a cycle, shows one line after another, with that many
// seconds between them.
Sequence PlayBubble(Actor actor, EventSceneHandler::Row row, float delay) {
  co_await seconds(delay);
  if (row->descriptions.empty()) co_return;
  const GameObject bubble = CreateBubble();
  // Below a cycle of 1 the line has no time limit: infinity minus the frame times stays infinity,
  // so only the actor's leaving ends it. With a cycle of 3, a line shows for 2 seconds and the
  // next follows 3 seconds later.
  const float time = row->description_cycle < 1 ? std::numeric_limits<float>::infinity() : bubbleTime;
  while (isBubbleOnOK(actor, bubble)) {
    co_await settingMoveBubblePos(actor, bubble, EventSceneHandler::GetRandomDescription(row->descriptions), time);
    co_await seconds(float(row->description_cycle));
  }
  destroy(bubble);
}

}  // namespace

// Each call adds a set, even for ids that already have one. GetHeros() then finds the earlier set.
Units EventSceneHandler::PreloadingHero(const std::vector<int>& ids) {
  Units actors;
  for (const int id : ids)
    if (const Actor actor = CreateHero(id)) actors.push_back(actor);
  return actorSets.emplace_back(actors);
}

// The order of the ids doesn't matter, but the set must match as a whole: {3, 1} finds the set
// made for {1, 3}, while {1} alone doesn't and gets an actor of its own. So one id can have
// several actors. The result keeps the order in which the set was made. A cast that wasn't
// preloaded is created here, in the middle of the battle.
Units EventSceneHandler::GetHeros(const std::vector<int>& ids) {
  const auto set = std::ranges::find_if(
      actorSets, [&ids](const Units& actors) { return std::ranges::is_permutation(actors, ids, {}, idOf); });
  return set == actorSets.end() ? PreloadingHero(ids) : *set;
}

Actor EventSceneHandler::GetHero(int id) {
  const Units alone = GetHeros({id});
  return alone.empty() ? nullptr : alone.front();
}

// `directionUnits` refers to the same actors, so it is emptied with the sets. Walks and bubbles
// still running notice that their actor is gone and end.
void EventSceneHandler::ClearHero() {
  for (const Units& actors : std::exchange(actorSets, {}))
    for (const Actor& actor : actors) destroy(actor);
  directionUnits.clear();
}

// Needs `eventScripts` to be filled, since it looks for a row that zooms in. The figure is shown
// without joining `directionUnits`, so it doesn't affect the camera's view of the actors.
void EventSceneHandler::SetZoomInActor() {
  const auto zoomsIn = [](const EventSceneHandler::Row& row) {
    return row->direction_kind == StageEventScript::DIRECTION_KIND::MSG_AND_SCREEN;
  };
  if (battleMode().stage != zoomInStage || std::ranges::none_of(eventScripts, zoomsIn)) return;
  zoominActor = GetHero(zoomInUnit);
  if (!zoominActor) return;
  zoominActor->setLocalPosition(zoomInPlace);
  zoominActor->setLocalRotation(fromEuler(0, zoomInYaw, 0));
  zoominActor->setActive(true);
}

// One actor can come up in several rows, for example to enter and later to leave. The check keeps
// it in the list once, so that its place isn't counted twice.
void EventSceneHandler::AddDirectionUnit(const Actor& actor) {
  if (std::ranges::count(directionUnits, actor) == 0) directionUnits.push_back(actor);
  SetActiveHero(actor);
}

// An actor outside the section's range is left out, so the camera doesn't stretch toward walkers
// that are still on their way in or already gone ahead.
void EventSceneHandler::GetInCameraUnitPositions(std::vector<Vec3>& positions) const {
  for (const Actor& actor : directionUnits)
    if (actor && play()->IsInSectionRange(actor->position())) positions.push_back(actor->position());
}

void EventSceneHandler::addActorsOnStage(Units& found) const {
  for (const Actor& actor : directionUnits)
    if (actor && actor->activeInTree()) found.push_back(actor);
}

// Only a row with `isSameTimeEvent` false moves the story on, after its own act has ended;
// otherwise rows acting together would each advance it. A row without an actor is logged and
// passed over, so it can't stall the story. The row is taken by value because this sequence
// outlives the call that started it.
Sequence EventSceneHandler::act(EventSceneHandler::Row row, bool isSameTimeEvent) {
  const std::vector<int> cast = castOf(*row);
  if (laneOf(*row)) {
    if (!isSameTimeEvent) PlaySameTimeEvent(row->screen_direction);
    co_await PlayMoveHero(row);
  } else if (row->screen_direction == PLAY_CHAIN_ATTACK) {
    co_await PlayChainAttack();
  } else if (row->screen_direction == ZOOM_OUT) {
    co_await camera()->updateMainCameraZoomOut();
  } else if (const Actor actor = cast.empty() ? nullptr : GetHero(cast.front())) {
    co_await actAlone(row, actor);
  } else {
    logWarning(format("story row {0} has no actor", row->ID));
  }
  if (!isSameTimeEvent) PlayNextEvent(row->section_kind);
}

// Not a sequence itself: it picks one and hands it to act(), which waits for it. An empty one
// means there is nothing to wait for. Turning the actor for ENTER therefore happens before
// PlayEnter() begins.
Sequence EventSceneHandler::actAlone(EventSceneHandler::Row row, Actor actor) {
  switch (row->screen_direction) {
    case ENTER:
      if (isOfDefence(*row)) return PlayEnterDefence(actor);
      actor->setLocalRotation(fromEuler(0, entranceYaw, 0));
      return PlayEnter(actor, {GetSectionPositionX(entranceX), 0, middleLine});
    case ENTER_AT_BOSS_POS: return PlayEnter(actor, play()->bossDiePos);
    case ENTER_AT_PREV: return PlayEnterAtPrev(row, actor);
    case ENTER_AT_NEXT: PlayEnterAtNext(row, actor); return {};
    case OUT_DESTORY: return PlayOutDestroy(actor, isOfDefence(*row));
    case SKILL_PLAY: return PlaySkill(actor, row->screen_direction_value2);
    case ZOOM_IN: return camera()->updateMainCameraZoomIn(actor);
    default: return {};
  }
}

Sequence EventSceneHandler::PlayEnter(Actor actor, Vec3 place) {
  actor->setPosition(place);
  AddDirectionUnit(actor);
  playClip(actor, "idle");
  heroes()->PlayHeroAppear(actor);
  co_await seconds(StageHeroManager::HeroAppearExitTerm);
}

// The actor appears 47 ahead of the section's beginning and walks one section length back toward
// the party, where it stays.
Sequence EventSceneHandler::PlayEnterAtPrev(EventSceneHandler::Row row, Actor actor) {
  AddDirectionUnit(actor);
  const Vec3 from(GetSectionPositionX(farAheadX), 0, middleLine), way(-sectionLength, 0, 0);
  co_await PlayMove(actor, from, way, speedOf(*row), false);
  // The bubble runs on by itself, because without a cycle it lasts as long as the actor is there.
  // The story waits only `bubbleTime`.
  start(PlayBubble(actor, row, 0));
  co_await seconds(bubbleTime);
}

// The story goes on while the actor leaves.
void EventSceneHandler::PlayEnterAtNext(const EventSceneHandler::Row& row, const Actor& actor) {
  AddDirectionUnit(actor);
  // The walk starts wherever an earlier row left the actor, and hides it at its end.
  start(PlayMove(actor, actor->localPosition(), {sectionLength, 0, 0}, speedOf(*row), true));
}

// The actors walk in single file to the same end, or each from where it stands. They begin to talk when the first of
// them comes into the section.
Sequence EventSceneHandler::PlayMoveHero(EventSceneHandler::Row row) {
  const Lane lane = *laneOf(*row);
  const Units actors = GetHeros(castOf(*row));
  const float speed = speedOf(*row);
  SequenceHandle last;
  for (std::size_t i = 0; i < actors.size(); ++i) {
    const Actor actor = actors[i];
    AddDirectionUnit(actor);
    // All bubbles wait for the first actor to cover the 12 units to the section's beginning: at 4
    // units per second, 3 seconds.
    if (lane.talks) start(PlayBubble(actor, row, -behindX / unitsPerSecond(actors.front(), speed)));
    const Vec3 head = lane.z ? Vec3(GetSectionPositionX(behindX), 0, *lane.z) : actor->localPosition();
    // In a lane with a `z`, the third actor (i = 2) starts 8 behind the first and walks 8 farther,
    // so both end at the same point.
    const Vec3 gap = lane.z ? walkerGap * float(i) : Vec3(0);
    last = start(PlayMove(actor, head - gap, walkThrough + gap, speed, true));
  }
  // In such a lane the last actor has the longest way, so at equal speed the others have arrived
  // before it.
  co_await last;
}

// `t` is the share of the way covered. A way of 30 at 6 units per second takes 5 seconds, so a
// frame of 0.02 seconds adds 0.004. The clip runs at the same `speed` factor, which keeps the
// steps in time with the pace. The loop also ends if the actor is destroyed on its way.
Sequence EventSceneHandler::PlayMove(Actor actor, Vec3 from, Vec3 way, float speed, bool isDestroy) {
  const float duration = length(way) / unitsPerSecond(actor, speed);
  actor->setLocalRotation(lookAlong(way));
  playClip(actor, "move", speed);
  for (float t = 0; t < 1 && actor; t += gameClock().frameTime / duration) {
    actor->setLocalPosition(from + way * t);
    co_await nextFrame();
  }
  playClip(actor, "idle");
  if (!isDestroy || !actor) co_return;
  // Off the list first, so the camera no longer counts the actor. Despite `isDestroy` it is only
  // hidden and can be used again.
  std::erase(directionUnits, actor);
  actor->setActive(false);
}
