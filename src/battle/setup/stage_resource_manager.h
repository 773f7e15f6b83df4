// The hub of a battle's scene, where its managers are found. So far only a few.
#pragma once

#include "engine/scene/component.h"

class BattleManager;
class ChainAttackManager;
class EnvironmentManager;
class SoundManager;
class StageUnitController;

class StageResourceManager : public engine::Component {
  COMPONENT(StageResourceManager, engine::Component)

  engine::Ref<BattleManager> battleManager;
  engine::Ref<ChainAttackManager> chainAttackManager;
  engine::Ref<EnvironmentManager> enviromentmanager;
  engine::Ref<SoundManager> soundMananger;
  engine::Ref<StageUnitController> unitController;
  engine::Ref<engine::SceneObject> BubbleUI;  // holds the speech bubbles
  FIELDS(battleManager, chainAttackManager, enviromentmanager, soundMananger, unitController, BubbleUI)

  void onCreated() override;
};
