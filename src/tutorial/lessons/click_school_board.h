// The librarian's lessons on the lobby's board: shows the four groups, or the lessons of one group.
#pragma once

#include <functional>
#include <vector>

#include "core/base/game_object.h"
#include "tutorial/click_school_script.h"

class MemoryPool;

// A row in the list of lessons.
class ClickSchoolSubMenu : public engine::Component {
  COMPONENT(ClickSchoolSubMenu, engine::Component)
  using Action = std::function<void(const TableRow<ClickSchoolScript>& lesson, bool isGuideEnd)>;

  void SetData(const TableRow<ClickSchoolScript>& lesson, Action action, bool afterGuide);
  void ClickSubMenu();
  OPERATIONS(ClickSubMenu)

  engine::Ref<engine::Text> title;
  GameObject replay, markImage;
  FIELDS(title, replay, markImage)

 private:
  Action click_action;
  TableRow<ClickSchoolScript> clickSchoolScript;
  bool isGuideEnd = false;
};

class ClickSchoolBoard : public engine::Component {
  COMPONENT(ClickSchoolBoard, engine::Component)

  void SetMainMenu();
  void Close() { RefreshMainMenu = false; }
  void OnClickSubMenu(int group);
  void SetSubMenu(LessonGroup group);
  void SetSubMenuForTutorial(TutorialScript::SORT guide);  // puts the lesson of that guide first, ready to be finished
  void ShowPopupAlarm(const TableRow<ClickSchoolScript>& lesson);
  void RefreshSubMenu();  // called when the player finishes a lesson
  OPERATIONS(SetMainMenu, OnClickSubMenu)

  GameObject mainMenu, subMenu, subMenuPrototype, subMenuParent;
  // Index: group - 1.
  std::vector<engine::Ref<engine::Button>> mainMenuButtons;
  std::vector<GameObject> mainMenuMarks, mainMenuChecks;
  std::vector<engine::Ref<engine::Image>> mainMenuRewardIcons, mainMenuRewardImgs;
  engine::Ref<engine::Animator> animator;
  engine::Ref<engine::Material> grayScale;
  FIELDS(mainMenu, subMenu, subMenuPrototype, subMenuParent, mainMenuButtons, mainMenuMarks, mainMenuChecks,
         mainMenuRewardIcons, mainMenuRewardImgs, animator, grayScale)

  void onCreated() override;
  void onEnabled() override;

 private:
  engine::Sequence showGroupsAfterTutorial();
  void showGroups();
  void showGroup(std::size_t entry);
  void beginList(LessonGroup group);
  void addEntry(const TableRow<ClickSchoolScript>& lesson, bool isGuideEnd);

  engine::Ref<MemoryPool> _pool;
  LessonGroup selectedSort = LessonGroup::LEARNING;
  bool RefreshMainMenu = false;  // whether the board shows the groups when it is next opened
};
