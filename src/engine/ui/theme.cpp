#include "engine/ui/theme.h"

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/data/json_value.h"

namespace engine {

namespace {

JsonValue themeFile() {
  const Path path = folders().content / "builtin/theme.json";
  const std::optional<std::string> text = readText(path);
  if (!text) throw std::runtime_error("the theme is missing: " + path.string());
  return parseJson(*text);
}

const OrderedMap<std::string, Color>& colors() {
  static const OrderedMap<std::string, Color> read = [] {
    OrderedMap<std::string, Color> named;
    readValue(themeFile().at("colors"), typeOf<OrderedMap<std::string, Color>>(), &named);
    return named;
  }();
  return read;
}

// Reads the theme. A box with the key "like" starts as a copy of the one it names.
Theme readTheme() {
  const JsonValue file = themeFile();
  Theme theme;
  readValue(file, typeOf<Theme>(), &theme);
  for (const auto& [name, block] : file.at("boxes").items()) {
    BoxLook look;
    if (const std::string other = block.value("like", ""); !other.empty()) look = theme.boxes.at(other);
    readValue(block, typeOf<BoxLook>(), &look);
    theme.boxes[name] = look;
  }
  return theme;
}

template <class Look>
const Look& find(const OrderedMap<std::string, Look>& looks, const std::string& style, const char* kind) {
  if (const Look* const look = looks.find(style)) return *look;
  static std::vector<std::string> missed;
  if (std::find(missed.begin(), missed.end(), style) == missed.end()) {
    missed.push_back(style);
    logWarning(std::string("the theme has no ") + kind + " style \"" + style + "\"");
  }
  return looks.begin()->second;
}

}  // namespace

bool readText(std::string_view text, ThemeColor& color) {
  if (const Color* const named = colors().find(std::string(text))) {
    color.value = *named;
    return true;
  }
  return readText(text, color.value);
}

Color themeColor(const std::string& name) { return colors().at(name); }

const Theme& theme() {
  static const Theme loaded = readTheme();
  return loaded;
}

const TextLook& Theme::text(const std::string& style) const { return find(texts, style, "text"); }
const BoxLook& Theme::box(const std::string& style) const { return find(boxes, style, "box"); }

}  // namespace engine
