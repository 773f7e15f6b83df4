#include "lobby/decorations.h"

#include "core/ui/fade.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup.h"
#include "core/ui/ui_view.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

using namespace engine;

REGISTER(HeroTalk)
REGISTER(HeroTalkFaces)
REGISTER(HexaAnimation)

namespace {

constexpr float talkFadeTime = 0.5f;  // seconds

}  // namespace

void HeroTalk::onCreated() {
  canvasGroup = object().getOrAdd<CanvasGroup>();
  if (const Ref<UIView> view = object().get<UIView>()) view->InitAction = [](const std::string&) {};
  object().add<Popup>()->CloseAction = [this] { OnClickBack(); };
}

void HeroTalk::onEnabled() {
  canvasGroup->alpha = 0;
  start(fadeTo(canvasGroup, 1, talkFadeTime));
}

void HeroTalk::OnClickBack() {
  IgnoreClicks::ON(*this, talkFadeTime);
  object().setActive(true);
  stopAll();
  start(fadeAway());
}

Sequence HeroTalk::fadeAway() {
  co_await fadeTo(canvasGroup, 0, talkFadeTime);
  object().setActive(false);
}

Sequence HexaAnimation::glow() {
  object().get<Image>()->setEnabled(true);
  co_await phase(_startAlpha, _midAlpha, _1stTime);
  co_await phase(_midAlpha, _endAlpha, _2ndTime);
  object().get<Image>()->setEnabled(false);
}

Sequence HexaAnimation::phase(float from, float to, float time) {
  return over(time, [=, this](float share) { object().get<Image>()->setAlpha(lerp(from, to, share)); });
}
