// Plays a battle's stories: the rows of "stage_event", one after the other. A row is a talk, a sound, or an act by
// figures that take no part in the fight. Stories aren't sent as commands, so no battle log has them.
#pragma once

#include <string>
#include <vector>

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/stage_event_script.h"
#include "engine/base/math.h"

class TalkEvent;

class EventSceneHandler : public engine::Component {
  COMPONENT(EventSceneHandler, engine::Component)

  using Row = TableRow<StageEventScript>;
  using SECTION_KIND = StageEventScript::SECTION_KIND;

  void onStarted() override;

  GameObject talkBox;  // shows what the speakers say; inactive while there is no talk

  // The stories of a world stage, by section (from 0) and occasion. Each row is played once.
  bool isEventExist(int wave, SECTION_KIND kind) const;
  void PlayEvent(int wave, SECTION_KIND kind);
  // Plays a story after `t` seconds or, without `t`, as soon as no other is playing. With `isFirst`, the heroes enter
  // at its end.
  void PlayEventDelay(int wave, SECTION_KIND kind, float t, bool isFirst);
  void PlayEventDelay(int wave, SECTION_KIND kind, bool isFirst);
  void Play(SECTION_KIND kind);

  // The stories of the defence.
  void PlayEvent(StageEventScript::DEFENCE_KIND kind, int id);
  void PlayEvent(const std::vector<int>& ids);
  bool isExistNextEvent() const;

  // Plays a single row, such as that for the time running out. nullptr ends the current story.
  void Play(const Row& row);

  bool IsEventPlaying() const;
  void PlayNextEvent();
  void PlayNextEvent(SECTION_KIND kind);
  StageEventScript::DESCRIPTION_KIND getNextDescriptionKind() const;
  void Done();

  // Returns `name` or, with `isUserName`, the player's nickname in the colour that `name` gives after a "#".
  static std::string GetCharacterName(bool isUserName, const std::string& name);
  static std::string GetRandomDescription(const std::vector<std::string>& lines);

  // The actors: event_scene_handler_acts.cpp. They are created hidden, one set for each act, before the battle begins.
  Units PreloadingHero(const std::vector<int>& ids);
  void ClearHero();
  void GetInCameraUnitPositions(std::vector<engine::Vec3>& positions) const;
  void addActorsOnStage(Units& found) const;

 private:
  engine::Sequence playWhenFree(int wave, SECTION_KIND kind);
  void playDefenceStep();
  void perform(const Row& row);
  Row GetEventScript(int inSection, SECTION_KIND kind) const;
  void PlayTalkEvent(const StageEventScript& row);
  void PlayTalkAndActEvent(const StageEventScript& row);
  void PlaySoundEvent(const StageEventScript& row);
  void PlaySameTimeEvent(StageEventScript::SCREEN_DIRECTION direction);
  void hideTalk();

  void PlayActEvent(const Row& row, bool isSameTimeEvent);
  engine::Sequence act(Row row, bool isSameTimeEvent);
  engine::Sequence actAlone(Row row, GameObject actor);
  void SetZoomInActor();
  GameObject GetHero(int id);
  Units GetHeros(const std::vector<int>& ids);
  void AddDirectionUnit(const GameObject& actor);
  engine::Sequence PlayEnter(GameObject actor, engine::Vec3 place);
  engine::Sequence PlayEnterAtPrev(Row row, GameObject actor);
  void PlayEnterAtNext(const Row& row, const GameObject& actor);
  engine::Sequence PlayMoveHero(Row row);
  engine::Sequence PlayMove(GameObject actor, engine::Vec3 from, engine::Vec3 way, float speed, bool isDestroy);

  engine::Ref<TalkEvent> talkevent;
  StageEventScript::Events eventScripts;  // rows of this stage that are still to be played
  Row curEventScript;
  int section = 1;  // from 1
  SECTION_KIND section_kind = SECTION_KIND::START_FIRST_HERO;
  bool isPlaying = false;
  bool isFirstChat = false;
  std::vector<int> stageEventIdList;  // the defence's current story
  std::size_t eventIndex = 0;

  std::vector<Units> actorSets;
  Units directionUnits;  // actors that have entered and not walked off; the camera keeps their places in view
  GameObject zoominActor;
};
