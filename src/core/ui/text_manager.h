// Sets a label to a fixed text in the player's language: { "Text": {}, "TextManager": { "key": "NOTICE" } }
#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"

class TextManager : public engine::Component {
  COMPONENT(TextManager, engine::Component)

  std::string key;
  std::vector<std::string> parameters;  // fill {0}, {1} and so on in the text
  FIELDS(key, parameters)

  void onCreated() override;
};
