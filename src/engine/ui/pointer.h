// Sends the events of the mouse pointer, or of a touch, to interface elements.
#pragma once

#include "engine/scene/scene_object.h"

namespace engine {

class Control;
class Input;

struct PointerEvent {
  Vec2 pixel{0};              // from the lower left corner of the picture
  Vec2 position{0};           // in interface units, on the plane of the canvases
  Vec2 move{0};               // interface units since the previous drag event
  float wheel = 0;            // notches, positive away from the player
  bool dragging = false;      // also set on the click that ends a drag, sent only to objects that handle both events
  Ref<SceneObject> over;      // the element under the pointer, or a small control beside it; may be null
  Ref<SceneObject> receiver;  // the object whose components are called
};

// Returns the topmost element that takes pointer events at a point on the plane of the canvases; null if there is none.
Ref<SceneObject> elementAt(Vec2 position);

// The control that was pressed last, or that `selectControl` has set. A press on anything else clears it.
Ref<Control> selectedControl();
void selectControl(const Ref<Control>& control);

// Turns movements and presses into events. Used for the player's input as well as for presses by code.
class Pointer {
 public:
  void follow(const Input& input);  // called once a frame

  Vec2 position() const { return position_; }
  std::uint64_t lastPress() const { return lastPress_; }  // the first frame that shows its effect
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
  Ref<SceneObject> presser_, clicker_, dragger_;  // the objects that get the release, the click and the drag
  std::vector<Ref<SceneObject>> hovered_;         // from the innermost to the outermost
  bool held_ = false, dragging_ = false;
  std::uint64_t lastPress_ = 0;
};
Pointer& pointer();

}  // namespace engine
