// Records as the texts that the server keeps. What a text has that this program doesn't know, or can't read, is written
// back with the record: whoever goes back to an older version, and forward again, loses nothing.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/fields.h"

struct RecordText {
  bool isReadable = true;  // else nothing of it is
  std::string problem;     // what couldn't be read, if anything
  std::string own;         // the text that the record has here
  std::string rest;        // what it has no place for; mostly empty
};
RecordText readRecord(std::string_view text, const engine::Type& type, void* record);

// The text of a record, and what else stood in that which it replaces.
std::string withRest(std::string text, const std::string& rest, const engine::Type& type);
