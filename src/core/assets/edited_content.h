// Writing of files into the content folder, for the editors. Disabled until `editedContent` is set, so that tests,
// benchmarks and the tour can't change the game by mistake.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/files.h"
#include "engine/data/json.h"

// Reads a record that an editor has saved. Empty if the file is missing or empty; throws if it is damaged.
template <class Record>
std::optional<Record> readContentFile(const engine::Path& file) {
  const std::string text = engine::readText(file).value_or("");
  if (text.find_first_not_of(" \t\r\n") == text.npos) return {};
  Record record;
  if (const engine::JsonError error = engine::fromJson(text, record))
    throw std::runtime_error(file.filename().string() + " can't be read: " + error.text);
  return record;
}

// The content folder that may be changed; empty by default.
inline engine::Path editedContent;

// Replaces a file of `folders().content`. Throws unless that folder is the edited one.
void writeContentFile(const engine::Path& file, std::string_view bytes);
