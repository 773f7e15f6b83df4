#include "engine/base/budget.h"
#include "engine/base/number.h"
#include "engine/data/json.h"
#include "engine/data/json_value.h"

namespace engine {

namespace {

[[noreturn]] void wrong(const char* expected) { throw JsonProblem(expected); }

// Runs `call` and puts `place` in front of the message of a JsonProblem that it throws.
template <class Call>
void at(const std::string& place, const Call& call) {
  try {
    call();
  } catch (const JsonProblem& problem) {
    const std::string_view below = problem.what();
    const bool joined = below.starts_with('[') || below.starts_with(": ");
    throw JsonProblem(place + (joined ? "" : ".") + std::string(below));
  }
}

// Also accepts booleans, and numbers in quotes.
double realFrom(const JsonValue& from) {
  if (from.is_number()) return from.get<double>();
  if (from.is_boolean()) return from.get<bool>() ? 1 : 0;
  if (from.is_string())
    if (const std::optional<double> number = parseDouble(from.get_ref<const std::string&>())) return *number;
  wrong(": not a number");
}

void readInteger(const JsonValue& from, const Type& type, void* value) {
  if (from.is_number_unsigned()) {
    const std::uint64_t number = from.get<std::uint64_t>();
    if (detail::writeInteger(value, type, std::int64_t(number), number > std::uint64_t(INT64_MAX))) return;
  } else if (from.is_number_integer()) {
    if (detail::writeInteger(value, type, from.get<std::int64_t>(), false)) return;
  } else {
    if (from.is_string())
      if (const std::optional<std::int64_t> number = parseLong(from.get_ref<const std::string&>()))
        if (detail::writeInteger(value, type, *number, false)) return;
    const double number = realFrom(from);
    if (std::abs(number) < 9e18 && detail::writeInteger(value, type, std::int64_t(number), false)) return;
  }
  wrong(": number out of range");
}

void readEnum(const JsonValue& from, const Type& type, void* value) {
  if (!from.is_string()) return readInteger(from, type, value);
  const std::string& name = from.get_ref<const std::string&>();
  for (const EnumName& e : type.names())
    if (e.name == name) return void(detail::writeInteger(value, type, e.value, false));
  if (!parseLong(name)) throw JsonProblem(": no value is called " + name);
  readInteger(from, type, value);
}

void readNumbers(const JsonValue& from, const Type& type, float* values) {
  static constexpr const char* names[] = {"x", "y", "z", "w"};
  if (from.is_array() && from.size() == type.size) {
    for (std::size_t i = 0; i < type.size; ++i) values[i] = float(realFrom(from[i]));
  } else if (from.is_object()) {
    for (std::size_t i = 0; i < type.size; ++i)
      if (const auto part = from.find(names[i]); part != from.end()) values[i] = float(realFrom(*part));
  } else {
    wrong(": not that many numbers");
  }
}

void readWritten(const JsonValue& from, const Type& type, void* value) {
  std::string text = from.is_string() ? from.get<std::string>() : from.dump();
  if (!type.read(value, text)) throw JsonProblem(": can't read " + text);
}

// SAX handler that builds the parsed value, within the budget. nlohmann's own builder compares each key with all
// previous ones of its object, which takes quadratic time.
class Builder : public nlohmann::json_sax<JsonValue> {
 public:
  bool null() override { return add(nullptr); }
  bool boolean(bool value) override { return add(value); }
  bool number_integer(std::int64_t value) override { return add(value); }
  bool number_unsigned(std::uint64_t value) override { return add(value); }
  bool number_float(double value, const std::string&) override { return add(value); }
  bool string(std::string& value) override { return add(std::move(value)); }
  bool binary(JsonValue::binary_t&) override { return false; }  // doesn't occur in JSON text

  bool start_object(std::size_t) override { return open(JsonValue::object()); }
  bool key(std::string& name) override {
    return open_.back()->get_ref<JsonValue::object_t&>().emplace_back(std::move(name), nullptr), true;
  }
  bool end_object() override { return close(); }
  bool start_array(std::size_t) override { return open(JsonValue::array()); }
  bool end_array() override { return close(); }

  bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& problem) override {
    std::string_view what = problem.what();
    what.remove_prefix(std::min(what.find("] ") + 2, what.size()));
    throw JsonProblem("no JSON: " + std::string(what));
  }

  JsonValue root;

 private:
  JsonValue* add(JsonValue value) {
    if (++values_ > budget::jsonValues) throw JsonProblem("no JSON: too many values");
    if (open_.empty()) return &(root = std::move(value));
    if (open_.back()->is_array()) return &open_.back()->get_ref<JsonValue::array_t&>().emplace_back(std::move(value));
    return &(open_.back()->get_ref<JsonValue::object_t&>().back().second = std::move(value));
  }
  bool open(JsonValue container) {
    if (open_.size() == budget::jsonDepth) throw JsonProblem("no JSON: nested too deeply");
    open_.push_back(add(std::move(container)));
    return true;
  }
  bool close() { return open_.pop_back(), true; }

  std::vector<JsonValue*> open_;  // the lists and objects that contain the next value
  int values_ = 0;
};

}  // namespace

JsonValue parseJson(std::string_view text) {
  Builder builder;
  JsonValue::sax_parse(text, &builder, JsonValue::input_format_t::json, true, true);
  return std::move(builder.root);
}

void readValue(const JsonValue& from, const Type& type, void* value, const JsonSpecial& special) {
  if (special && special(from, type, value)) return;
  if (from.is_null()) {
    if (type.kind == Kind::Optional) type.resize(value, 0);
    return;  // other kinds keep their value, as if the key were missing
  }
  switch (type.kind) {
    case Kind::Flag: *static_cast<bool*>(value) = realFrom(from) != 0; break;
    case Kind::Int: readInteger(from, type, value); break;
    case Kind::Float:
      if (type.size == 4)
        *static_cast<float*>(value) = float(realFrom(from));
      else
        *static_cast<double*>(value) = realFrom(from);
      break;
    case Kind::Text:
      if (from.is_structured()) wrong(": not a text");
      *static_cast<std::string*>(value) = from.is_string() ? from.get<std::string>() : from.dump();
      break;
    case Kind::Enum: readEnum(from, type, value); break;
    case Kind::Numbers: readNumbers(from, type, static_cast<float*>(value)); break;
    case Kind::Written: readWritten(from, type, value); break;
    case Kind::Reference: break;
    case Kind::List:
      if (!from.is_array()) wrong(": not a list");
      if (!type.resize(value, from.size())) wrong(": a list of another length");
      for (std::size_t i = 0; i < from.size(); ++i)
        at("[" + std::to_string(i) + "]", [&] { readValue(from[i], type.element(), type.item(value, i), special); });
      break;
    case Kind::Map:
      if (!from.is_object()) wrong(": not an object");
      type.resize(value, 0);
      for (const auto& [key, entry] : from.items())
        if (!type.insert(value, key)) throw JsonProblem(key + ": no such key");
      // The values are read in a second pass: their addresses, which `special` may store, are final only after all
      // insertions.
      for (const auto& [key, entry] : from.items())
        at(key, [&] { readValue(entry, type.element(), type.insert(value, key), special); });
      break;
    case Kind::Optional:
      type.resize(value, 1);
      readValue(from, type.element(), type.item(value, 0), special);
      break;
    case Kind::Record:
      if (!from.is_object()) wrong(": not an object");
      for (const Field& field : type.fields()) {
        const auto entry = from.find(field.name);
        if (entry == from.end()) continue;
        at(std::string(field.name), [&] { readValue(*entry, field.type(), field.at(value), special); });
      }
      break;
    case Kind::Constant: {
      Argument& constant = *static_cast<Argument*>(value);
      if (from.is_boolean())
        constant = from.get<bool>();
      else if (from.is_number_integer())
        constant = from.get<int>();
      else if (from.is_number())
        constant = from.get<float>();
      else if (from.is_string())
        constant = from.get<std::string>();
      else
        wrong(": not a constant");
      break;
    }
  }
}

JsonError readJson(std::string_view text, const Type& type, void* value) {
  try {
    readValue(parseJson(text), type, value);
    return {};
  } catch (const JsonProblem& problem) {
    const std::string_view what = problem.what();
    return {std::string(what.starts_with(": ") ? what.substr(2) : what)};
  }
}

}  // namespace engine
