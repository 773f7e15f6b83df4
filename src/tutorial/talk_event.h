// The box in which the characters talk. So far only in a battle's stories, where a line stands whole until it is read.
#pragma once

#include <string>

#include "engine/scene/component.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

class TalkEvent : public engine::Component {
  COMPONENT(TalkEvent, engine::Component)

  enum KIND { TUTORIAL = 0, EVENT_SCENE = 1, UI_MSG = 2 };
  enum DESCRIPTION_TYPE { NONE = 0, GENERAL = 1, USER = 2, SYSTEM = 3 };  // how a line is framed

  engine::Ref<engine::Text> ChatTxt, leftNameTxt, rightNameTxt;
  engine::Ref<engine::Image> image_left, image_right;
  FIELDS(ChatTxt, leftNameTxt, rightNameTxt, image_left, image_right)

  void SetKind(KIND value) { kind = value; }
  // A character is a portrait's name; "0", "1" and "2" have none. The side that only listens is dimmed.
  void StartTalk(const std::string& left, const std::string& right, int leftDim, int rightDim,
                 const std::string& leftName, const std::string& rightName, DESCRIPTION_TYPE type,
                 const std::string& description);
  bool isTyping() const { return typing_ && line_.running(); }
  void clear();
  engine::Sequence Deactive();

 private:
  engine::Sequence SetTextPrompt(std::size_t letters);

  KIND kind = TUTORIAL;
  engine::SequenceHandle line_;
  bool typing_ = false;
};
