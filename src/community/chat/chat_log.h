// What both chats share: the rows of their lines, and the rule for what the player has typed.
#pragma once

#include <optional>
#include <string>

#include "core/base/game_object.h"

// Rows of any height beside a ScrollView, the newest at the bottom. No row is destroyed: the oldest serves again.
class ChatLog : public engine::Component {
  COMPONENT(ChatLog, engine::Component)

  // A row at the end, for the caller to fill. The view follows when it was at the end, and else stays on what is read.
  GameObject addRow(int mostRows);
  void clear();
  void showEnd() { isGoingToEnd = true; }

  GameObject Rows, Prototype;
  GameObject Silence;  // shows while there is no row
  FIELDS(Rows, Prototype, Silence)

  void onFrame() override;

 private:
  bool isAtEnd() const;
  GameObject takeOldest();

  int shown = 0;  // the first so many children of Rows; the others are spare
  bool isGoingToEnd = false;
};

// None when nothing is typed, or too much: the player is told of that.
std::optional<std::string> lineToSend(const engine::TextInput& input);
