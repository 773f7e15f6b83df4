// Look of all controls, panels and texts: colours, sizes and named styles, from builtin/theme.json.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/fields.h"
#include "engine/ui/place.h"

namespace engine {

// Colour that templates write by its name in the theme, such as "reward", or as "#RRGGBB".
struct ThemeColor {
  Color value;

  bool operator==(const ThemeColor&) const = default;
  operator Color() const { return value; }
};
inline std::string writeText(const ThemeColor& color) { return writeText(color.value); }
bool readText(std::string_view text, ThemeColor& color);
// Returns a colour by its name in the theme; throws if there is none.
Color themeColor(const std::string& name);

struct TextLook {
  float size = 20;
  bool bold = false;
  std::optional<ThemeColor> color;  // by default that of the surrounding box
  FIELDS(size, bold, color)
};

// Look of a panel, a button's face or a bar.
struct BoxLook {
  ThemeColor fill{{0, 0, 0, 0}}, line{{0, 0, 0, 0}}, edge{{0, 0, 0, 0}}, shadowColor{{0, 0, 0, 0}};
  float radius = 0, lineWidth = 2;
  float edgeHeight = 0;  // height of the darker lower edge, which disappears when pressed
  float shadow = 0;      // width of the shadow
  std::string on;        // the style used instead while a control is switched on

  // These apply to the content of the box, except `width` and `height`: they are the minimum size of the box itself,
  // with its padding.
  Sides padding;
  float width = 0, height = 0;
  std::string textStyle = "body";
  ThemeColor text{{1, 1, 1, 1}};
  Anchor align{{0, 0.5f}, {0, 0.5f}};

  FIELDS(fill, line, edge, shadowColor, radius, lineWidth, edgeHeight, shadow, on, padding, width, height, textStyle,
         text, align)
};

struct Theme {
  float spacing = 0;
  // Maximum preferred width of texts that wrap, and of the columns that `DefaultLayout` makes unless a child is wider.
  float readableWidth = 0;
  float leastText = 0;  // minimum size to which texts shrink if they are too large for their place
  OrderedMap<std::string, TextLook> texts;
  OrderedMap<std::string, BoxLook> boxes;
  FIELDS(spacing, readableWidth, leastText, texts)

  // These return the named style. If it is missing, they log a warning and return the first style.
  const TextLook& text(const std::string& style) const;
  const BoxLook& box(const std::string& style) const;
};
const Theme& theme();

}  // namespace engine
