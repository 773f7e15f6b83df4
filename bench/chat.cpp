// The open chat window under a flood of messages: its longest frame, drawn, and whether memory stays level.
#include <filesystem>

#include "bench.h"
#include "community/chat/chat_messages.h"
#include "community/chat/chatting_popup_manager.h"
#include "core/base/setting_manager.h"
#include "data/player/ui_data_manager.h"
#include "engine/app/app.h"
#include "engine/data/draw_ahead.h"
#include "engine/data/packages.h"
#include "engine/ui/press.h"
#include "frames.h"
#include "net/web_socket_handler.h"

using namespace engine;

namespace {

constexpr int linesASecond = 200, framesASecond = 60;

// Receives a message as from the socket; no two are alike.
void hearLine() {
  static int number = 0;
  Net::WebSocket::NormalChat line;
  line.time = ++number;
  line.nickname = "Reader" + std::to_string(number % 500);
  line.msg = std::to_string(number) +
             (number % 3 ? " Has anybody beaten the Great Spill without a healer?" : " 안녕하세요, 大家好");
  WebSocketAgent::OnMessageReceived(toJson(WebSocketHandler{line.Name(), toJson(line), std::nullopt}));
}

double longestFrame(App& app, int frames, int lines) {
  int heard = 0;
  const auto hear = [&](int frame) {
    for (; heard < (frame + 1) * lines / frames; ++heard) hearLine();
  };
  return bench::drawnFrames(app, frames, hear).longest();
}

}  // namespace

int main() {
  const engine::DrawingAhead ahead;  // draws pictures ahead, as a window does
  folders().data = std::filesystem::temp_directory_path() / "bench-chat";
  App app({.mode = RunMode::Offscreen});
  addContentFolders();
  UIDataManager::Instance()->Init();
  SettingManager::Instance()->setGraphic(2);
  ChattingPopupManager::Instance()->ReloadChattingPanel();
  ChattingPopupManager::Instance()->OnChattingPanel();
  if (!findShown("ChattingInput")) return 1;
  longestFrame(app, framesASecond, linesASecond);  // the window unfolds, and the letters are drawn for the first time

  bench::figure("net.open_chat_frame", longestFrame(app, 10 * framesASecond, 10 * linesASecond), "ms", "<=8");
  const double before = bench::megabytesHeld();
  longestFrame(app, 1000, 100'000);
  bench::figure("net.open_chat_growth_100000_lines", bench::megabytesHeld() - before, "MB", "<=2");
  std::filesystem::remove_all(folders().data);
}
