#include "app/game_master.h"
#include "engine/scene/component.h"

using namespace engine;

// The two buttons of a plain defeat panel in a world stage, for a layout that does without the result screen. None
// does: a defeat is shown by ResultUIManager.
class ResultDeafeat : public Component {
  COMPONENT(ResultDeafeat, Component)

  void Quit();
  void Retry();  // without a question
  OPERATIONS(Quit, Retry)
};

REGISTER(ResultDeafeat)

void ResultDeafeat::Quit() { GameMaster::Instance()->SceneToStageView(); }

void ResultDeafeat::Retry() { GameMaster::Instance()->SceneToWorld(false); }
