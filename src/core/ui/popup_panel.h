// Base class of boxes that are answered once: a box fades in, and after the answer it fades out and is destroyed. It
// uses real time, so that it also works while the game is paused. A new kind is a template and a few lines:
//
//   class GiftBox : public PopupPanel {
//     COMPONENT(GiftBox, PopupPanel)
//     static void SHOW(const std::string& name) {
//       const Ref<GiftBox> box = Make<GiftBox>("GiftBox");
//       box->Title->setText(name);
//       box->Open({}, true, [box] { box->clickTake(); });  // action of the back key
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

  engine::Ref<engine::Animator> PopupPanelRootAni;  // plays the clips "on" and "off" of the box
  engine::Ref<engine::Graphic> Back;                // darkens the screen behind the box
  float _totalTime = 0.2f;                          // duration of fading in or out, in seconds
  float backMaxAlpha = 0.7f;
  FIELDS(PopupPanelRootAni, Back, _totalTime, backMaxAlpha)

  // Creates a hidden copy of the template.
  template <class Box>
  static engine::Ref<Box> Make(const char* name) {
    return copyOf(name)->template get<Box>();
  }
  // Creates a canvas above everything, which survives scene loads.
  static GameObject GET_TOP_PARENT();
  // Moves any popup below `parent`; by default to the scene's "PopCanvas", or to a new top canvas if there is none.
  static void Place(const GameObject& popup, const GameObject& parent);
  // Destroys a popup, and its top canvas if nothing else is on it.
  static void Remove(const GameObject& popup);

  // Shows the box. A modal box blocks everything behind it.
  void Open(const GameObject& parent, bool modal, Action backKey);
  // Closes the box. Returns false if it was answered before; the caller then ignores the press.
  bool Answer();
  void clickClose() { Answer(); }
  OPERATIONS(clickClose)

  void onEnabled() override;

 private:
  static GameObject copyOf(const char* name);
  engine::Sequence disappear();

  bool isDone = false;
};
