// While it exists, errors and unhandled exceptions are reported to the client's own or the official game server.
// Third-party servers get none: errors contain names of the player's folders, and responses from addresses that a
// server can choose.
#pragma once

#include <string_view>

#include "core/base/singleton.h"
#include "engine/base/log.h"

class ExceptionLogger : public Singleton<ExceptionLogger> {
  COMPONENT(ExceptionLogger, Singleton<ExceptionLogger>)

  void onEnabled() override;
  void onDisabled() override;
  void HandleLog(std::string_view logString, std::string_view stackTrace, engine::LogLevel type);

 private:
  int listener_ = 0;
};
