// The player's review of one hero, or of the five of a line-up.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "data/player/lineup_manager.h"

struct HeroReview {
  std::vector<int> heroes;
  std::optional<LineupManager::KIND> lineup;  // in which they stand

  // Tells the player why it can't be sent; else sends it, and announces it when the server has taken it. An empty text
  // does nothing.
  void send(const std::string& text, std::function<void()> registered) const;
  // "The review of ... is in the book", by the text of that key; with the heroes' own names.
  std::string told(const char* key) const;
};
