// The one way by which an editor's work gets into the content. It is shut until somebody opens it, so that a test, a
// measurement or the tour can't change the game by mistake.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/files.h"
#include "engine/data/json.h"

// A record that an editor has saved; none when the file is missing or empty. Throws when it is damaged.
template <class Record>
std::optional<Record> readContentFile(const engine::Path& file) {
  const std::string text = engine::readText(file).value_or("");
  if (text.find_first_not_of(" \t\r\n") == text.npos) return {};
  Record record;
  if (const engine::JsonError error = engine::fromJson(text, record))
    throw std::runtime_error(file.filename().string() + " can't be read: " + error.text);
  return record;
}

// The content folder that may be changed; none to begin with.
inline engine::Path editedContent;

// Replaces a file of `folders().content`. Throws unless that folder is the edited one.
void writeContentFile(const engine::Path& file, std::string_view bytes);
