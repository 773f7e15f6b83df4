// Popup with one lesson, its goal and its reward. The librarian comments on it when it is first opened and first
// finished.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "tutorial/click_school_script.h"

class TalkEvent;
struct ClickSchoolReward;

class ClickSchoolPopupManager : public engine::Component {
  COMPONENT(ClickSchoolPopupManager, engine::Component)

  // Ids of the lessons that the librarian has commented on. Saved in a file for each account.
  struct LuLuSpeechData {
    std::vector<int> startList, endList;
    FIELDS(startList, endList)
  };

  // With `afterGuide`, the button finishes a LEARNING lesson; otherwise it starts the guide.
  void SetData(const TableRow<ClickSchoolScript>& lesson, bool afterGuide);
  void ClickStudyButton();
  void Close();  // closes the librarian's remark first, then the popup
  void SetFullText();
  void CloseImmediatly();
  OPERATIONS(ClickStudyButton, Close, SetFullText, CloseImmediatly)

  engine::Ref<engine::Text> mainTitle, studyTitle, studyDesc, studyText;
  std::vector<engine::Ref<engine::Image>> rewardImages;  // index: slot, also in the next three vectors
  std::vector<engine::Ref<engine::Text>> rewardCounts;
  std::vector<GameObject> rewardAlreadyReceive, rewardEffects;
  engine::Ref<engine::Button> studyButton;
  engine::Ref<engine::Sprite> gold, chip, ball, ballSuper;
  engine::Ref<engine::CanvasGroup> clickSchoolPopup, clickSchoolPopupBack;
  engine::Ref<TalkEvent> talkEvent;
  FIELDS(mainTitle, studyTitle, studyDesc, studyText, rewardImages, rewardCounts, rewardAlreadyReceive, rewardEffects,
         studyButton, gold, chip, ball, ballSuper, clickSchoolPopup, clickSchoolPopupBack, talkEvent)

  void onCreated() override;

 private:
  enum class Remark { Opening, Closing };

  void showLesson();
  void showRewards();
  void SetReward(std::size_t slot, int amount, const engine::Ref<engine::Sprite>& sprite);
  void SetStudyButton();
  void SaveSpeechFile() const;
  engine::Sequence speak(Remark remark);
  engine::Sequence startGuide();
  void closeWhenEmpty();
  void rewarded(const ClickSchoolReward& reply);
  void endStudy(float delay);
  engine::Sequence putLessonAway(float delay);
  engine::Sequence fadeOutRemark();
  void leave();

  TableRow<ClickSchoolScript> clickSchoolScript;
  bool isAlreadyReward = false;  // whether the reward had been claimed before the popup opened
  bool isGuideEnd = true;
  bool isAllClearTutorial = false;  // true once all LEARNING lessons are done: closing starts a tutorial about it
  bool isLock = true;               // true: presses don't close the remark yet
  engine::SequenceHandle coSetStudyEnd, coDelayLuluSpeech, coFadeOutTalkEvent;
  LuLuSpeechData luluSpeechData;
  std::string fileName;
};
