#include "app/game_master.h"
#include "engine/scene/component.h"

using namespace engine;

// The two buttons of a plain defeat panel in a world stage, for a layout that does without the result screen. No layout
// uses it: ResultUIManager shows defeats.
class ResultDeafeat : public Component {
  COMPONENT(ResultDeafeat, Component)

  void Quit();
  void Retry();  // starts the stage again without asking
  OPERATIONS(Quit, Retry)
};

REGISTER(ResultDeafeat)

void ResultDeafeat::Quit() { GameMaster::Instance()->SceneToStageView(); }

void ResultDeafeat::Retry() { GameMaster::Instance()->SceneToWorld(false); }
