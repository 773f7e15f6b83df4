// What the handlers of many replies share.
#pragma once

#include "net/transport/http_handler.h"

// A reply is checked before anything of it is applied.
inline void expect(bool holds, const char* otherwise) {
  if (!holds) throw UnreadableReply(otherwise);
}

// Lists whose entries belong together by their place.
template <class First, class... Others>
bool areParallel(const First& first, const Others&... others) {
  return ((others.size() >= first.size()) && ...);
}

// What the player has gained may complete a lesson or a research goal.
void noteLessonsAndResearch();
void showNotice(float delay = 2);
void announceLessons();  // those that have just been completed
void resumePausedTutorial();
