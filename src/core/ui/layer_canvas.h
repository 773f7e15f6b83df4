// A canvas on one of the game's UI layers, which define what is drawn above what. Components can hide whole layers,
// e.g. during a cut-scene.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/ui/canvas.h"

class LayerCanvas : public engine::Canvas {
  COMPONENT(LayerCanvas, engine::Canvas)

  // From bottom to top.
  enum Layer {
    field,       // the lobby's views; in a battle what is attached to units, such as hit-point bars
    battle,      // the battle screen
    chainCards,  // results of a chain attack
    story,       // dialogue during a battle
    topBar,      // the lobby's bar of resources
    result,
    darkScreen,  // power saving
    menu,        // a battle's options, its choice of cards, a boss's banner
    chat,
    popups,
    lesson,
    effects,  // of the lobby, above its popups
    curtain,  // fades the screen before the loading panel appears
    loading,
    trouble,  // the circle for late replies, and the question whether to quit the game
    top,
  };
  void setLayer(Layer layer);

  // Hides layers while `owner` is active, until `show` is called for it. Hidden layers accept no presses.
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
