// How a thing in the world is coloured, by the property names that the game's materials use.
#pragma once

#include <string>

#include "engine/base/fields.h"
#include "engine/data/pictures.h"

namespace engine {

struct Coloring;

class Material : public Object {
 public:
  static std::unique_ptr<Material> read(std::string_view bytes, const std::string& path);

  std::string shader;
  OrderedMap<std::string, Color> colors;
  OrderedMap<std::string, float> floats;
  OrderedMap<std::string, Ref<Texture>> textures;
  OrderedMap<std::string, Vec4> tilings;  // offset and scale of a texture
  FIELDS(shader, colors, floats, textures, tilings)

  bool has(const std::string& property) const;
  std::unique_ptr<Material> copied() const;
  // Returns how the properties colour a thing: tint, added colour and flash. Dissolving lowers the tint's alpha.
  Coloring coloring() const;
  // Returns the tiling of the main texture, as `Card::window`.
  Rect window() const;
};

}  // namespace engine
