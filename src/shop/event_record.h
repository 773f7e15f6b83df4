// The running events, and the question whether the player likes the game. So far there are no events, and the question
// is never due.
#pragma once

#include "core/singleton.h"

class EventRecord : public Singleton<EventRecord> {
  COMPONENT(EventRecord, Singleton<EventRecord>)

  void EnableReviewQuestion() {}
  void UpdateReviewQuestionEnable() {}
};
