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
#include "core/ui/enter_key.h"
#include "engine/scene/binding.h"

class PopupManager;

class Popup : public engine::Component {
  COMPONENT(Popup, engine::Component)

  std::function<void()> CloseAction;
  engine::Bindings CloseEvent;
  FIELDS(CloseEvent)

  void Close();
  OPERATIONS(Close)

  bool isInSight() const;

  void onEnabled() override;
  void onDisabled() override;

 private:
  engine::Ref<PopupManager> manager;
};

// Knows the open popups. The back key is told by whoever knows where the player is; Enter and Space are heard here.
class PopupManager : public Singleton<PopupManager> {
  COMPONENT(PopupManager, Singleton<PopupManager>)

  void Add(const engine::Ref<Popup>& popup) { popupList.push_back(popup); }
  void Remove(const engine::Ref<Popup>& popup) { std::erase(popupList, popup); }
  // The one that lies above the others, and of those that lie side by side the last that was opened. False when there
  // was none.
  bool ClosePopup();
  bool isAnyOpen() const;

  void onFrame() override { enterPresses.hearKeys(); }

 private:
  std::vector<engine::Ref<Popup>> popupList;
  EnterPresses enterPresses;
};
