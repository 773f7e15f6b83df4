// Makes an object a popup that the back key closes. While the object is active, it is in the list of open popups, of
// which the key closes the topmost one. Ways to define what closing does:
//
//   "Popup": {}                                                  hides the object, or fades its VariableScreen out
//   "Popup": { "CloseEvent": "SettingOption.close" }             calls an operation
//   object().add<Popup>()->CloseAction = [this] { clickNo(); };  calls a function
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

// The list of open popups. Handles Enter and Space. The back key is handled by GameMaster, the start scene and the
// result screen, which call `ClosePopup`.
class PopupManager : public Singleton<PopupManager> {
  COMPONENT(PopupManager, Singleton<PopupManager>)

  void Add(const engine::Ref<Popup>& popup) { popupList.push_back(popup); }
  void Remove(const engine::Ref<Popup>& popup) { std::erase(popupList, popup); }
  // Closes the popup that is drawn above all others. Returns false if none is visible.
  bool ClosePopup();
  bool isAnyOpen() const;

  void onFrame() override { enterPresses.handleKeys(); }

 private:
  std::vector<engine::Ref<Popup>> popupList;
  EnterPresses enterPresses;
};
