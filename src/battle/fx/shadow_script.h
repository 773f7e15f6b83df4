// A unit's shadow, which shrinks and fades as the unit rises, and the ring on the ground that marks units of the
// player's side.
#pragma once

#include <optional>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ShadowScript : public engine::Component {
  COMPONENT(ShadowScript, engine::Component)

  // Adds a yellow ring for an NPC, otherwise a blue one. Without `isInitShadow` the unit gets no shadow.
  void SetFloor(bool isNPC, bool isInitShadow);
  void TurnOnShadow();
  void TurnOffShadow();  // also hides the ring
  // Offset at which the unit's figure, shadow and ring are drawn beside its real position.
  void setDisplayOffset(engine::Vec3 by) { aside_ = by; }
  engine::Vec3 aside() const { return aside_; }
  engine::Vec2 figureSize() const;  // size of the largest figure

  // Returns the unit's component without a search; nullptr if it has none.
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
    engine::Vec2 size;  // size of the sprite without its empty margins
  };
  std::vector<Figure> figures;  // each casts its own shadow
  GameObject centerBone, teamFloorEff;
  engine::Vec3 aside_{0};
  float restingHeight = 1;  // of the unit's chest
  bool hasBlob = true;
  std::optional<double> shownSince;  // game time; nullopt while the shadow is off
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
