#include "engine/view/material.h"

#include "engine/data/record_asset.h"
#include "engine/draw/diorama.h"

namespace engine {

REGISTER_ASSET(Material, "material")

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
  for (const char* name : {"_AddColor", "_MaskColor"})
    if (const Color* const color = colors.find(name))
      result.glow = {result.glow.r + color->r * color->a, result.glow.g + color->g * color->a,
                     result.glow.b + color->b * color->a, 1};
  if (const float* const amount = floats.find("_FlashAmount")) result.flash = clamp01(*amount);
  if (const float* const gone = floats.find("_SliceAmount")) result.tint.a *= 1 - clamp01(*gone);
  return result;
}

}  // namespace engine
