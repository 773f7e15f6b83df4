// Scenery that moves when a section begins: a pillar falls on the units in its way, or a monster swings by on a vine.
// For each such event there is a WorldStageDirectionObject below the manager.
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
  void stopDirections() const;  // for a repeated battle, which keeps the scene

  // Searches down the chain of first children; nullptr if there is no such bone.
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
  GameObject subObj;   // the monster on the vine

  void StartDirection();

 private:
  engine::Sequence PlayPillarDirection();
  engine::Sequence PlayVineDirection();
};
