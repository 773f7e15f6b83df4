// The title card of a world stage: its name between two bars. It fades while the heroes come in.
#pragma once

#include "core/base/game_object.h"

class StageStartScene : public engine::Component {
  COMPONENT(StageStartScene, engine::Component)

  GameObject title, up, down;
  FIELDS(title, up, down)

  static engine::Ref<StageStartScene> show(const GameObject& parent);
  void onStarted() override;

  // Nobody calls it: the opening story begins in StagePlayController::StartBattleScene.
  engine::Sequence PlayStartScene();
  // The card goes and the heroes enter: with the bars sliding apart, or without.
  engine::Sequence PlayEndStartScene();
  engine::Sequence EndStartScene();

 private:
  engine::Sequence Move();
  engine::Sequence FadeOut(GameObject g);
};
