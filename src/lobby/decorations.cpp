#include "lobby/decorations.h"

#include "core/ui/ignore_clicks.h"
#include "core/ui/popup.h"
#include "core/ui/ui_view.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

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

void HeroTalk::onEnabled() { start(fade(0, 1)); }

void HeroTalk::OnClickBack() {
  IgnoreClicks::ON(*this, talkFadeTime);
  object().setActive(true);
  stopAll();
  start(fade(1, 0));
}

Sequence HeroTalk::fade(float from, float to) {
  for (float time = 0; time < talkFadeTime;) {
    time += gameClock().frameTime;
    canvasGroup->alpha = lerp(from, to, clamp01(time / talkFadeTime));
    co_await nextFrame();
  }
  if (to == 0) object().setActive(false);
}

Sequence HexaAnimation::glow() {
  object().get<Image>()->setEnabled(true);
  co_await phase(_startAlpha, _midAlpha, _1stTime);
  co_await phase(_midAlpha, _endAlpha, _2ndTime);
  object().get<Image>()->setEnabled(false);
}

Sequence HexaAnimation::phase(float from, float to, float time) {
  for (float passed = 0; passed < time; passed += gameClock().frameTime) {
    object().get<Image>()->setAlpha(lerp(from, to, passed / time));
    co_await nextFrame();
  }
}
