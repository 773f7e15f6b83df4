// The fields of a request, in order: {{"hero_id", 3}, {"kind", "gold"}}. Flags are given as texts, since the server
// expects "True" in some requests and "on" in others.
#pragma once

#include <concepts>
#include <string>

#include "engine/net/form.h"

struct Form {
  struct Entry {
    Entry(std::string entryName, std::string entryValue) : name(std::move(entryName)), value(std::move(entryValue)) {}
    template <std::integral Number>
    Entry(std::string entryName, Number number) : Entry(std::move(entryName), std::to_string(number)) {
      static_assert(!std::same_as<Number, bool>, "say the flag as the server spells it");
    }
    std::string name, value;
  };

  Form() = default;
  Form(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) fields.emplace_back(entry.name, entry.value);
  }

  engine::http::Fields fields;
};
