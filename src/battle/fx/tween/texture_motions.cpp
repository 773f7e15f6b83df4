/*
 * Animates textures by writing entries of the material's `tilings`, which hold an offset followed
 * by a size. Sprite sheets go through `showCell`, which sets both; scrolling goes through
 * `setOffset`, which keeps an existing size. NewBehaviourScript and TexturePanner derive their
 * state from the game time, which keeps objects in step. TextPannerOne and TextruePanner add up
 * frame times, so each object has its own offset.
 */
#include "battle/fx/tween/texture_motions.h"

#include <cmath>

#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/view/renderer.h"

using namespace engine;

REGISTER(TextureAnimation)
REGISTER(NewBehaviourScript)
REGISTER(TexturePanner)
REGISTER(TextPannerOne)
REGISTER(TextruePanner)

namespace {

const std::string mainTexture = "_MainTex";
const std::string layerTextures[] = {"_Tex1", "_Tex2", "_Mask1", "_Mask2", "_Mask3"};

// Shows the cell number `frames`, modulo the number of cells.
void showCell(const Ref<Renderer>& renderer, int columns, int rows, double frames) {
  if (!renderer || columns <= 0 || rows <= 0) return;
  // In a 3 by 3 sheet, 13.6 frames leave 4.6, so cell 4: the middle column of the middle row.
  const int cell = int(std::fmod(frames, columns * rows));
  const Vec2 size(1 / float(columns), 1 / float(rows));
  // Offsets count from the bottom while rows count from the top: row 0 of 3 starts at 1 - 1/3 =
  // 0.67.
  const Vec2 offset(float(cell % columns) * size.x, 1 - float(cell / columns + 1) * size.y);
  renderer->material().tilings[mainTexture] = Vec4(offset, size);
}

void setOffset(const Ref<Renderer>& renderer, const std::string& texture, Vec2 offset) {
  if (!renderer) return;
  auto& tilings = renderer->material().tilings;
  if (Vec4* tiling = tilings.find(texture))
    *tiling = Vec4(offset, tiling->z, tiling->w);
  else
    tilings[texture] = Vec4(offset, 1, 1);
}

}  // namespace

Sequence TextureAnimation::play() {
  co_await seconds(delayTime);
  const Ref<Renderer> renderer = object().get<Renderer>();
  // Since `elapsed` stays below `lifeTime`, a whole `cycle` doesn't wrap back to the first cell at
  // the end, and a `lifeTime` of 0 is not divided by.
  for (float elapsed = 0; elapsed < lifeTime; elapsed += gameClock().frameTime) {
    const float passes = elapsed / lifeTime * cycle;
    showCell(renderer, uvAnimationTileX, uvAnimationTileY, double(passes) * uvAnimationTileX * uvAnimationTileY);
    co_await nextFrame();
  }
  if (isDestroy) destroy(object());
}

void NewBehaviourScript::onStarted() { renderer = object().get<Renderer>(); }

void NewBehaviourScript::onFrame() {
  showCell(renderer, uvAnimationTileX, uvAnimationTileY, gameClock().gameTime * double(framesPerSecond));
}

void TexturePanner::onStarted() { renderera = object().get<Renderer>(); }

void TexturePanner::onFrame() {
  setOffset(renderera, mainTexture, Vec2(x_Speed, y_Speed) * -float(gameClock().gameTime));
}

void TextPannerOne::onFrame() {
  offset_x -= gameClock().frameTime * x_Speed;
  offset_y -= gameClock().frameTime * y_Speed;
  setOffset(renderera, mainTexture, {offset_x, offset_y});
}

void TextruePanner::onStarted() { mat = object().get<Renderer>(); }

void TextruePanner::onFrame() {
  if (!mat) return;
  // The order must match `layerTextures` and `offsets`, as one index serves all three.
  const Vec2 speeds[] = {{x_SpeedT1, y_SpeedT1},
                         {x_SpeedT2, y_SpeedT2},
                         {x_SpeedM1, y_SpeedM1},
                         {x_SpeedM2, y_SpeedM2},
                         {x_SpeedM3, y_SpeedM3}};
  for (std::size_t layer = 0; layer < offsets.size(); ++layer) {
    // Without this check, `setOffset` would add an entry for a texture that the material lacks.
    if (!mat->material().has(layerTextures[layer])) continue;
    offsets[layer] -= speeds[layer] * gameClock().frameTime;
    setOffset(mat, layerTextures[layer], offsets[layer]);
  }
}
