// Types a line into a text letter by letter. Line breaks are computed beforehand, so that no word moves to the next row
// while it is typed, and tags for colour and size are never shown half.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class TutorialManager;

class TextTyper : public engine::Component {
  COMPONENT(TextTyper, engine::Component)

  engine::Ref<engine::Text> textComp;
  bool isTyping = false;

  // Call this before `play`: the time in which the speakers appear counts as typing.
  void begin();
  engine::Sequence play(std::string line, bool isSystemMessage);
  void SetFullText() { isSetFullText = isTyping; }  // shows the rest of the line at once
  void end() { letterPause = 0; }                   // types one character per frame
  void stop();                                      // ends typing, also within a line

 private:
  enum class TYPE { TEXT = 0, TAG = 1 };
  struct CharTag {
    TYPE type;
    std::string msg;  // a character, or rich-text tags
  };

  std::vector<CharTag> convert(const std::string& line) const;
  engine::Sequence TypeText();
  std::string GetText(std::size_t index) const;

  std::vector<CharTag> message;
  bool isSetFullText = false;
  float letterPause = 0;  // seconds between two letters
  float fullSize = 0;     // font size from the template
  // A press on its overlay clears isTextTyping, which shows the rest of the line.
  engine::Ref<TutorialManager> tutorial;
};
