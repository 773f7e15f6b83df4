// What a scene's scenery does by itself when a section begins: a pillar falls on whoever stands there, or a monster
// swings by on a vine. Each direction is a marker below the manager.
#pragma once

#include <string_view>
#include <vector>

#include "core/base/game_object.h"

class WorldStageDirectionObject;

class WorldStageDirectionManager : public engine::Component {
  COMPONENT(WorldStageDirectionManager, engine::Component)

  enum DIRECTION_TYPE { NONE = 0, VINE = 1, PILLAR = 2 };

  engine::Sequence SetWorldSectionDirection();  // builds all models, while the battle loads
  void StartWorldSectionDirection(int section) const;
  void stopDirections() const;  // the scene outlasts a battle that is repeated

  // Down the chain of first children; none when it isn't there.
  static GameObject GetBone(const GameObject& from, std::string_view name);

 private:
  engine::Sequence SettingDirection(engine::Ref<WorldStageDirectionObject> direction);

  std::vector<engine::Ref<WorldStageDirectionObject>> directionObjs;
};

class WorldStageDirectionObject : public engine::Component {
  COMPONENT(WorldStageDirectionObject, engine::Component)

  WorldStageDirectionManager::DIRECTION_TYPE directionType = WorldStageDirectionManager::NONE;
  int sectionNo = 0;
  int delayTime = 0;  // seconds from the section's start until a pillar falls
  FIELDS(directionType, sectionNo, delayTime)

  GameObject mainObj;  // the pillar or the vine
  GameObject subObj;   // who hangs on the vine

  void StartDirection();

 private:
  engine::Sequence PlayPillarDirection();
  engine::Sequence PlayVineDirection();
};
