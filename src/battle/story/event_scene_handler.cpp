// EventSceneHandler: when each row of a story is played, and how it leads to the next. Even a row that shows nothing
// must lead on, because the battle may be waiting for the story's end.
#include "battle/story/event_scene_handler.h"

#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/sound/stage_sound_manager.h"
#include "core/assets/object_pool.h"
#include "core/sound/sound_manager.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/scene/world.h"
#include "tutorial/talk_event.h"

using namespace engine;
using namespace battle;
using DEFENCE_KIND = StageEventScript::DEFENCE_KIND;
using DESCRIPTION_KIND = StageEventScript::DESCRIPTION_KIND;
using DIRECTION_KIND = StageEventScript::DIRECTION_KIND;

REGISTER(EventSceneHandler)

namespace {

constexpr std::string_view player = "1";  // in a row: the player, in place of a portrait
constexpr std::size_t colourDigits = 6;

bool isOfDefence(const EventSceneHandler::Row& row) { return row && row->sort == StageEventScript::SORT::DEFENCE; }

bool isTalk(const StageEventScript& row) {
  return row.direction_kind == DIRECTION_KIND::MSG || row.direction_kind == DIRECTION_KIND::MSG_AND_SCREEN;
}

// Whether the row is skipped: in parts of a stage that the player has won before, only the sounds are played.
bool checkEventSkip(const StageEventScript& row) {
  if (row.direction_kind == DIRECTION_KIND::SOUND || row.sort == StageEventScript::SORT::DEFENCE) return false;
  return battleMode().stagePart < UserData::Instance()->GetStageNow(battleMode().stage);
}

// Whether the row only marks the end of a talk, or holds lines for a bubble.
bool isOnlyAMark(const StageEventScript& row) {
  return row.direction_kind == DIRECTION_KIND::MSG && row.description_kind != DESCRIPTION_KIND::NORMAL;
}

}  // namespace

void EventSceneHandler::onStarted() {
  talkBox = copy(ObjectPool::Instance()->loadingprefabs->getPrefab("TalkEvent"), object());
  talkBox->toFirstSibling();
  talkevent = talkBox->get<TalkEvent>();
  talkevent->SetKind(TalkEvent::EVENT_SCENE);

  if (!battleMode().isWorldStage) return;
  StageEventScript::GetAllCurrentEvents(battleMode().stage, battleMode().stagePart, eventScripts);
  SetZoomInActor();
}

EventSceneHandler::Row EventSceneHandler::GetEventScript(int inSection, SECTION_KIND kind) const {
  const auto row = std::ranges::find_if(
      eventScripts, [&](const Row& untold) { return untold->SECTION == inSection && untold->section_kind == kind; });
  return row == eventScripts.end() ? nullptr : *row;
}

bool EventSceneHandler::isEventExist(int wave, SECTION_KIND kind) const {
  return GetEventScript(wave + 1, kind) != nullptr;
}

void EventSceneHandler::PlayEvent(int wave, SECTION_KIND kind) {
  isPlaying = true;
  section = wave + 1;
  if (kind != SECTION_KIND::START_LAST_MOB_APPEAR) section_kind = kind;
  Play(kind);
}

void EventSceneHandler::PlayEventDelay(int wave, SECTION_KIND kind, float t, bool isFirst) {
  isFirstChat = isFirst;
  after(t, [this, wave, kind] {
    if (activeAndEnabled()) PlayEvent(wave, kind);  // otherwise the player has left the battle
  });
}

void EventSceneHandler::PlayEventDelay(int wave, SECTION_KIND kind, bool isFirst) {
  isFirstChat = isFirst;
  start(playWhenFree(wave, kind));
}

Sequence EventSceneHandler::playWhenFree(int wave, SECTION_KIND kind) {
  co_await until([this] { return !isPlaying; });
  PlayEvent(wave, kind);
}

void EventSceneHandler::Play(SECTION_KIND kind) {
  const Row row = GetEventScript(section, kind);
  if (!row) return Play(row);
  std::erase(eventScripts, row);
  curEventScript = row;
  if (checkEventSkip(*row) || isOnlyAMark(*row)) return PlayNextEvent(kind);

  if (kind == SECTION_KIND::START_FIRST_HERO) {
    camera()->playDefaultCamera();
    StageAIHandler::setHeroIdle();
  }
  perform(row);
}

void EventSceneHandler::Play(const Row& row) {
  // A talk whose text is still being typed ends the story itself later, and until then the battle waits for it.
  if (!row && talkevent->isTyping()) return;
  curEventScript = row;
  if (row)
    perform(row);
  else
    Done();
}

void EventSceneHandler::PlayEvent(DEFENCE_KIND kind, int id) {
  isPlaying = true;
  section_kind = SECTION_KIND::START_LAST_MOB_APPEAR;
  Play(kind == DEFENCE_KIND::WAVE_EVENT ? StageEventScript::FindDefenceWaveEvent(kind, id)
                                        : StageEventScript::FindDefenceEvent(kind, id));
}

void EventSceneHandler::PlayEvent(const std::vector<int>& ids) {
  isPlaying = true;
  section_kind = SECTION_KIND::START_LAST_MOB_APPEAR;
  stageEventIdList = ids;
  eventIndex = 0;
  playDefenceStep();
}

void EventSceneHandler::playDefenceStep() {
  if (stageEventIdList.empty()) return Done();
  curEventScript = eventIndex < stageEventIdList.size()
                       ? StageEventScript::FindDefenceWaveEvent(DEFENCE_KIND::WAVE_EVENT, stageEventIdList[eventIndex])
                       : nullptr;
  if (curEventScript)
    perform(Row(curEventScript));
  else
    Done();
}

bool EventSceneHandler::isExistNextEvent() const { return eventIndex + 1 < stageEventIdList.size(); }

void EventSceneHandler::PlayNextEvent() { PlayNextEvent(section_kind); }

void EventSceneHandler::PlayNextEvent(SECTION_KIND kind) {
  if (!isOfDefence(curEventScript)) return Play(kind);
  ++eventIndex;
  playDefenceStep();
}

DESCRIPTION_KIND EventSceneHandler::getNextDescriptionKind() const {
  const Row row = isOfDefence(curEventScript) ? curEventScript : GetEventScript(section, section_kind);
  return row ? row->description_kind : DESCRIPTION_KIND::INVALID;
}

void EventSceneHandler::perform(const Row& row) {
  switch (row->direction_kind) {
    case DIRECTION_KIND::MSG: return PlayTalkEvent(*row);
    case DIRECTION_KIND::SOUND: return PlaySoundEvent(*row);
    case DIRECTION_KIND::SCREEN: return PlayActEvent(row, false);
    case DIRECTION_KIND::MSG_AND_SCREEN: return PlayTalkAndActEvent(*row);
    case DIRECTION_KIND::NO: break;
  }
  PlayNextEvent(row->section_kind);
}

// The text box continues the story itself, after a pause for reading the line.
void EventSceneHandler::PlayTalkEvent(const StageEventScript& row) {
  // The text box would overlap both of these.
  hub()->battleManager->CloseHeroInfo();
  hub()->battleManager->HideChainAttackResultUI();
  hub()->soundMananger->PlayEventScene();
  talkevent->StartTalk(row.character_left, row.character_right, row.character_left_alpha, row.character_right_alpha,
                       GetCharacterName(row.character_left == player, row.character_left_name),
                       GetCharacterName(row.character_right == player, row.character_right_name), row.description_type,
                       GetRandomDescription(row.descriptions));
}

void EventSceneHandler::PlayTalkAndActEvent(const StageEventScript& row) {
  PlayTalkEvent(row);
  if (zoominActor) start(camera()->updateMainCameraZoomIn(zoominActor));
}

void EventSceneHandler::PlaySoundEvent(const StageEventScript& row) {
  hideTalk();
  if (const auto sounds = findFirst<StageSoundManager>()) sounds->StartWaveSound(row.sound_id, row.sound_probability);
  PlayNextEvent(row.section_kind);
}

void EventSceneHandler::PlayActEvent(const Row& row, bool isSameTimeEvent) {
  hideTalk();
  start(act(row, isSameTimeEvent));
}

// Plays the row for the other side, too: actors on the left and on the right start at the same time.
void EventSceneHandler::PlaySameTimeEvent(StageEventScript::SCREEN_DIRECTION direction) {
  const auto otherSide = StageEventScript::GetSameTimeDirection(direction);
  const auto partner = std::ranges::find_if(eventScripts, [&](const Row& untold) {
    return untold->SECTION == section && untold->section_kind == section_kind && untold->screen_direction == otherSide;
  });
  if (otherSide == StageEventScript::SCREEN_DIRECTION::NO || partner == eventScripts.end()) return;
  const Row row = *partner;
  eventScripts.erase(partner);
  PlayActEvent(row, true);
}

void EventSceneHandler::hideTalk() {
  talkevent->clear();
  talkevent->object().setActive(false);
}

void EventSceneHandler::Done() {
  stageEventIdList.clear();
  hub()->soundMananger->EndEventScene();
  isPlaying = false;
  play()->isEvent = false;
  play()->isEventEnd = true;
  talkevent->Deactive();
  if (std::exchange(isFirstChat, false)) play()->bringHeroesIn();
}

bool EventSceneHandler::IsEventPlaying() const {
  if (!curEventScript) return false;
  const bool fadesOut = isTalk(*curEventScript) && curEventScript->description_kind == DESCRIPTION_KIND::FADE_OUT;
  return isPlaying || (fadesOut && talkevent->object().active());
}

std::string EventSceneHandler::GetCharacterName(bool isUserName, const std::string& name) {
  if (!isUserName) return name;
  const std::string nickname = UserData::Instance()->Nickname;
  const std::size_t mark = name.find('#');
  return mark == name.npos ? nickname
                           : format("<color=#{0}>{1}</color>", name.substr(mark + 1, colourDigits), nickname);
}

std::string EventSceneHandler::GetRandomDescription(const std::vector<std::string>& lines) {
  return lines.empty() ? "" : lines[std::size_t(randomInt(0, int(lines.size())))];
}
