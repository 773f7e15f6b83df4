// A background that adapts its size to its text, for speech bubbles.
#pragma once

#include <string>

#include "core/base/game_object.h"

class BGforText : public engine::Component {
  COMPONENT(BGforText, engine::Component)

  enum class direction { up = 0, down = 1, right = 2, left = 3 };

  engine::Ref<engine::Text> _text;
  float _width = 240;                    // width of the text
  float _padding = 0;                    // distance by which the text is moved
  direction _direction = direction::up;  // direction in which it is moved
  FIELDS(_text, _width, _padding, _direction)

  void SetText(const std::string& text);
  OPERATIONS(SetText)
};
