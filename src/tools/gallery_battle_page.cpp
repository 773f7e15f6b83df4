// Keeps the battle's small widgets busy on their page of the gallery.
#include <cmath>

#include "battle/hud/battle_widgets.h"
#include "engine/base/format.h"
#include "engine/scene/clock.h"
#include "modes/war_island/defence/defence_buff_card_select.h"

using namespace engine;

namespace {

struct BattlePage : Component {
  LOCAL_COMPONENT(BattlePage, Component)

  Ref<ResourcePanel> Resources;
  Ref<BattleLog> Log;
  Ref<DescBuffTimerHandler> Timer;
  Ref<DefenceBuffCard> Card;
  FIELDS(Resources, Log, Timer, Card)

  void pickUp(int type) {
    Resources->AddReSource(type, 3);
    Log->AddLog(format("Maren picks up three of kind {0}, looks round, and hopes that nobody has seen it.", type));
  }
  OPERATIONS(pickUp)

  void onCreated() override { Card->setLoading(); }
  void onFrame() override { Timer->setTimer(4 - float(std::fmod(gameClock().gameTime, 4.3))); }
};

}  // namespace
