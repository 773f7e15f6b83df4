// A unit's shadow, which shrinks and fades as the unit rises, and the ring that tells the player's own from the others.
#pragma once

#include <optional>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ShadowScript : public engine::Component {
  COMPONENT(ShadowScript, engine::Component)

  // A blue ring, or a yellow one; without `isInitShadow` the unit never has more than that.
  void SetFloor(bool isNPC, bool isInitShadow);
  void TurnOnShadow();
  void TurnOffShadow();  // the ring too
  // The unit's figure is shown beside its place, with its shadow and its ring.
  void standAside(engine::Vec3 by) { aside_ = by; }
  engine::Vec3 aside() const { return aside_; }
  engine::Vec2 figureSize() const;  // of the largest

  // The unit's own, found without a search; null when it has none.
  static ShadowScript* of(const engine::SceneObject& unit);

  void onAdded() override;
  void onCreated() override { InitShadow(); }
  void onFrame() override { draw(); }

 private:
  void InitShadow();
  void draw();

  struct Figure {
    engine::Ref<engine::FigureRenderer> renderer;
    GameObject object;
    engine::Vec2 size;  // as it is cut out
  };
  std::vector<Figure> figures;  // each casts its own
  GameObject centerBone, teamFloorEff;
  engine::Vec3 aside_{0};
  float restingHeight = 1;  // of its chest
  bool hasBlob = true;
  std::optional<double> shownSince;  // game time; none while it is off
};

// Keeps a marker on the ground below a model's spine.
class SkillEffect : public engine::Component {
  COMPONENT(SkillEffect, engine::Component)

  void onStarted() override;
  void onFrame() override;
  void onDestroyed() override;

 private:
  GameObject skillEff, centerBone;
};
