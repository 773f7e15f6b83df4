// The box in which the characters talk. So far only how its texts are framed.
#pragma once

class TalkEvent {
 public:
  enum DESCRIPTION_TYPE { NONE = 0, GENERAL = 1, USER = 2, SYSTEM = 3 };
};
