// Shows a hero on the hero screens: an animated model with item, skin and spray, the hero's rank and tech, and its
// HeroMarks. Also plays the effects of upgrades.
//   { "name": "HeroViewer", "use": "Hero3DViewer" }
#pragma once

#include <functional>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class HeroData;
class HeroMarks;

class Hero3DViewer : public engine::Component {
  COMPONENT(Hero3DViewer, engine::Component)
  using Action = std::function<void()>;

  // Sent when the effect of an upgrade has ended. The bool tells views of this hero to refresh.
  static inline engine::Event<const engine::SharedRef<HeroData>&, bool> OnEndUpgradeEffectEvent;

  // Creates the hero's model below `place` in a Showcase, with skin, item and spray. Returns nullptr if there is no
  // model.
  static GameObject makeModel(const HeroData& hero, const GameObject& place);

  void SetData(engine::SharedRef<HeroData> hero);  // nullptr: shows the last hero again
  engine::SharedRef<HeroData> LastUpdateHeroData;
  void UpdateRankTechText(int rank, int tech);
  void UpdatePower(int power);  // 0: the power of the shown hero

  void PlayCheer();
  void PlayFail();
  void TurnActivePlace(bool on);
  void ChangeForLineup();  // moves the model aside for the hero's name and numbers

  // The caller starts these sequences. The screen ignores presses for three seconds.
  engine::Sequence ShowUpgradeSucceed(Action callback);
  engine::Sequence ShowOverclockSucceed(Action callback);
  engine::Sequence ShowOverclockFailed(Action callback) { return ShowOverclockSucceed(std::move(callback)); }
  // Only one of these effects plays at a time.
  void ShowOverclockSucceedEffect() { playOverclock(true); }
  void ShowOverclockFailedEffect() { playOverclock(false); }
  void CloseEffect();

  GameObject Place, HeroPlace;  // the stand, and the parent of the model on it
  GameObject ShowEffect;        // template of the effect that plays when a model appears
  GameObject upgradeEffect, overclockSucceedEffect, overclockFailedEffect;
  engine::Ref<engine::Image> FloorImage;
  engine::Ref<engine::Text> RankText, TechText, PowerText;
  GameObject HeroDescLeft;  // name and numbers, shown only in the line-up's layout
  engine::Ref<engine::Text> HeroName, StatTitles, StatValues;
  engine::Ref<HeroMarks> Marks;
  FIELDS(Place, HeroPlace, ShowEffect, (upgradeEffect, "ui_hero_evol_00"), (overclockSucceedEffect, "ui_hero_evol_02"),
         (overclockFailedEffect, "ui_hero_evol_03"), FloorImage, RankText, TechText, PowerText, HeroDescLeft, HeroName,
         StatTitles, StatValues, Marks)

  void onDisabled() override;

 private:
  engine::Sequence appear();
  void playOverclock(bool succeeded);
  engine::Sequence overclock(bool succeeded);
  void playThenRest(const char* clip);

  GameObject heroObjects, showEffectClone;
  engine::SequenceHandle appearing, coEffect;
};
