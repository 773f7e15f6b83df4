// The cut-scene of a chain attack without a battle, to try it out. Opened with --scene ChainAttackTest. Who takes part
// stands in the scene's file; two of the attackers may be left out.
#include "battle/chain/cinema_play.h"
#include "data/player/ui_data_manager.h"

using namespace engine;

namespace {

struct ChainAttackTest : Component {
  LOCAL_COMPONENT(ChainAttackTest, Component)

  Ref<CinemaPlay> cinemaPlay;
  FIELDS(cinemaPlay)

  void onStarted() override {
    UIDataManager::Instance()->Init();
    cinemaPlay->PlayForTool();
  }
};

}  // namespace
