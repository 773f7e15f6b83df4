// The program's log. Everything the engine and the game have to say goes through here; listeners may join.
#pragma once

#include <cstdint>
#include <functional>
#include <source_location>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

// `where` is the place that speaks; failures caught at an edge name the handler instead.
void log(LogLevel level, std::string_view text, std::string_view where);
void logInfo(std::string_view text, std::source_location at = std::source_location::current());
void logWarning(std::string_view text, std::source_location at = std::source_location::current());
void logError(std::string_view text, std::source_location at = std::source_location::current());

// Listeners are called on the main thread alone. What other threads say reaches them with the next frame.
using LogListener = std::function<void(std::string_view text, std::string_view where, LogLevel level)>;
int addLogListener(LogListener listener);
void removeLogListener(int id);
void tellOtherThreadsLines();  // the frame's step

// Whether lines are written to the error output as well.
void setLogOutput(bool on);

// Runs `call`; a failure ends it alone and is logged with level Exception and its place.
// Returns whether the call came through.
bool guarded(std::string_view where, const std::function<void()>& call);
void logCaught(std::string_view where);  // inside a catch block

}  // namespace engine
