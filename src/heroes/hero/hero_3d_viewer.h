// The stand on which the hero screens show a hero: its living figure with item, skin and spray, its levels and its
// marks. Upgrades are celebrated here.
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

  // An upgrade has been shown to its end, and whether whoever shows that hero should look at it again.
  static inline engine::Event<const engine::SharedRef<HeroData>&, bool> OnEndUpgradeEffectEvent;

  // Makes the figure of a hero below `place` in a Showcase, as it is dressed and equipped. None when it has no model.
  static GameObject makeModel(const HeroData& hero, const GameObject& place);

  void SetData(engine::SharedRef<HeroData> hero);  // none: the last one again
  engine::SharedRef<HeroData> LastUpdateHeroData;
  void UpdateRankTechText(int rank, int tech);
  void UpdatePower(int power);  // 0: the hero's own

  void PlayCheer();
  void PlayFail();
  void TurnActivePlace(bool on);
  void ChangeForLineup();  // the figure steps aside for its name and numbers

  // The caller runs these; they keep the player's hands off for three seconds.
  engine::Sequence ShowUpgradeSucceed(Action callback);
  engine::Sequence ShowOverclockSucceed(Action callback);
  engine::Sequence ShowOverclockFailed(Action callback) { return ShowOverclockSucceed(std::move(callback)); }
  // One of them at a time.
  void ShowOverclockSucceedEffect() { playOverclock(true); }
  void ShowOverclockFailedEffect() { playOverclock(false); }
  void CloseEffect();

  GameObject Place, HeroPlace;  // the stand, and where on it the model goes
  GameObject ShowEffect;        // copied for each model
  GameObject upgradeEffect, overclockSucceedEffect, overclockFailedEffect;
  engine::Ref<engine::Image> FloorImage;
  engine::Ref<engine::Text> RankText, TechText, PowerText;
  GameObject HeroDescLeft;  // in the line-up's layout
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
