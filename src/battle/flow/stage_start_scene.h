// The title card of a world stage: its name between two bars. The name fades before an opening story, the rest while
// the heroes come in.
#pragma once

#include "core/base/game_object.h"

class StageStartScene : public engine::Component {
  COMPONENT(StageStartScene, engine::Component)

  GameObject title, up, down;
  FIELDS(title, up, down)

  static engine::Ref<StageStartScene> show(const GameObject& parent);
  void onStarted() override;

  engine::Sequence PlayStartScene();  // fades the name out before an opening story
  // Fade the card out while the heroes enter. PlayEndStartScene also slides the bars apart.
  engine::Sequence PlayEndStartScene();
  engine::Sequence EndStartScene();

 private:
  engine::Sequence Move();
  engine::Sequence FadeOut(GameObject g);
};
