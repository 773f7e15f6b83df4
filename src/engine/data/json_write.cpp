/*
 * Turns a value into JSON text by walking its `Type` description. `Writer::write` chooses by kind,
 * and lists, maps, records and optionals call it again for what they contain, while everything is
 * appended to the one string `text`. `separate` and `close` place commas, line breaks and
 * indentation by `depth_`, which each container raises after its opening bracket and `close`
 * lowers again. `toJson` uses a new writer for each call.
 */
#include <charconv>
#include <cmath>

#include "engine/data/json.h"

namespace engine {

namespace {

class Writer {
 public:
  explicit Writer(const JsonStyle& jsonStyle) : style_(jsonStyle) {}

  void write(const Type& type, const void* value) {
    switch (type.kind) {
      case Kind::Flag: text += *static_cast<const bool*>(value) ? "true" : "false"; break;
      case Kind::Int: integer(detail::readInteger(value, type), type.isSigned); break;
      case Kind::Float:
        type.size == 4 ? real(*static_cast<const float*>(value)) : real(*static_cast<const double*>(value));
        break;
      case Kind::Text: quoted(*static_cast<const std::string*>(value)); break;
      case Kind::Enum: enumeration(type, value); break;
      case Kind::Numbers: numbers(type, static_cast<const float*>(value)); break;
      case Kind::Written: quoted(type.write(value)); break;
      case Kind::Reference: text += "null"; break;  // references have no meaning outside the running program
      case Kind::List: list(type, value); break;
      case Kind::Map: map(type, value); break;
      case Kind::Optional:
        // An optional counts as a list of at most one item. The `const_cast` is only needed
        // because `item` takes a mutable pointer; nothing is changed through it.
        type.count(value) ? write(type.element(), type.item(const_cast<void*>(value), 0)) : void(text += "null");
        break;
      case Kind::Record: record(type, value); break;
      case Kind::Constant: constant(*static_cast<const Argument*>(value)); break;
    }
  }

  std::string text;

 private:
  // The longest results have 20 characters, such as -9223372036854775808, so the buffer suffices.
  // Unsigned values are converted first, as 64 set bits must give 18446744073709551615 and not -1.
  void integer(std::int64_t value, bool isSigned) {
    char digits[24];
    const auto end = isSigned ? std::to_chars(digits, digits + sizeof digits, value)
                              : std::to_chars(digits, digits + sizeof digits, std::uint64_t(value));
    text.append(digits, end.ptr);
  }

  // A template, so that a float isn't widened to a double: `to_chars` writes the shortest digits
  // that read back as the same number of that type, 0.1 for 0.1f, where the double would give
  // 0.10000000149011612. It also ignores the locale, so the decimal separator is always a point.
  template <class Number>
  void real(Number value) {
    // JSON has no notation for infinity or NaN, so both become 0.
    if (!std::isfinite(value)) return void(text += '0');
    char digits[40];
    text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
  }

  void quoted(std::string_view raw) {
    static constexpr char digits[] = "0123456789abcdef";
    text += '"';
    for (const char c : raw) {
      switch (c) {
        case '"': text += "\\\""; break;
        case '\\': text += "\\\\"; break;
        case '\n': text += "\\n"; break;
        case '\r': text += "\\r"; break;
        case '\t': text += "\\t"; break;
        default:
          if (static_cast<unsigned char>(c) < 0x20) {
            text += "\\u00";
            text += digits[c >> 4];
            text += digits[c & 15];
          } else {
            text += c;
          }
      }
    }
    text += '"';
  }

  // A number that has no name is written as a number, even if the style asks for names.
  void enumeration(const Type& type, const void* value) {
    const std::int64_t number = detail::readInteger(value, type);
    if (style_.names)
      for (const EnumName& e : type.names())
        if (e.value == number) return quoted(e.name);
    integer(number, true);
  }

  void numbers(const Type& type, const float* values) {
    static constexpr std::string_view names[] = {"\"x\":", "\"y\":", "\"z\":", "\"w\":"};
    text += '{';
    // For this kind `type.size` counts floats, not bytes as for `Kind::Float`. It must not exceed
    // 4, the length of `names`.
    for (std::size_t i = 0; i < type.size; ++i) {
      if (i > 0) text += ',';
      text += names[i];
      real(values[i]);
    }
    text += '}';
  }

  // Writes the comma and, if the style is readable, the line break before an entry.
  void separate(bool first) {
    if (!first) text += ',';
    if (style_.readable) text.append("\n").append(depth_ * 2, ' ');
  }
  // The depth is lowered first, so that the bracket lines up with the line that opened the
  // container. An empty container stays on one line, as [] or {}.
  void close(char bracket, bool empty) {
    --depth_;
    if (style_.readable && !empty) text.append("\n").append(depth_ * 2, ' ');
    text += bracket;
  }
  void key(std::string_view name) {
    quoted(name);
    text += style_.readable ? ": " : ":";
  }

  void list(const Type& type, const void* value) {
    const std::size_t count = type.count(value);
    text += '[';
    ++depth_;
    for (std::size_t i = 0; i < count; ++i) {
      separate(i == 0);
      write(type.element(), type.item(const_cast<void*>(value), i));
    }
    close(']', count == 0);
  }

  void map(const Type& type, const void* value) {
    const std::size_t count = type.count(value);
    text += '{';
    ++depth_;
    for (std::size_t i = 0; i < count; ++i) {
      separate(i == 0);
      key(type.key(value, i));
      write(type.element(), type.item(const_cast<void*>(value), i));
    }
    close('}', count == 0);
  }

  void record(const Type& type, const void* value) {
    bool first = true;
    text += '{';
    ++depth_;
    for (const Field& field : type.fields()) {
      const Type& of = field.type();
      const void* const at = field.at(const_cast<void*>(value));
      // A reference or empty optional can be left out here because fields are found by name. In a
      // list it is written as null, which keeps the later entries at their index.
      if (of.kind == Kind::Reference) continue;
      if (of.kind == Kind::Optional && of.count(at) == 0) continue;  // left out if empty
      // `first` changes only when a field is really written, so skipped fields leave no stray
      // comma. If it is still true at the end, the record counts as empty for `close`.
      separate(std::exchange(first, false));
      key(field.name);
      write(of, at);
    }
    close('}', first);
  }

  void constant(const Argument& value) {
    if (const bool* flag = std::get_if<bool>(&value))
      text += *flag ? "true" : "false";
    else if (const int* whole = std::get_if<int>(&value))
      integer(*whole, true);
    else if (const float* fraction = std::get_if<float>(&value))
      real(*fraction);
    else if (const std::string* given = std::get_if<std::string>(&value))
      quoted(*given);
    else
      text += "null";
  }

  // Only a reference, so the style must outlive the writer, as it does in `toJson`.
  const JsonStyle& style_;
  std::size_t depth_ = 0;
};

}  // namespace

std::string toJson(const Type& type, const void* value, const JsonStyle& style) {
  Writer writer(style);
  writer.write(type, value);
  // A member isn't moved by a plain return, so without `std::move` the whole text would be copied.
  return std::move(writer.text);
}

}  // namespace engine
