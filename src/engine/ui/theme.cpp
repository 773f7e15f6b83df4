#include "engine/ui/theme.h"

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/data/json.h"

namespace engine {

namespace {

struct Palette {
  OrderedMap<std::string, Color> colors;
  FIELDS(colors)
};

template <class T>
T read() {
  T value;
  const Path path = folders().content / "builtin/theme.json";
  const std::optional<std::string> text = readText(path);
  if (!text) throw std::runtime_error("the theme is missing: " + path.string());
  if (const JsonError error = fromJson(*text, value)) throw std::runtime_error("theme: " + error.text);
  return value;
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
  static const Palette palette = read<Palette>();
  if (const Color* const named = palette.colors.find(std::string(text))) {
    color.value = *named;
    return true;
  }
  return readText(text, color.value);
}

const Theme& theme() {
  static const Theme loaded = read<Theme>();
  return loaded;
}

const TextLook& Theme::text(const std::string& style) const { return find(texts, style, "text"); }
const BoxLook& Theme::box(const std::string& style) const { return find(boxes, style, "box"); }

}  // namespace engine
