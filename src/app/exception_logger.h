// While it exists, the client's own game server learns of every error and every failure that nobody handled. No other
// does: they name the player's folders, and what was found at addresses that a server can choose.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "core/base/singleton.h"
#include "engine/base/log.h"

class ExceptionLogger : public Singleton<ExceptionLogger> {
  COMPONENT(ExceptionLogger, Singleton<ExceptionLogger>)

  void onEnabled() override;
  void onDisabled() override;
  void HandleLog(std::string_view logString, std::string_view stackTrace, engine::LogLevel type);

 private:
  bool isNews(std::string_view text);

  int listener_ = 0;
  std::unordered_map<std::string, double> told_;  // of the last minute: when, in real time
};
