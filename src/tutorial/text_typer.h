// Writes a line into a text letter by letter. The rows are settled beforehand, so that no word jumps to the next one
// while it is written, and marks for colour and size are never seen in halves.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class TutorialManager;

class TextTyper : public engine::Component {
  COMPONENT(TextTyper, engine::Component)

  engine::Ref<engine::Text> textComp;
  bool isTyping = false;

  // Before `play`: the time in which the speakers take their places counts as typing.
  void begin();
  engine::Sequence play(std::string line, bool isSystemMessage);
  void SetFullText() { isSetFullText = isTyping; }  // the rest of the line at once
  void end() { letterPause = 0; }                   // a character each frame
  void stop();                                      // for a line that is broken off

 private:
  enum class TYPE { TEXT = 0, TAG = 1 };
  struct CharTag {
    TYPE type;
    std::string msg;  // a character, or marks
  };

  std::vector<CharTag> convert(const std::string& line) const;
  engine::Sequence TypeText();
  std::string GetText(std::size_t index) const;

  std::vector<CharTag> message;
  bool isSetFullText = false;
  float letterPause = 0;                  // seconds
  float fullSize = 0;                     // of the text as its template has it
  engine::Ref<TutorialManager> tutorial;  // its overlay asks for the rest by clearing isTextTyping
};
