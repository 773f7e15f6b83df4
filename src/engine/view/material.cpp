#include "engine/view/material.h"

#include "engine/data/record_asset.h"
#include "engine/draw/diorama.h"

namespace engine {

REGISTER_ASSET(Material, "material")

namespace {

// Returns the colour of a ramp's picture at `share` of its width.
std::optional<Color> along(const Ref<Texture>* ramp, float share) {
  if (!ramp || !*ramp || (*ramp)->bitmap().empty()) return {};
  const PackedBitmap& picture = (*ramp)->bitmap();
  return toColor(picture.pixel(int(share * float(picture.width() - 1)), 0));
}

}  // namespace

std::unique_ptr<Material> Material::read(std::string_view bytes, const std::string& path) {
  return readRecordAsset<Material>(bytes, path);
}

bool Material::has(const std::string& property) const {
  return colors.contains(property) || floats.contains(property) || textures.contains(property);
}

std::unique_ptr<Material> Material::copied() const {
  auto copy = std::make_unique<Material>();
  copy->shader = shader;
  copy->colors = colors;
  copy->floats = floats;
  copy->textures = textures;
  copy->tilings = tilings;
  return copy;
}

Coloring Material::coloring() const {
  Coloring result;
  for (const char* name : {"_Color", "_TintColor"})
    if (const Color* const color = colors.find(name)) result.tint = result.tint * *color;
  const auto add = [&result](Color color, float share) {
    result.glow = {result.glow.r + color.r * share, result.glow.g + color.g * share, result.glow.b + color.b * share,
                   1};
  };
  // A flash adds its colour, or goes toward white when it has none.
  const float* const flash = floats.find("_FlashAmount");
  if (const Color* const added = colors.find("_AddColor"))
    add(*added, flash ? clamp01(*flash) : added->a);
  else if (flash)
    result.flash = clamp01(*flash);
  if (const float* const slice = floats.find("_SliceAmount")) {
    const float gone = clamp01(*slice);
    const std::optional<Color> guide = along(textures.find("_SliceGuide"), gone);
    result.tint.a *= 1 - (guide ? guide->r : gone);
    if (const std::optional<Color> burn = along(textures.find("_BurnRamp"), gone))
      result.tint = result.tint * burn->withAlpha(1);
  }
  return result;
}

Rect Material::window() const {
  constexpr float smallest = 1.f / 1024, mostRepeats = 32;  // each repetition is painted by itself
  const Vec4* const tiling = tilings.find("_MainTex");
  if (!tiling) return {0, 0, 1, 1};
  const Vec2 scale = glm::clamp(Vec2(tiling->z, tiling->w), smallest, mostRepeats);
  return {tiling->x, tiling->y, scale.x, scale.y};
}

}  // namespace engine
