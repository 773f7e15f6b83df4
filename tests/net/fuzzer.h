// Generates random JSON for a type of record. It is valid enough to be read, but has values that a real server never
// sends. Can also damage a text. The same seed generates the same texts.
#pragma once

#include <random>
#include <string>

#include "engine/data/json.h"

class Fuzzer {
 public:
  explicit Fuzzer(std::uint64_t seed) : numbers_(seed) {}

  std::size_t below(std::size_t count) { return numbers_() % count; }
  bool oneIn(std::size_t count) { return below(count) == 0; }

  template <class Record>
  std::string json() {
    return value(engine::typeOf<Record>());
  }

  std::string sometimesDamaged(std::string text) {
    if (!oneIn(4)) return text;
    for (std::size_t cuts = 1 + below(3); cuts > 0 && !text.empty(); --cuts) {
      const std::size_t at = below(text.size()), length = below(12);
      switch (below(5)) {
        case 0: text[at] = char(below(256)); break;
        case 1: text.erase(at, length); break;
        case 2: text.resize(at); break;
        case 3: text.insert(at, oneOf(junk)); break;
        default: text.insert(at, std::string(oneIn(20) ? 100'000 : length, '[')); break;
      }
    }
    return text;
  }

 private:
  static constexpr const char* junk[] = {"null", "[]", "{}", "true", "\"x\"", "1e999", "-0.5", "99999999999999999999"};
  static constexpr const char* ids[] = {"101", "102", "201", "301", "401", "999", "2000", "9400", "9410"};
  static constexpr const char* extremes[] = {"-1", "65536", "2147483647", "-2147483648"};
  static constexpr const char* reals[] = {"0", "1798000000.5", "-1e300", "1e300"};
  static constexpr const char* words[] = {"",
                                          "Rowan",
                                          "마렌",
                                          "{0}{1}{",
                                          "<color=#",
                                          "../../x",
                                          "AAAA",
                                          "2026-03-01 09:30:00",
                                          "9999-99-99",
                                          "1.0.0",
                                          "on",
                                          ",,;;",
                                          "ENABLE",
                                          "<time></time>",
                                          "http://127.0.0.1:1/"};

  template <std::size_t count>
  std::string oneOf(const char* const (&choices)[count]) {
    return choices[below(count)];
  }

  std::string number() {
    if (oneIn(8)) return oneOf(extremes);
    return oneIn(4) ? oneOf(ids) : std::to_string(below(oneIn(2) ? 6 : 16));
  }

  // Returns a word or a list of numbers, as many text fields hold such lists.
  std::string text() {
    if (oneIn(2)) return oneOf(words);
    std::string list = number();
    for (std::size_t more = oneIn(2) ? 0 : below(6); more > 0; --more) {
      list += oneIn(6) ? ';' : ',';
      list += number();
    }
    return list;
  }

  std::string value(const engine::Type& type) {
    using engine::Kind;
    if (oneIn(1000)) return oneOf(junk);
    switch (type.kind) {
      case Kind::Flag: return oneIn(2) ? "true" : "false";
      case Kind::Int:
      case Kind::Enum: return number();
      case Kind::Float: return oneOf(reals);
      case Kind::List: return list(type.element());
      case Kind::Optional: return oneIn(4) ? "null" : value(type.element());
      case Kind::Map: return "{}";
      case Kind::Record: return record(type);
      default: return engine::toJson(text());
    }
  }

  // Most lists have the same length as the one before, because lists in one reply often belong together.
  std::string list(const engine::Type& element) {
    if (oneIn(8)) length_ = below(10);
    std::string entries;
    for (std::size_t left = length_; left > 0; --left) entries += value(element) + (left > 1 ? "," : "");
    return "[" + entries + "]";
  }

  // Errors are rare, or little else would be tried. Addresses are left out: the client would connect there.
  std::string record(const engine::Type& type) {
    std::string entries;
    for (const engine::Field& field : type.fields()) {
      const bool isError = field.name == "E" || field.name == "S";
      if (field.name.ends_with("_address") || (isError ? !oneIn(12) : oneIn(12))) continue;
      entries += (entries.empty() ? "\"" : ",\"") + std::string(field.name) + "\":";
      entries += value(field.type());
    }
    return "{" + entries + "}";
  }

  std::mt19937_64 numbers_;
  std::size_t length_ = 5;
};
