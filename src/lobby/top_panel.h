// The bar at the lobby's upper edge. Its left end offers the way back while a view is open, and other buttons on the
// main one. So far it has nothing but these.
#pragma once

#include <functional>

#include "engine/scene/component.h"

namespace engine {
class Animator;
}

class UIView;

class TopPanel : public engine::Component {
  COMPONENT(TopPanel, engine::Component)

  // Of the loaded lobby; without one the static operations do nothing.
  static inline engine::Ref<TopPanel> Instance;

  static void SetBackButtonShowAnimation();
  static void SetBackButtonHide();
  static void SetEtcAndBackButtonHide();
  static void CheckNotice() {}  // what waits to be told when the lobby opens
  // What the next step back does instead.
  static void SetBackActionForOnce(std::function<void()> action);

  void OnClickBackButton();
  void OnClickSetupButton();  // the options
  OPERATIONS(OnClickBackButton, OnClickSetupButton)

  engine::Ref<UIView> EtcButtons;
  engine::Ref<engine::SceneObject> BackButton;
  engine::Ref<engine::Animator> BackButtonAnimator;
  FIELDS(EtcButtons, BackButton, BackButtonAnimator)

  void onCreated() override { Instance = this; }

 private:
  std::function<void()> backActionForOnce;
};
