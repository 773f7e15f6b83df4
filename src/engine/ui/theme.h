// The look of all controls, panels and texts: colours, measures and named styles, from builtin/theme.json.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/fields.h"
#include "engine/ui/place.h"

namespace engine {

// A colour that templates write by its name in the theme ("reward"), or as "#RRGGBB".
struct ThemeColor {
  Color value;

  bool operator==(const ThemeColor&) const = default;
  operator Color() const { return value; }
};
inline std::string writeText(const ThemeColor& color) { return writeText(color.value); }
bool readText(std::string_view text, ThemeColor& color);

struct TextLook {
  float size = 20;
  bool bold = false;
  std::optional<ThemeColor> color;  // none: as the surrounding box says
  FIELDS(size, bold, color)
};

// A panel, a button's face, a bar.
struct BoxLook {
  ThemeColor fill{{0, 0, 0, 0}}, line{{0, 0, 0, 0}}, edge{{0, 0, 0, 0}}, text{};
  float radius = 0, lineWidth = 0;
  float edgeHeight = 0;  // of the darker lower edge, which sinks when pressed
  float shadow = 0;      // how far it reaches
  Sides padding;
  float width = 0, height = 0;  // at least
  std::string textStyle = "body";
  FIELDS(fill, line, edge, text, radius, lineWidth, edgeHeight, shadow, padding, width, height, textStyle)
};

struct Theme {
  float spacing = 0;
  float readableWidth = 0;  // of a column or text that nothing else limits
  OrderedMap<std::string, TextLook> texts;
  OrderedMap<std::string, BoxLook> boxes;
  FIELDS(spacing, readableWidth, texts, boxes)

  // One that is missing gives a log line and the usual look.
  const TextLook& text(const std::string& style) const;
  const BoxLook& box(const std::string& style) const;
};
const Theme& theme();

}  // namespace engine
