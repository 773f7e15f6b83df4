// The hub of a battle's scene, where its managers are found. So far only a few.
#pragma once

#include "engine/scene/component.h"

class SoundManager;
class StageUnitController;

class StageResourceManager : public engine::Component {
  COMPONENT(StageResourceManager, engine::Component)

  engine::Ref<SoundManager> soundMananger;
  engine::Ref<StageUnitController> unitController;
  engine::Ref<engine::SceneObject> BubbleUI;  // holds the speech bubbles
  FIELDS(soundMananger, unitController, BubbleUI)
};
