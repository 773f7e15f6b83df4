// Requests that report each step of a tutorial to the server and return the next one, and one for a lesson's reward.
#pragma once

#include "net/server_request.h"

class AddResourceData;
class ClickSchoolScript;

struct TutorialPlay : ServerRequest<TutorialPlay> {
  static constexpr bool isQuiet = true;
  static constexpr bool isOfScene = true;  // the next scene requests its step itself
  static constexpr bool IsCheckState = false;
  int play_id = 0;          // the next step; 0: the tutorial is over
  double r_super_pass = 0;  // end of the super pass, Unix seconds
  FIELDS_WITH(HttpHandler, play_id, r_super_pass)

  // `hero`: id of the hero that the player chose in this step, or 0. The callback runs only on success, before the next
  // step.
  static void Request(int step, int hero = 0, const Callback& callback = {});
  void Succeed() override;
  void Failed() override;

 private:
  int requestId = 0, requestSelectHeroId = 0;
  Callback callbackFunc;
};

struct TutorialSkip : ServerRequest<TutorialSkip> {
  static constexpr bool isQuiet = true;
  static constexpr bool isOfScene = true;  // the next scene requests its step itself
  static constexpr bool IsCheckState = false;
  int play_id = 0;  // the next step that can't be skipped; 0: none
  FIELDS_WITH(HttpHandler, play_id)

  static void Request(int step);
  void Succeed() override;
  void Failed() override;

 private:
  int last_id = 0;
};

struct ClickSchoolReward : ServerRequest<ClickSchoolReward> {
  int click_school_id = 0;
  FIELDS_WITH(HttpHandler, click_school_id)

  static void Request(int lesson, const Callback& callback) { Post({{"click_school_id", lesson}}, callback); }
  void Succeed() override;
  static AddResourceData rewardOf(const ClickSchoolScript& lesson);
};
