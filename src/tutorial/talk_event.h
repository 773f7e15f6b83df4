// The panel on which characters talk: a page with a paper figure on either side. The speaker is bright and named, the
// listener dim. Most changes are faded.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "data/tables/talk_frame.h"

class TextTyper;

class TalkEvent : public engine::Component {
  COMPONENT(TalkEvent, engine::Component)

  // EVENT_SCENE (the story of a battle) continues by itself after a line; TUTORIAL shows an arrow and waits for a
  // press.
  enum KIND { TUTORIAL = 0, EVENT_SCENE = 1, UI_MSG = 2 };
  using DESCRIPTION_TYPE = TalkFrame;
  using enum TalkFrame;

  bool playBack = true;  // wait until the panel has appeared before a line; not needed within a conversation
  // False: no arrow asks for a press, as the player has to press something on the screen.
  bool isTouchedAnywhere = true;
  engine::Ref<TextTyper> textTyper;

  void SetKind(KIND value);  // call this before the first line
  // Shows a line. Characters are names of portraits; "0": none, "1" and "2": only a name. The side that isn't dim is
  // the speaker. Replaces a line that is still being typed.
  void StartTalk(const std::string& left, const std::string& right, int leftDim, int rightDim,
                 const std::string& leftName, const std::string& rightName, DESCRIPTION_TYPE type,
                 const std::string& description);
  bool isTyping() const { return isLineDue; }  // from StartTalk until the whole line is shown
  void clear();
  void ArrowDeactive();
  void Deactive();  // fades out and then hides, unless another line starts
  void hide();      // hides at once
  // Shows a speech bubble above `target` for two seconds, then continues the story.
  void MakeBubble(const std::string& text, const GameObject& target);

  GameObject ArrowDirectionObject;
  engine::Ref<engine::Text> ChatTxt, leftNameTxt, rightNameTxt;
  engine::Ref<engine::CanvasGroup> Char_left, Char_right, Back, BottomBackground_buttonImage;
  engine::Ref<engine::Image> image_left, image_right;
  FIELDS(ArrowDirectionObject, ChatTxt, leftNameTxt, rightNameTxt, Char_left, Char_right, Back,
         BottomBackground_buttonImage, image_left, image_right)

  void onFrame() override;
  void onDisabled() override;

 private:
  struct Speaker {
    std::string character = "0";
    bool isDim = false;
    std::string name;
  };

  engine::Sequence SetTextPrompt(Speaker left, Speaker right, DESCRIPTION_TYPE type, std::string description);
  engine::Sequence SetText(Speaker left, Speaker right);
  engine::Sequence goOnWithStory();
  engine::Sequence closing();
  engine::Sequence showBubble(GameObject target);
  void BubbleEnd();
  void breakOff();

  KIND kind = TUTORIAL;
  engine::SequenceHandle running;  // shows a line, or closes the panel
  engine::SequenceHandle bubbling;
  // Target state of the panel and its portraits, which fade towards it.
  bool isOpen = false;
  Speaker onLeft, onRight;
  bool isLineDue = false;
  GameObject bubble;  // nullptr if none is shown
};
