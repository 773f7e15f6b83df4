// Shared by the world chat and the clan's chat: the list of lines, and the check of what the player has typed.
#pragma once

#include <optional>
#include <string>

#include "core/base/game_object.h"

// Manages the rows of the ScrollView on the same object. They can have any height; the newest is at the bottom. Rows
// are never destroyed: the oldest is reused.
class ChatLog : public engine::Component {
  COMPONENT(ChatLog, engine::Component)

  // Returns a row at the end for the caller to fill. The view scrolls there if it was at the end before; otherwise it
  // stays where the player is reading.
  GameObject addRow(int mostRows);
  void clear();
  void showEnd() { isGoingToEnd = true; }

  GameObject Rows, Prototype;
  GameObject Silence;  // shown while there are no rows
  FIELDS(Rows, Prototype, Silence)

  void onFrame() override;

 private:
  bool isAtEnd() const;
  GameObject takeOldest();

  int shown = 0;  // rows in use: the first children of Rows; the others are spare
  bool isGoingToEnd = false;
};

// Returns nullopt if the text is empty or too long. In the second case a message tells the player.
std::optional<std::string> lineToSend(const engine::TextInput& input);
