// The player's review of one hero, or of the five of a line-up.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "data/player/lineup_manager.h"

struct HeroReview {
  std::vector<int> heroes;
  std::optional<LineupManager::KIND> lineup;  // the line-up that the heroes form; nullopt: a single hero

  // Sends the review, and runs `registered` when the server has accepted it. If it can't be sent, tells the player why.
  // Does nothing if `text` is empty.
  void send(const std::string& text, std::function<void()> registered) const;
  // Fills the names of the heroes into the text of that key.
  std::string told(const char* key) const;
};
