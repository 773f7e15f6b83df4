// Reads assets that consist of a record with FIELDS, stored as JSON.
#pragma once

#include <memory>
#include <string>

#include "engine/base/log.h"
#include "engine/data/json.h"

namespace engine {

template <class T>
std::unique_ptr<T> readRecordAsset(std::string_view bytes, const std::string& path) {
  auto record = std::make_unique<T>();
  if (const JsonError error = readJson(bytes, typeOf<T>(), record.get())) {
    logError(path + ": " + error.text);
    return nullptr;
  }
  return record;
}

}  // namespace engine
