/*
 * Builds a log line from the local time, the source location and the text, and hands it to the
 * engine's log with the file's short name.
 */
#include "core/base/logger.h"

using namespace engine;

namespace {

// Returns "place" for "void Unit::place(int)".
std::string_view methodName(std::string_view function) {
  function = function.substr(0, function.find('('));
  // If there is neither a colon nor a space, `npos + 1` wraps to 0 and the whole text is kept.
  return function.substr(function.find_last_of(": ") + 1);
}

}  // namespace

std::string_view Logger::GetClassName(std::string_view filepath) {
  const std::string_view file = filepath.substr(filepath.rfind('/') + 1);
  return file.substr(0, file.find('.'));
}

void Logger::put(LogLevel level, const std::string& text, const std::source_location& at) {
  const std::string_view name = GetClassName(at.file_name()), method = methodName(at.function_name());
  log(level, format("{0} [{1}::{2}({3})] {4}", Date::localNow(), name, method, at.line(), text), name);
}
