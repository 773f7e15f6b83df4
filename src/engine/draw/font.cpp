#include "engine/draw/font.h"

#include "engine/base/log.h"
#include "engine/base/utf16.h"
#include "engine/draw/bounded_cache.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H

namespace engine {

namespace {

constexpr std::size_t glyphBytes = 4 << 20;

// Where the font package puts its files on the usual systems.
constexpr const char* folders[] = {
    "/usr/share/fonts/opentype/noto/",
    "/usr/share/fonts/noto-cjk/",
    "/usr/share/fonts/google-noto-cjk/",
    "/usr/share/fonts/google-noto-sans-cjk-fonts/",
};
// The files hold one face a region. The Korean one has narrow punctuation, such as quotes and dots, which suits Latin
// letters; the simplified Chinese one gives Chinese characters the shapes that their readers know.
enum Region : FT_Long { Korean = 1, Chinese = 2 };

Region regionOf(char32_t c) {
  const bool isChinese = (c >= 0x2E80 && c < 0x3100) || (c >= 0x3200 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) ||
                         (c >= 0xFF00 && c < 0xFFF0) || c >= 0x20000;
  return isChinese ? Chinese : Korean;
}

FT_Library library() {
  struct Library {
    FT_Library handle = nullptr;
    Library() { FT_Init_FreeType(&handle); }
    ~Library() { FT_Done_FreeType(handle); }
  };
  static Library instance;
  return instance.handle;
}

class Face {
 public:
  Face(const std::string& file, Region region) {
    for (const std::string folder : folders)
      if (FT_New_Face(library(), (folder + file).c_str(), region, &face_) == 0) return;
    static bool told = false;
    if (!std::exchange(told, true)) logError("font " + file + " is not installed; texts stay empty");
  }
  Face(const Face&) = delete;

  std::optional<float> advance(char32_t character) {
    const auto [found, isNew] = advances_.try_emplace(character);
    if (isNew && face_) {
      FT_Fixed units = 0;
      const FT_UInt index = FT_Get_Char_Index(face_, character);
      if (index != 0 && FT_Get_Advance(face_, index, FT_LOAD_NO_SCALE, &units) == 0)
        found->second = float(units) / float(face_->units_per_EM);
    }
    return found->second;
  }

  Glyph draw(const GlyphKey& key) {
    Glyph glyph;
    if (!face_) return glyph;
    FT_Set_Char_Size(face_, 0, key.halfPixels * 32, 72, 72);
    // Only vertical hinting: rows of letters get level edges, while their widths stay true.
    if (FT_Load_Char(face_, key.character, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return glyph;
    FT_Outline_Translate(&face_->glyph->outline, key.phase * 16, key.character == U'…' ? -heightOfDots() : 0);
    if (FT_Render_Glyph(face_->glyph, FT_RENDER_MODE_NORMAL) != 0) return glyph;

    const FT_Bitmap& bitmap = face_->glyph->bitmap;
    glyph = {Mask(int(bitmap.width), int(bitmap.rows)), face_->glyph->bitmap_left, -face_->glyph->bitmap_top};
    for (int y = 0; y < glyph.mask.height; ++y)
      std::copy_n(bitmap.buffer + y * bitmap.pitch, glyph.mask.width, glyph.mask.row(y));
    return glyph;
  }

 private:
  // These fonts have the ellipsis at half the height of a character, as in Chinese, where our texts write ⋯⋯ instead.
  // All other languages need it on the baseline.
  FT_Pos heightOfDots() const {
    FT_BBox box;
    FT_Outline_Get_CBox(&face_->glyph->outline, &box);
    return box.yMin;
  }

  FT_Face face_ = nullptr;  // closed with the library
  std::unordered_map<char32_t, std::optional<float>> advances_;
};

// Returns the font face for a character; its file is opened on first use.
Face& faceFor(char32_t character, bool bold) {
  static std::map<std::pair<Region, bool>, Face> faces;
  const Region region = regionOf(character);
  return faces.try_emplace({region, bold}, bold ? "NotoSansCJK-Bold.ttc" : "NotoSansCJK-Regular.ttc", region)
      .first->second;
}

}  // namespace

std::optional<float> characterAdvance(char32_t character, float size, bool bold) {
  const std::optional<float> advance = faceFor(character, bold).advance(character);
  return advance ? std::optional(*advance * size) : std::nullopt;
}

std::string drawable(std::string_view text) {
  std::string kept;
  for (std::string_view rest = text; !rest.empty();) {
    const std::string_view from = rest;
    const char32_t c = takeCharacter(rest);
    const bool onlyJoins = (c >= 0x200B && c <= 0x200F) || (c >= 0xFE00 && c <= 0xFE0F);
    if (c < ' ' || (!onlyJoins && characterAdvance(c, 1))) kept += from.substr(0, from.size() - rest.size());
  }
  return kept;
}

const Glyph& glyphFor(const GlyphKey& key) {
  static BoundedCache<GlyphKey, Glyph> glyphs(glyphBytes);
  const auto make = [&] {
    Glyph glyph = faceFor(key.character, key.bold).draw(key);
    if (key.outline == 0 || glyph.mask.coverage.empty()) return glyph;
    const float distance = float(key.outline) / 4;
    return Glyph{grown(glyph.mask, distance), glyph.left - marginFor(distance), glyph.top - marginFor(distance)};
  };
  return glyphs.get(key, make, [](const Glyph& glyph) { return sizeof(Glyph) + glyph.mask.coverage.size(); });
}

}  // namespace engine
