// Components that animate the textures of their object's own material: by the cells of a sprite sheet, or by scrolling.
// On a CardRenderer only changes of the main texture are visible: they apply to its sprite.
#pragma once

#include <array>

#include "core/base/game_object.h"
#include "engine/base/math.h"

// Plays a sprite sheet `cycle` times in its life, row by row from the top left, and stays on the last cell.
class TextureAnimation : public engine::Component {
  COMPONENT(TextureAnimation, engine::Component)

  int uvAnimationTileX = 3, uvAnimationTileY = 3;  // columns and rows
  float lifeTime = 1;                              // seconds
  float cycle = 1;                                 // passes through the sheet in that time
  bool isDestroy = false;                          // destroys its object afterwards
  float delayTime = 0;
  FIELDS(uvAnimationTileX, uvAnimationTileY, lifeTime, cycle, isDestroy, delayTime)

  void onStarted() override { start(play()); }

 private:
  engine::Sequence play();
};

// Plays a sprite sheet in an endless loop, in step with all other objects that show the same one.
class NewBehaviourScript : public engine::Component {
  COMPONENT(NewBehaviourScript, engine::Component)

  int uvAnimationTileX = 24, uvAnimationTileY = 1;
  float framesPerSecond = 10;
  FIELDS(uvAnimationTileX, uvAnimationTileY, framesPerSecond)

  void onStarted() override;
  void onFrame() override;

 private:
  engine::Ref<engine::Renderer> renderer;
};

// Scrolls the main texture, in step with all other objects that do. Speeds are whole textures per second.
class TexturePanner : public engine::Component {
  COMPONENT(TexturePanner, engine::Component)

  float x_Speed = 0.25f, y_Speed = 0.25f;
  FIELDS(x_Speed, y_Speed)

  void onStarted() override;
  void onFrame() override;

 protected:
  engine::Ref<engine::Renderer> renderera;
};

// Scrolls the main texture from an offset of its own.
class TextPannerOne : public TexturePanner {
  COMPONENT(TextPannerOne, TexturePanner)

  float offset_x = 0, offset_y = 0;
  FIELDS(offset_x, offset_y)

  void onFrame() override;
};

// Scrolls two textures and three masks, as far as the material has them, each at its own speed.
class TextruePanner : public engine::Component {
  COMPONENT(TextruePanner, engine::Component)

  float x_SpeedT1 = 0.25f, y_SpeedT1 = 0.25f, x_SpeedT2 = 0.25f, y_SpeedT2 = 0.25f;
  float x_SpeedM1 = 0.25f, y_SpeedM1 = 0.25f, x_SpeedM2 = 0.25f, y_SpeedM2 = 0.25f;
  float x_SpeedM3 = 0.25f, y_SpeedM3 = 0.25f;
  FIELDS(x_SpeedT1, y_SpeedT1, x_SpeedT2, y_SpeedT2, x_SpeedM1, y_SpeedM1, x_SpeedM2, y_SpeedM2, x_SpeedM3, y_SpeedM3)

  void onStarted() override;
  void onFrame() override;

 private:
  engine::Ref<engine::Renderer> mat;
  std::array<engine::Vec2, 5> offsets{};
};
