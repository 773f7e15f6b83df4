// A notice that slides in from the left, stays for a few seconds and slides out. The scene's "NoticePlace" defines its
// position and width; other players' messages are moved below it meanwhile (below_notices.cpp).
//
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

  // Shows a notice. Its button closes it and runs the action; `IsOKButton` enables the button. Without a parent, the
  // notice is put on the "PopCanvas".
  static engine::Ref<PopupAlarm> SHOW(const GameObject& parent, const std::string& title, const std::string& desc,
                                      bool IsOKButton, Action action);
  // Shows a notice above everything else. It persists when another scene loads.
  static engine::Ref<PopupAlarm> SHOW_TOP_PARENT(const std::string& title, const std::string& desc, bool IsOKButton,
                                                 Action action);

  static inline int CountPopupAlarm = 0;  // number of existing notices

  void ClickOk();
  void SetOff();
  void show() { start(slideIn()); }
  void Hide() { start(slideOut()); }
  OPERATIONS(ClickOk)

  float ShowTime = 0.3f;  // seconds for sliding in or out
  float WaitTime = 5;
  engine::Ref<engine::Text> TitleText, DescText;
  engine::Ref<engine::Button> Okbutton;
  FIELDS(ShowTime, WaitTime, TitleText, DescText, Okbutton)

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
  engine::Ref<engine::Rectangle> kept;  // the scene's NoticePlace; nullptr after its scene has closed
  engine::Vec2 position{0, 0};          // of the last NoticePlace
  float shift = 0;                      // horizontal distance from `position` while the notice slides
};
