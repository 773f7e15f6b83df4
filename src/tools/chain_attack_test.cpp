// Developer scene that plays the cut-scene of a chain attack without a battle. Opened with --scene ChainAttackTest. The
// scene file names the fighters; two of the attackers are optional.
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
