#include "engine/ui/text.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER(Text)

namespace {

TextAlign textAlign(const Anchor& align) {
  const auto third = [](float share) { return share < 0.25f ? 0 : share > 0.75f ? 2 : 1; };
  return TextAlign((2 - third(align.middle().y)) * 3 + third(align.middle().x));
}

template <class T>
bool replace(T& value, const T& by) {
  if (value == by) return false;
  value = by;
  return true;
}

}  // namespace

void Text::setText(const std::string& text) {
  if (!replace(text_, text)) return;
  missingKey_.clear();
  changed();
}
void Text::setStyle(const std::string& style) {
  if (replace(style_, style)) changed();
}
void Text::setFontSize(float size) {
  if (replace(size_, std::optional(size))) changed();
}
void Text::setAlign(const Anchor& align) { align_ = align; }

void Text::changed() {
  measured_.reset();
  contentChanged();
}

const TextLook& Text::look() const { return theme().text(style_.empty() ? surroundings().textStyle : style_); }

float Text::fontSize() const { return size_.value_or(look().size); }

Color Text::usualColor() const {
  const std::optional<ThemeColor>& own = look().color;
  return own ? own->value : surroundings().text.value;
}

TextStyle Text::layoutStyle() const {
  return {.size = fontSize(),
          .bold = bold_.value_or(look().bold),
          .align = textAlign(align_.value_or(surroundings().align)),
          .lineSpacing = lineSpacing_,
          .wrap = wrap_,
          .marked = marked_,
          .leastSize = least_.value_or(lines_ > 0 ? 0 : theme().leastText),
          .mostLines = lines_};
}

Vec2 Text::preferredSize() const {
  const TextStyle style = layoutStyle();
  if (!measured_ || measured_->style != style) measured_ = Measured{style, engine::preferredSize(text_, style)};
  return measured_->size;
}

float Text::preferredHeight(float width) const {
  if (!wrap_ || preferredWidth() <= width) return preferredSize().y;
  return engine::preferredSize(text_, layoutStyle(), width).y;
}

float Text::wantedWidth() const { return wrap_ ? std::min(preferredWidth(), theme().readableWidth) : preferredWidth(); }

// Keeps short labels in one line, also in scripts where a line can break between any two characters.
float Text::leastWidth() const {
  constexpr float shortLabel = 4;  // in font sizes
  if (lines_ > 0) return std::min(preferredWidth(), shortLabel * fontSize());
  if (!wrap_) return preferredWidth();
  return std::max(longestWord(text_, layoutStyle()), std::min(preferredWidth(), shortLabel * fontSize()));
}

bool Text::isCut() const {
  const Rect area = rectangle().inner(), taken = letters_.layout(text_, layoutStyle(), area).bounds;
  return !text_.empty() && (taken.width > area.width + 1 || taken.height > area.height + 1);
}

namespace {

// Contrast as defined by WCAG: 1 for equal colours, 21 for black on white.
float contrast(Color a, Color b) {
  const auto light = [](Color color) {
    const auto linear = [](float part) {
      return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b) + 0.05f;
  };
  return std::max(light(a), light(b)) / std::min(light(a), light(b));
}

constexpr float readable = 4.5f;  // minimum contrast of readable text
constexpr Color card = Color::rgb(0xFBF4E2), ink = Color::rgb(0x1B2233);

// Whether a word with its own colour can't be read on a dark ground, as red, violet and deep green. `isTooPale` is the
// same for paper.
bool isTooDark(const PlacedCharacter& letter) {
  const Color c = letter.color.value_or(card);
  return (c.r > 0.6f && std::max(c.g, c.b) < 0.2f) || (c.b > 0.9f && c.r > 0.4f && c.g < 0.3f) ||
         (c.g < 0.6f && c.g > 0.4f && std::max(c.r, c.b) < 0.2f);
}

bool isTooPale(const PlacedCharacter& letter) { return letter.color && contrast(*letter.color, card) < 2.5f; }

TextLayout lightened(TextLayout layout) {
  for (PlacedCharacter& letter : layout.characters)
    if (isTooDark(letter)) letter.color = lerp(*letter.color, card, 0.45f);
  return layout;
}

// Gives pale words on paper a dark outline, so that they can be read.
void cutOut(Painter& painter, const TextLayout& layout, Vec2 lowerLeft, Color rim) {
  TextLayout words = layout;
  std::erase_if(words.characters, std::not_fn(isTooPale));
  painter.text(words, lowerLeft, {.color = rim, .outline = rim, .outlineWidth = 1.75f});
}

// Whether letters have too little contrast to the face of their button, while its edge colour has enough to be their
// outline.
bool needsRim(Color letters, const BoxLook& box) {
  return letters == box.text.value && box.edge.value.a > 0 && contrast(letters, box.fill) < readable &&
         contrast(letters, box.edge) >= readable;
}

// Hides lines that the edge of a scroll view would cut through. Lines cut by the edge of the picture are kept, as they
// are only moving in or out.
void clipToWholeLines(Painter& painter, const TextLayout& layout, Rect area) {
  if (layout.lines.size() < 2) return;
  constexpr float below = 0.2f, above = 0.85f;  // how far letters reach from their line, in font sizes
  const PixelRect window = painter.clipped();
  const auto row = [&](float y) { return painter.pixelOf({area.x, area.y + y}).y; };
  const auto fits = [&](const PlacedLine& line) {
    return (window.top <= 0 || row(line.end.y + above * layout.fontSize) >= float(window.top)) &&
           (window.bottom >= painter.picture().height() ||
            row(line.end.y - below * layout.fontSize) <= float(window.bottom));
  };
  const auto first = std::ranges::find_if(layout.lines, fits);
  if (first == layout.lines.end()) return;
  const auto behind = std::find_if_not(first, layout.lines.end(), fits);
  if (first == layout.lines.begin() && behind == layout.lines.end()) return;
  const float top = first->end.y + above * layout.fontSize, bottom = (behind - 1)->end.y - below * layout.fontSize;
  painter.clip({area.x - area.width, area.y + bottom, 3 * area.width, top - bottom});
}

}  // namespace

void Text::draw(Painter& painter) const {
  if (text_.empty()) return;
  const Rect area = rectangle().inner();
  const TextLayout& layout = letters_.layout(text_, layoutStyle(), area);
  clipToWholeLines(painter, layout, area);
  const bool isOnPaper = contrast(surroundings().text.value, card) > readable;
  if (isOnPaper && std::ranges::any_of(layout.characters, isTooPale))
    cutOut(painter, layout, {area.x, area.y}, shown(ink));
  TextPaint paint{.color = shown(color()), .outline = shown(outline())};
  if (!outline_ && needsRim(color(), surroundings())) {
    paint.outline = shown(surroundings().edge);
    paint.outlineWidth = 2.25f;
  }
  // A text in a dark colour is on a light ground, even if that isn't a box but, for example, a drawn card.
  const bool isInDark = !isOnPaper && contrast(color(), card) < readable;
  const bool isTooDarkHere = isInDark && std::ranges::any_of(layout.characters, isTooDark);
  painter.text(isTooDarkHere ? lightened(layout) : layout, {area.x, area.y}, paint);
}

bool Text::takesPointerByDefault() const {
  return std::any_of(object().components().begin(), object().components().end(),
                     [](const auto& c) { return c->info().handlers.pointer(); });
}

}  // namespace engine
