#include "engine/draw/picture_form.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/base/budget.h"

namespace engine {

namespace {

constexpr std::string_view blanks = " \t\n\v\f\r";

unsigned byteAt(std::string_view bytes, std::size_t at) {
  return at < bytes.size() ? static_cast<unsigned char>(bytes[at]) : 0;
}

// Of so many bytes, the highest first; 0 beyond the end.
unsigned numberAt(std::string_view bytes, std::size_t at, std::size_t count) {
  unsigned number = 0;
  for (std::size_t i = 0; i < count; ++i) number = number << 8 | byteAt(bytes, at + i);
  return number;
}

void readPng(std::string_view file, PictureForm& form) {
  form.size = Vec2(numberAt(file, 16, 4), numberAt(file, 20, 4));
}

// Cameras write it into a list of notes, in either order of bytes.
int turnIn(std::string_view notes) {
  const auto number = [&, isLowestFirst = notes.starts_with("II")](std::size_t at, std::size_t count) {
    unsigned sum = 0;
    for (std::size_t i = 0; i < count; ++i) sum |= byteAt(notes, at + i) << 8 * (isLowestFirst ? i : count - 1 - i);
    return sum;
  };
  constexpr unsigned turn = 0x0112, size = 12;
  const std::size_t list = number(4, 4);
  for (std::size_t i = 0, count = number(list, 2); i < count; ++i) {
    const std::size_t note = list + 2 + i * size;
    if (number(note, 2) == turn) return std::clamp(int(number(note + 8, 2)), 1, 8);
  }
  return 1;
}

// The size stands in the frame's header, behind segments of any number.
void readJpeg(std::string_view file, PictureForm& form) {
  constexpr std::string_view camera("Exif\0\0", 6);
  for (std::size_t at = 2; at + 9 <= file.size() && byteAt(file, at) == 0xFF;) {
    const unsigned kind = byteAt(file, at + 1), length = numberAt(file, at + 2, 2);
    const std::string_view inside = file.substr(at + 4, std::max(length, 2u) - 2);
    if (kind == 0xE1 && inside.starts_with(camera)) form.turn = turnIn(inside.substr(camera.size()));
    if (kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC) {
      form.size = Vec2(numberAt(file, at + 7, 2), numberAt(file, at + 5, 2));
      if (form.turn >= 5) std::swap(form.size.x, form.size.y);
      form.isForPrint = byteAt(file, at + 9) == 4;
      return;
    }
    at += kind == 0xFF ? 1 : 2 + length;
  }
}

// What stands within its brackets, behind declarations and remarks.
std::string_view firstTag(std::string_view file) {
  for (;;) {
    file.remove_prefix(std::min(file.find('<'), file.size()));
    const bool isRemark = file.starts_with("<!--");
    if (!isRemark && !file.starts_with("<!") && !file.starts_with("<?"))
      return file.substr(std::min<std::size_t>(file.size(), 1));
    file.remove_prefix(std::min(file.find(isRemark ? "-->" : ">"), file.size()));
  }
}

std::string_view attribute(std::string_view tag, std::string_view name) {
  for (;;) {
    const std::size_t equals = tag.find_first_of("=>"), quote = tag.find_first_of("\"'", equals);
    if (quote == tag.npos || tag[equals] == '>') return {};
    const std::size_t end = std::min(tag.find(tag[quote], quote + 1), tag.size());
    const std::size_t last = tag.find_last_not_of(blanks, equals - 1);
    if (equals > 0 && last != tag.npos) {
      const std::size_t first = tag.find_last_of(blanks, last) + 1;
      if (tag.substr(first, last + 1 - first) == name) return tag.substr(quote + 1, end - quote - 1);
    }
    tag.remove_prefix(std::min(end + 1, tag.size()));
  }
}

// Takes the next number, and leaves what follows it.
float takeNumber(std::string_view& text) {
  text.remove_prefix(std::min(text.find_first_of("+-.0123456789"), text.size()));
  if (text.starts_with('+')) text.remove_prefix(1);
  float number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  text.remove_prefix(std::size_t(end - text.data()));
  return error == std::errc() ? number : 0;
}

// In pixels; 0 when it depends on what is around the drawing.
float length(std::string_view text) {
  constexpr struct {
    std::string_view name;
    float pixels;
  } units[] = {{"px", 1}, {"mm", 96 / 25.4f}, {"cm", 96 / 2.54f}, {"in", 96}, {"pt", 96 / 72.f}, {"pc", 16}};
  const float number = takeNumber(text);
  text = text.substr(0, text.find_last_not_of(blanks) + 1);
  if (text.empty()) return number;
  const auto* const unit = std::ranges::find(units, text, [](const auto& each) { return each.name; });
  return unit == std::end(units) ? 0 : number * unit->pixels;
}

void readSvg(std::string_view file, PictureForm& form) {
  const std::string_view tag = firstTag(file);
  if (!tag.starts_with("svg") || tag.find_first_of(" \t\n\v\f\r/>") != 3)
    throw std::runtime_error("it is neither a PNG, a JPEG nor an SVG");
  std::string_view window = attribute(tag, "viewBox");
  for (int corner = 0; corner < 2; ++corner) takeNumber(window);
  const float width = takeNumber(window), height = takeNumber(window);
  form.size = {length(attribute(tag, "width")), length(attribute(tag, "height"))};
  if (form.size.x == 0) form.size.x = width;
  if (form.size.y == 0) form.size.y = height;
}

}  // namespace

PictureForm::PictureForm(std::string_view file, float scale)
    : kind(file.starts_with("\x89PNG")    ? Png
           : file.starts_with("\xFF\xD8") ? Jpeg
                                          : Svg),
      size(0) {
  (kind == Png ? readPng : kind == Jpeg ? readJpeg : readSvg)(file, *this);
  if (!(size.x > 0 && size.y > 0))
    throw std::runtime_error(kind == Svg ? "its <svg> says neither width and height nor a viewBox" : "it is damaged");
  size = pixelsOf(kind == Svg ? size * scale : size);
}

Vec2 pixelsOf(Vec2 size) {
  const Vec2 pixels = glm::max(glm::round(size), Vec2(1));
  const bool isWithin = pixels.x <= budget::side && pixels.y <= budget::side && pixels.x * pixels.y <= budget::pixels;
  return isWithin ? pixels : throw std::runtime_error("it is too large");
}

}  // namespace engine
