// Runs the tutorials step by step. Guides (GUIDE_...) are help on demand, and only the client knows their steps. All
// other tutorials are stored in the account: each step is reported, and the server names the next one.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/base/singleton.h"
#include "data/player/tutorial_info.h"
#include "engine/base/event.h"

class TutorialCanvas;

class TutorialManager : public Singleton<TutorialManager> {
  COMPONENT(TutorialManager, Singleton<TutorialManager>)
  using SORT = TutorialScript::SORT;

  static inline TutorialInfo tutorialInfo;
  bool isPlay = false;        // true from the start of a step until its line is shown
  bool isPause = false;       // true while the tutorial waits for a battle, another scene or the choice of a hero
  bool isTextTyping = false;  // true while a line is typed; a press clears it, which shows the rest of the line
  bool IsReloadNeed = true;   // false: the next `reload` keeps the overlay, as a repeated battle keeps its scene
  engine::Event<> ActionGoImageUpdate;  // sent when the tutorial of the first login has ended

  // ---- The player's record
  static void setTutorialInfo(const TutorialInfo& info) { tutorialInfo = info; }
  static int getActiveTutorialID();                 // the lowest pending step; 0: none
  void SetActiveTutorialID(int nowID, int nextID);  // replaces a pending step by the next one; 0: the tutorial is over
  bool isCompleteTutorialSort(SORT sort) const { return tutorialInfo.isTutorialSort(sort); }
  bool IsFirstLoginTutorialEnd() const { return isCompleteTutorialSort(SORT::FIRST_LOGIN); }
  // Other tutorials can run only after that of the first login.
  bool IsEventTutorialPlaying() const { return IsFirstLoginTutorialEnd(); }
  bool IsEventTutorial() const { return IsEventTutorialPlaying() && getActiveTutorialID() != 0; }
  void EndTutorialLogin();
  void EndTutorial(int stepId);  // completes the tutorial that contains the step; another one may have started already

  // ---- Used by features. While a tutorial is shown, they open no windows of their own.
  bool isPlayTutorial() const;
  int getTutorialID() const { return tutorialScript ? tutorialScript->tutorial_Id : 0; }
  int GetSync() const { return tutorialScript ? tutorialScript->rank_flag : -1; }

  // `texts` replace {0} and {1} in the guide's lines.
  void goGuideTutorialSort(SORT sort, const std::vector<std::string>& texts);
  // For the first visit to a feature: CheckEventTutorial queues the feature's tutorial unless it is completed or
  // another one is shown; goEventTutorial starts the queued one with the lowest number.
  void CheckEventTutorial(SORT sort);
  void goEventTutorial();

  void goTutorialIndex(int id);  // starts a step; ignored while isPlay
  void goTutorialNext();         // continues after a pause
  void resume() {
    if (isPause) goTutorialNext();
  }
  void goNext();                                  // called when the player has completed the step
  void playerDid(TutorialScript::SELECT action);  // completes the present step if it waits for that
  void goSkip();
  void close(bool immediately);

  void onEnabled() override { reload(); }
  void onDisabled() override;

 private:
  void reload();
  void repeatStep();
  engine::Sequence playTutorialDelay(TableRow<TutorialScript> step);
  void endUnseenLastStep();

  void act(const TutorialScript& step);
  void doSelect(const TutorialScript& step);

  void goBackground(TutorialScript::BACKGROUND background);
  void uncoverLobby();
  GameObject GetMainViews();
  void showTutorialVRGlasses();
  void hideTutorialVRGlasses();
  void showTutorialVR();
  engine::Sequence playShowTutorialVR();
  void showHeroImage(int stepWithItsLine);

  engine::Ref<TutorialCanvas> tutorialCanvas;  // nullptr until a step needs it
  TableRow<TutorialScript> tutorialScript;     // the present step, or the last one
  engine::SequenceHandle starting, glassesFading;
  GameObject mainviews;
  bool isLobbyCovered = false;  // whether a step has hidden parts of the lobby
  TutorialScript::BACKGROUND old_background = TutorialScript::BACKGROUND::NOW;
  int sendTutorialPacketNumber = 0;  // id of the present step once it is reported, or else 0
  bool isActing = false;             // true while a step's action presses buttons
  SORT guideSort = SORT::NONE;       // the guide that was started last, as several lessons share their last steps
  std::vector<std::string> paramList;
};
