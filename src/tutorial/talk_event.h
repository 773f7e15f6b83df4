// The box in which the characters talk: a page, and a paper figure on either side of it. The speaker stands in the
// light under his name, the listener in the shade. Nothing on it changes at a stroke.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "data/tables/talk_frame.h"

class TextTyper;

class TalkEvent : public engine::Component {
  COMPONENT(TalkEvent, engine::Component)

  // A battle's story goes on by itself after a line; after a tutorial's an arrow asks for a touch.
  enum KIND { TUTORIAL = 0, EVENT_SCENE = 1, UI_MSG = 2 };
  using DESCRIPTION_TYPE = TalkFrame;
  using enum TalkFrame;

  bool playBack = true;           // a line waits for the box to appear; not needed within a conversation
  bool isTouchedAnywhere = true;  // else no arrow asks for a touch: something on the screen does
  engine::Ref<TextTyper> textTyper;

  void SetKind(KIND value);  // before the first line
  // A character is a portrait's name; "0" is nobody, "1" and "2" have a name only. A side that isn't dim speaks.
  // The line takes the place of one that still runs.
  void StartTalk(const std::string& left, const std::string& right, int leftDim, int rightDim,
                 const std::string& leftName, const std::string& rightName, DESCRIPTION_TYPE type,
                 const std::string& description);
  bool isTyping() const { return isLineDue; }  // from StartTalk until the line stands whole
  void clear();
  void ArrowDeactive();
  void Deactive();  // fades out and hides, unless another line comes first
  void hide();      // at once
  // Over that object's head for two seconds; then the story goes on.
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
  engine::SequenceHandle running;  // a line, or the closing
  engine::SequenceHandle bubbling;
  // What the picture is on its way to.
  bool isOpen = false;
  Speaker onLeft, onRight;
  bool isLineDue = false;
  GameObject bubble;  // while it shows
};
