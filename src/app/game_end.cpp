#include "app/game_end.h"

#include <utility>

#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "core/ui/variable_screen.h"
#include "engine/app/app.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "lobby/time_update.h"
#include "lobby/top_panel.h"
#include "net/http_agent.h"
#include "net/nets.h"

using namespace engine;

void GameEnd::Show() {
  Show(Resources::Load<SceneObject>("GameEnd"));
  keepAcrossLoads(GameEndPanel);
}

void GameEnd::Show(const GameObject& GameEndObject) {
  if (!GameEndPanel || !GameEndPanel->active()) {
    destroy(GameEndPanel);  // its texts may be in another language
    GameEndPanel = copy(GameEndObject);
    GameEndPanel->find("Mid/Panel/End")->get<Button>()->clicked.add(quit);
  }
  GameEndPanel->get<VariableScreen>()->Show();
}

void GameEnd::DestorySingletonAndGameStart() {
  copy(Resources::Load<SceneObject>("BlackWindowPrefab"))->setActive(true);
  destroy(GameEndPanel);
  ObjectPool::Instance()->Dispose();
  for (const GameObject& singleton : std::exchange(singletopnList, {})) destroy(singleton);
  HttpAgent::TIME_CHECK_CLEAR();
  HttpAgent::DROP_ALL();
  TimeUpdate::isLoginUpdateComplete = false;
  TopPanel::execNotice = false;
  Nets::Reset();
  setTimeScale(1);  // the game is also restarted from a paused battle, if the session is lost
  loadScene("GameStart");
}
