// A box over the screen that is answered once: it appears, and after the answer it disappears and is gone. It runs on
// real time, so that it works while the game stands still. A new kind is a template and a few lines:
//
//   class GiftBox : public PopupPanel {
//     COMPONENT(GiftBox, PopupPanel)
//     static void SHOW(const std::string& name) {
//       const Ref<GiftBox> box = Make<GiftBox>("GiftBox");
//       box->Title->setText(name);
//       box->Open({}, true, [box] { box->clickTake(); });  // what the back key does
//     }
//     void clickTake() {
//       if (Answer()) takeGift();
//     }
//     Ref<Text> Title;
//     FIELDS(Title)
//     OPERATIONS(clickTake)
//   };
#pragma once

#include <functional>
#include <string>

#include "core/base/game_object.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"

class PopupPanel : public engine::Component {
  COMPONENT(PopupPanel, engine::Component)
  using Action = std::function<void()>;

  engine::Ref<engine::Animator> PopupPanelRootAni;  // of the box itself: "on" and "off"
  engine::Ref<engine::Graphic> Back;                // darkens the screen behind it
  float _totalTime = 0.2f;                          // seconds of appearing and disappearing
  float backMaxAlpha = 0.7f;
  FIELDS(PopupPanelRootAni, Back, _totalTime, backMaxAlpha)

  // A hidden copy of the template.
  template <class Box>
  static engine::Ref<Box> Make(const char* name) {
    return copyOf(name)->template get<Box>();
  }
  // A canvas above everything, which survives scene loads.
  static GameObject GET_TOP_PARENT();
  // Puts any popup below `parent`; without one on the scene's "PopCanvas", or on a top canvas where there is none.
  static void Place(const GameObject& popup, const GameObject& parent);
  // Destroys it, with the top canvas that it stood on.
  static void Remove(const GameObject& popup);

  // Shows the box. A modal one keeps the player from everything behind it.
  void Open(const GameObject& parent, bool modal, Action backKey);
  // Closes it. False when it was closed before: then the press doesn't count.
  bool Answer();
  void clickClose() { Answer(); }
  OPERATIONS(clickClose)

  void onEnabled() override;

 private:
  static GameObject copyOf(const char* name);
  engine::Sequence disappear();

  bool isDone = false;
};
