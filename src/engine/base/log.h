// The program's log, used by the engine and the game. Lines go to the error output and to listeners.
#pragma once

#include <functional>
#include <source_location>
#include <string_view>

namespace engine {

enum class LogLevel { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

// `where` is the source line that logs, the content file that has an error, or, for a caught exception, the name of the
// handler that failed.
void log(LogLevel level, std::string_view text, std::string_view where);
void logInfo(std::string_view text, std::source_location at = std::source_location::current());
void logWarning(std::string_view text, std::source_location at = std::source_location::current());
void logError(std::string_view text, std::source_location at = std::source_location::current());

// Listeners are only called on the main thread. Lines from other threads reach them at the next frame.
using LogListener = std::function<void(std::string_view text, std::string_view where, LogLevel level)>;
int addLogListener(LogListener listener);
void removeLogListener(int id);
void forwardThreadLogLines();  // called once a frame

// Whether lines are written to the error output as well.
void setLogOutput(bool on);

// Runs `call`. An exception is caught and logged as LogLevel::Exception with `where`. Returns whether `call` succeeded.
bool guarded(std::string_view where, const std::function<void()>& call);
void logCaught(std::string_view where);  // logs the current exception; only for catch blocks

}  // namespace engine
