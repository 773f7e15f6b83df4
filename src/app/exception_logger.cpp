#include "app/exception_logger.h"

#include "core/ui/ui_define.h"
#include "engine/base/format.h"
#include "engine/net/http.h"
#include "net/credentials.h"

using namespace engine;

REGISTER(ExceptionLogger)

void ExceptionLogger::onEnabled() {
  listener_ = addLogListener(
      [this](std::string_view text, std::string_view where, LogLevel level) { HandleLog(text, where, level); });
}

void ExceptionLogger::onDisabled() { removeLogListener(listener_); }

void ExceptionLogger::HandleLog(std::string_view logString, std::string_view stackTrace, LogLevel type) {
  if (type != LogLevel::Error && type != LogLevel::Exception) return;
  if (logString.starts_with("\"Stop\"") || logString.starts_with("\"Resume\"")) return;
  if (UIDefine::URL_GAME.empty() || !Credentials().thirdPartyServer().empty()) return;
  const std::string text = format("{0}[{1}]{2}\ntrace:{3}", Date::localNow(),
                                  type == LogLevel::Error ? "Error" : "Exception", logString, stackTrace);
  http::post(UIDefine::URL_GAME + "ClientLogWrite", {{"log", text}});
}
