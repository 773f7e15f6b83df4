// A view that brings dozens of new pictures at once would stutter as it opens. So the faces of all heroes are loaded
// with the lobby, which hands their drawings to the drawing thread (engine/data/draw_ahead.h). That thread cuts no
// crops and no paper edges, and knows no order, so the player's own faces and the pictures of the given views are
// finished here, one in a frame. Those of the maps are so large that the thread must have drawn them first; then come
// several in a frame. Nor should the first press have to wait for its sound.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class AssetsAhead : public engine::Component {
  COMPONENT(AssetsAhead, engine::Component)

  std::vector<GameObject> views, maps;
  FIELDS(views, maps)

  void onStarted() override;

 private:
  engine::Sequence fetchInTurn();
};
