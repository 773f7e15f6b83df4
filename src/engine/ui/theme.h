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
// By its name in the theme, which has to exist.
Color themeColor(const std::string& name);

struct TextLook {
  float size = 20;
  bool bold = false;
  std::optional<ThemeColor> color;  // none: as the surrounding box says
  FIELDS(size, bold, color)
};

// A panel, a button's face, a bar.
struct BoxLook {
  ThemeColor fill{{0, 0, 0, 0}}, line{{0, 0, 0, 0}}, edge{{0, 0, 0, 0}}, shadowColor{{0, 0, 0, 0}};
  float radius = 0, lineWidth = 2;
  float edgeHeight = 0;  // of the darker lower edge, which sinks when pressed
  float shadow = 0;      // how far it reaches
  std::string on;        // the style in which a switched-on control is drawn instead

  // For what stands in it.
  Sides padding;
  float width = 0, height = 0;  // at least
  std::string textStyle = "body";
  ThemeColor text{{1, 1, 1, 1}};
  Anchor align{{0, 0.5f}, {0, 0.5f}};

  FIELDS(fill, line, edge, shadowColor, radius, lineWidth, edgeHeight, shadow, on, padding, width, height, textStyle,
         text, align)
};

struct Theme {
  float spacing = 0;
  float readableWidth = 0;  // of a column or text that nothing else limits
  float panelWidth = 0;     // at least, of one that stands alone on a canvas
  float leastText = 0;      // the size down to which texts shrink that are too large for their place
  OrderedMap<std::string, TextLook> texts;
  OrderedMap<std::string, BoxLook> boxes;
  FIELDS(spacing, readableWidth, panelWidth, leastText, texts)

  // One that is missing gives a log line and the usual look.
  const TextLook& text(const std::string& style) const;
  const BoxLook& box(const std::string& style) const;
};
const Theme& theme();

}  // namespace engine
