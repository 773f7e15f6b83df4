// What lies above what. Each canvas of the game names its layer, and whoever wants the picture for itself says which
// layers it hides meanwhile.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/ui/canvas.h"

class LayerCanvas : public engine::Canvas {
  COMPONENT(LayerCanvas, engine::Canvas)

  // From the bottom up.
  enum Layer {
    field,       // the lobby's views; in a battle what hangs on its units
    battle,      // the battle screen
    chainCards,  // what a chain attack did
    story,       // who talks during a battle
    topBar,      // of the lobby
    result,
    darkScreen,  // saves power
    menu,        // a battle's options, its choice of cards, a boss's banner
    chat,
    popups,
    lesson,
    effects,  // the lobby's, over its popups
    curtain,  // falls before the loading panel comes
    loading,
    trouble,  // a request that takes long, and the way out
    top,
  };
  void setLayer(Layer layer);

  // Nothing on these is seen or touched until `owner` shows them again, or is itself hidden or destroyed.
  static void hide(const engine::Component& owner, std::vector<Layer> layers);
  static void show(const engine::Component& owner);
  bool isHidden() const;

  void prepare(engine::Painter& painter) const override;
  bool letsPointerIn() const override;
  void onEnabled() override;

  FIELDS_WITH(engine::Canvas, (layer_, "layer"))

 private:
  Layer layer_ = field;
};
