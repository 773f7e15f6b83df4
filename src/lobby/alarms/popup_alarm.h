// The notice that slides in from the left, stays for a few seconds and slides out again. Where it stays, and how wide
// it may be, says the scene's "NoticePlace"; what friends say stands below it meanwhile (below_notices.cpp).
//   PopupAlarm::SHOW({}, title, text, true, [this] { goThere(); });
#pragma once

#include <functional>
#include <string>

#include "core/base/game_object.h"
#include "engine/base/math.h"
#include "engine/ui/element.h"

class PopupAlarm : public engine::Element {
  COMPONENT(PopupAlarm, engine::Element)
  using Action = std::function<void()>;

  // The button closes it and runs the action; it may be switched off. Without a parent it stands on the "PopCanvas".
  static engine::Ref<PopupAlarm> SHOW(const GameObject& parent, const std::string& title, const std::string& desc,
                                      bool IsOKButton, Action action);
  // Above everything; it survives scene loads.
  static engine::Ref<PopupAlarm> SHOW_TOP_PARENT(const std::string& title, const std::string& desc, bool IsOKButton,
                                                 Action action);

  static inline int CountPopupAlarm = 0;  // how many there are

  void ClickOk();
  void SetOff();
  void show() { start(slideIn()); }
  void Hide() { start(slideOut()); }
  OPERATIONS(ClickOk, Hide)

  void waitForAnswer(float seconds);  // so long, unless the player puts it away

  float ShowTime = 0.3f;  // seconds of sliding
  float WaitTime = 5;
  engine::Ref<engine::Text> TitleText, DescText;
  engine::Ref<engine::Button> Okbutton;
  GameObject PutAway;
  FIELDS(ShowTime, WaitTime, TitleText, DescText, Okbutton, PutAway)

  void onCreated() override { ++CountPopupAlarm; }
  void onDestroyed() override { --CountPopupAlarm; }
  void onEnabled() override;
  void onFrame() override;
  void prepare(engine::Painter& painter) const override;
  bool letsPointerIn() const override;

 private:
  engine::Sequence slideIn();
  engine::Sequence slideOut();
  void moveTo(float x);
  engine::Rect whatHasArrived() const;
  bool hasPlace() const;

  Action OkFunc;
  bool isDone = false;
  engine::Ref<engine::Rectangle> kept;  // the place, as long as its scene is there
  engine::Vec2 position{0, 0};          // of the last one
  float shift = 0;                      // from there, while it slides
};
