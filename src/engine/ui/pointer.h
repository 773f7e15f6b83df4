// The pointer over the interface: what it meets, and who hears of it.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Control;
class Input;

struct PointerEvent {
  Vec2 pixel{0};              // from the picture's lower left corner
  Vec2 position{0};           // in the world of the interface, where the canvases stand
  Vec2 move{0};               // in the same units, since the last event of its kind
  float wheel = 0;            // notches, positive away from the player
  bool dragging = false;      // a click that ends a drag comes nevertheless, when one object takes both
  Ref<SceneObject> over;      // the element under the pointer now, or none
  Ref<SceneObject> receiver;  // the object whose components are called
};

// The topmost element, in drawing order, that takes the pointer at a point of the interface's world. None: the pointer
// is free for what the scene's cameras show.
Ref<SceneObject> elementAt(Vec2 position);

// The control that was pressed last. A press on anything else clears it.
Ref<Control> selectedControl();
void selectControl(const Ref<Control>& control);

// Turns what the pointer does into events. The player's hand and presses by code go through the same one.
class Pointer {
 public:
  void follow(const Input& input);  // the frame's step

  Vec2 position() const { return position_; }
  void moveTo(Vec2 position);
  void press();
  void release();
  void turnWheel(float notches);

 private:
  using Handler = void (Component::*)(const PointerEvent&);
  using Kind = bool Handlers::*;

  void send(const Ref<SceneObject>& receiver, Kind kind, Handler handler, PointerEvent event) const;
  void hover();
  PointerEvent event() const;

  Vec2 position_{0}, pressedAt_{0}, draggedTo_{0};
  Ref<SceneObject> over_;
  Ref<SceneObject> presser_, clicker_, dragger_;  // who took the press, and who will take a click or drag
  std::vector<Ref<SceneObject>> hovered_;         // from the innermost outward
  bool held_ = false, dragging_ = false;
};
Pointer& pointer();

}  // namespace engine
