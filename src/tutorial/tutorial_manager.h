// Plays the tutorials, a step at a time. A guide is help on demand and goes from step to step by itself. Every other
// tutorial is progress of the account: each step is reported, and the server names the next.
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
  bool isPlay = false;                  // a step is being started, up to the end of its line
  bool isPause = false;                 // it waits for a battle or another scene
  bool isTextTyping = false;            // clearing it shows the rest of the line
  bool IsReloadNeed = true;             // false: the overlay outlasts the next scene load
  engine::Event<> ActionGoImageUpdate;  // the tutorial of the first login has ended

  // The record.
  static void setTutorialInfo(const TutorialInfo& info) { tutorialInfo = info; }
  static int getActiveTutorialID();                 // the smallest step that waits; 0: none
  void SetActiveTutorialID(int nowID, int nextID);  // 0: that tutorial is no longer under way
  bool isCompleteTutorialSort(SORT sort) const { return tutorialInfo.isTutorialSort(sort); }
  bool IsFirstLoginTutorialEnd() const { return isCompleteTutorialSort(SORT::FIRST_LOGIN); }
  bool IsEventTutorialPlaying() const { return IsFirstLoginTutorialEnd(); }  // others may run
  bool IsEventTutorial() const { return IsEventTutorialPlaying() && getActiveTutorialID() != 0; }
  void EndTutorialLogin();
  void EndTutorial(int stepId);  // the one to which that step belongs; the next may be on the screen by now

  // What features ask. While it holds the screen they open nothing of their own.
  bool isPlayTutorial() const;
  int getTutorialID() const { return tutorialScript ? tutorialScript->tutorial_Id : 0; }
  int GetSync() const { return tutorialScript ? tutorialScript->rank_flag : -1; }

  // The texts fill the places {0}, {1} in the guide's lines.
  void goGuideTutorialSort(SORT sort, const std::vector<std::string>& texts);
  // The first visit to a feature: one queues its tutorial unless it was seen, the other starts the first in the queue.
  void CheckEventTutorial(SORT sort);
  void goEventTutorial();

  void goTutorialIndex(int id);  // ignored while isPlay
  void goTutorialNext();         // after a pause
  void resume() {
    if (isPause) goTutorialNext();
  }
  void goNext();  // the player has completed the step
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

  engine::Ref<TutorialCanvas> tutorialCanvas;  // none until a step needs it
  TableRow<TutorialScript> tutorialScript;     // the present step, or the last one
  engine::SequenceHandle starting, glassesFading;
  GameObject mainviews;
  bool isLobbyCovered = false;  // a step has hidden parts of it
  TutorialScript::BACKGROUND old_background = TutorialScript::BACKGROUND::NOW;
  int sendTutorialPacketNumber = 0;  // the present step, once it is reported
  bool isActing = false;             // a step's action presses something
  SORT guideSort = SORT::NONE;       // the last that was asked for: lessons share their closing steps
  std::vector<std::string> paramList;
};
