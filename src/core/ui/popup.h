// Makes an object a popup that the player's back key closes: while it is active it stands in the list of open popups,
// and the key closes the one above the others. What closing means:
//
//   "Popup": {}                                                  hides the object
//   "Popup": { "CloseEvent": "MissionPopup.OnClickClose" }       does what the template says
//   object().add<Popup>()->CloseAction = [this] { clickNo(); };  does what code says
#pragma once

#include <functional>
#include <vector>

#include "core/base/singleton.h"
#include "engine/scene/binding.h"

class PopupManager;

class Popup : public engine::Component {
  COMPONENT(Popup, engine::Component)

  std::function<void()> CloseAction;
  engine::Bindings CloseEvent;
  FIELDS(CloseEvent)

  void Close();
  OPERATIONS(Close)

  void onEnabled() override;
  void onDisabled() override;

 private:
  engine::Ref<PopupManager> manager;
};

// Hears the keys for what lies in front: the popup above the others, or the screen where there is none. The back key is
// told by whoever knows where the player is. Enter presses the one bright button ("next"), as the mouse would; so does
// Space in a box, but not on a screen or in a box with a field, where it may be meant for the field that was left. One
// that is written in has the keys for itself. A double press stays with its button: what has come in its place, such as
// the question that it has led to, needs one of its own.
class PopupManager : public Singleton<PopupManager> {
  COMPONENT(PopupManager, Singleton<PopupManager>)

  void Add(const engine::Ref<Popup>& popup) { popupList.push_back(popup); }
  void Remove(const engine::Ref<Popup>& popup) { std::erase(popupList, popup); }
  // The one that lies above the others, and of those that lie side by side the last that was opened. False when there
  // was none.
  bool ClosePopup();

  void onFrame() override;

 private:
  std::vector<engine::Ref<Popup>> popupList;
  bool isHeld = true;  // Enter or Space: one that is still down belongs to what was there before
  bool wasWriting = false;
  double pressedTime = -1;  // when either key last went down, but for the second of a double press
  engine::Ref<engine::Button> pressed;
};

// Beside a button: the one for these keys where none is bright, on a screen that is touched anywhere. Beside none: a
// box for them, though the back key doesn't close it.
class EnterKey : public engine::Component {
  COMPONENT(EnterKey, engine::Component)
};
