#include "app/standstill.h"

#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "core/base/deployment.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
#include "net/credentials.h"

std::string standstill::notice() {
  const std::string& server = deployment().patchServer;
  return server == Credentials::ownServer ? Lang::MSG("STANDSTILL")
                                          : engine::format(Lang::MSG("STANDSTILL_AT"), server);
}

void standstill::startAnew(const std::string& notice) {
  std::fprintf(stderr, "client: %s\n", notice.c_str());
  close_range(STDERR_FILENO + 1, ~0u, CLOSE_RANGE_CLOEXEC);  // the old window goes with its connection
  const std::string data = engine::folders().data.string();
  execl("/proc/self/exe", "client", "--data", data.c_str(), "--notice", notice.c_str(), nullptr);
  std::_Exit(EXIT_FAILURE);
}

void standstill::tell(const std::string& title, const std::string& notice) {
  engine::App app({.mode = engine::RunMode::Window, .width = 800, .height = 450, .title = title});
  Lang::Instance()->GetPatchMsg();  // the button's word
  PopupMessage::MSG_TOP_PARENT("", notice, true, engine::quit);
  app.run();
}
