/*
 * Prints log lines to the error output and hands them to listeners. A line logged on the main
 * thread reaches them at once; one from another thread is queued until forwardThreadLogLines
 * passes it on. The mutex guards the output and that queue, but not the listeners, so these must
 * be added, removed and told on the main thread.
 */
#include "engine/base/log.h"

#include <unistd.h>

#include <cstdio>
#include <exception>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

namespace engine {

namespace {

struct Listener {
  int id;
  LogListener call;
};

struct Line {
  LogLevel level;
  std::string text, where;
};

std::mutex mutex;  // protects `output` and `fromOtherThreads`
bool output = true;
std::vector<Line> fromOtherThreads;
constexpr std::size_t mostKept = 1000;  // needed by programs without frames, which never fetch the lines

std::vector<Listener> listeners;
int lastId = 0;
bool telling = false;  // set while listeners are called, so that lines which they log don't reach them again

// Works also before static objects are initialised.
bool onMainThread() { return ::gettid() == ::getpid(); }

const char* nameOf(LogLevel level) {
  switch (level) {
    case LogLevel::Error: return "error";
    case LogLevel::Assert: return "assert";
    case LogLevel::Warning: return "warning";
    case LogLevel::Log: return "log";
    case LogLevel::Exception: return "exception";
  }
  return "";
}

void tell(LogLevel level, std::string_view text, std::string_view where) {
  // A line that a listener logs has been printed by now, but ends here instead of recursing.
  if (std::exchange(telling, true)) return;
  // Loops over a copy, so a listener may add or remove listeners while it runs. One that is
  // removed meanwhile still gets this line.
  for (const Listener& listener : std::vector(listeners)) {
    try {
      listener.call(text, where, level);
    } catch (...) {
      // Ignored: a failing listener can't be reported through the log itself.
    }
  }
  telling = false;
}

void logAt(LogLevel level, std::string_view text, const std::source_location& at) {
  std::string_view file = at.file_name();
  if (const auto src = file.rfind("src/"); src != file.npos) file.remove_prefix(src + 4);
  log(level, text, std::string(file) + ":" + std::to_string(at.line()));
}

}  // namespace

void log(LogLevel level, std::string_view text, std::string_view where) {
  {
    const std::scoped_lock lock(mutex);
    if (output)
      std::fprintf(stderr, "%s: %.*s [%.*s]\n", nameOf(level), int(text.size()), text.data(), int(where.size()),
                   where.data());
    if (!onMainThread()) {
      // With 1000 lines waiting, further ones are dropped for listeners, though they have been
      // printed if output is on.
      if (fromOtherThreads.size() < mostKept)
        fromOtherThreads.push_back({level, std::string(text), std::string(where)});
      return;
    }
  }
  // Runs after the lock is released, because a listener that logs would otherwise lock the same
  // mutex again.
  tell(level, text, where);
}

void forwardThreadLogLines() {
  std::vector<Line> lines;
  {
    const std::scoped_lock lock(mutex);
    // Taking the whole queue at once lets other threads go on logging while listeners run; their
    // new lines wait for the next call.
    lines.swap(fromOtherThreads);
  }
  for (const Line& line : lines) tell(line.level, line.text, line.where);
}

void logInfo(std::string_view text, std::source_location at) { logAt(LogLevel::Log, text, at); }
void logWarning(std::string_view text, std::source_location at) { logAt(LogLevel::Warning, text, at); }
void logError(std::string_view text, std::source_location at) { logAt(LogLevel::Error, text, at); }

int addLogListener(LogListener listener) {
  // Ids begin at 1 and aren't reused after a removal.
  listeners.push_back({++lastId, std::move(listener)});
  return lastId;
}

void removeLogListener(int id) {
  std::erase_if(listeners, [id](const Listener& l) { return l.id == id; });
}

void setLogOutput(bool on) {
  const std::scoped_lock lock(mutex);
  output = on;
}

bool guarded(std::string_view where, const std::function<void()>& call) {
  try {
    call();
    return true;
  } catch (...) {
    logCaught(where);
    return false;
  }
}

void logCaught(std::string_view where) {
  try {
    // Rethrows the exception in flight to learn its type. Outside a catch block there is none, and
    // this would end the program.
    throw;
  } catch (const std::exception& failure) {
    log(LogLevel::Exception, failure.what(), where);
  } catch (...) {
    log(LogLevel::Exception, "unknown failure", where);
  }
}

}  // namespace engine
