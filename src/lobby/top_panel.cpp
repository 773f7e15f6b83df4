#include "lobby/top_panel.h"

#include <utility>

#include "core/ui_view_manager.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(TopPanel)

void TopPanel::SetBackButtonShowAnimation() {
  if (!Instance) return;
  Instance->EtcButtons->Hide();
  Instance->BackButton->setActive(true);
  Instance->BackButtonAnimator->play("on");
}

void TopPanel::SetBackButtonHide() {
  if (!Instance) return;
  Instance->EtcButtons->ShowAnimation();
  Instance->BackButton->setActive(false);
}

void TopPanel::SetEtcAndBackButtonHide() {
  if (!Instance) return;
  Instance->EtcButtons->Hide();
  Instance->BackButton->setActive(false);
}

void TopPanel::SetBackActionForOnce(std::function<void()> action) {
  if (Instance) Instance->backActionForOnce = std::move(action);
}

void TopPanel::OnClickBackButton() {
  if (const std::function<void()> once = std::exchange(backActionForOnce, {}))
    once();
  else
    UIViewManager::Instance()->PopView();
}

void TopPanel::OnClickSetupButton() { findPath("/UI/PopCanvas/Setting")->setActive(true); }
