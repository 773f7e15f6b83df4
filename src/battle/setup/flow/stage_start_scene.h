// The title card of a world stage: its name between two bars. It fades while the heroes come in.
#pragma once

#include "engine/scene/component.h"

class StageStartScene : public engine::Component {
  COMPONENT(StageStartScene, engine::Component)

  engine::Ref<engine::SceneObject> title, up, down;
  FIELDS(title, up, down)

  static engine::Ref<StageStartScene> show(const engine::Ref<engine::SceneObject>& parent);
  void onStarted() override;

  // The title fades, and the opening story begins.
  engine::Sequence PlayStartScene();
  // The card goes and the heroes enter: with the bars sliding apart, or without.
  engine::Sequence PlayEndStartScene();
  engine::Sequence EndStartScene();

 private:
  engine::Sequence Move();
  engine::Sequence FadeOut(engine::Ref<engine::SceneObject> g);
};
