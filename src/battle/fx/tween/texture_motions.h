// Components that move the textures of their object's own material: through the cells of a sheet, or sliding.
// What shows is the main texture of a CardRenderer, which is its sprite.
#pragma once

#include <array>

#include "core/base/game_object.h"
#include "engine/base/math.h"

// Goes through a sheet once in its life, row by row from the top left, and stays on the last cell.
class TextureAnimation : public engine::Component {
  COMPONENT(TextureAnimation, engine::Component)

  int uvAnimationTileX = 3, uvAnimationTileY = 3;  // columns and rows
  float lifeTime = 1;                              // seconds
  float cycle = 1;                                 // passes in that time
  bool isDestroy = false;                          // its object, afterwards
  float delayTime = 0;
  FIELDS(uvAnimationTileX, uvAnimationTileY, lifeTime, cycle, isDestroy, delayTime)

  void onStarted() override { start(play()); }

 private:
  engine::Sequence play();
};

// Goes through a sheet for ever, in step with all others that show it.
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

// Slides the main texture, in step with all others. Speeds are whole textures a second.
class TexturePanner : public engine::Component {
  COMPONENT(TexturePanner, engine::Component)

  float x_Speed = 0.25f, y_Speed = 0.25f;
  FIELDS(x_Speed, y_Speed)

  void onStarted() override;
  void onFrame() override;

 protected:
  engine::Ref<engine::Renderer> renderera;
};

// The same from an offset of its own.
class TextPannerOne : public TexturePanner {
  COMPONENT(TextPannerOne, TexturePanner)

  float offset_x = 0, offset_y = 0;
  FIELDS(offset_x, offset_y)

  void onFrame() override;
};

// Slides those of two textures and three masks that the material has, each at its own speed.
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
