#include "tutorial/lessons/click_school_board.h"

#include <algorithm>

#include "core/tables/lang.h"
#include "core/ui/memory_pool.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "tutorial/guides.h"
#include "tutorial/lessons/click_school_popup_manager.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(ClickSchoolSubMenu)
REGISTER(ClickSchoolBoard)

namespace {

using Lesson = TableRow<ClickSchoolScript>;

constexpr int firstEntries = 10;
constexpr float lockedAlpha = 0.3f;

bool isRewarded(const Lesson& lesson) { return UserRecord::Instance()->IsAlreadyRewardSchool(lesson->id); }
bool isAllRewarded(LessonGroup group) { return UserRecord::Instance()->IsAllClickSchoolSortClear(group); }
bool waitsForPlayer(const Lesson& lesson) {
  return lesson->IsGuideTutorialType() ? !isRewarded(lesson) : lesson->IsComplete();
}

bool isFirstVisit() {
  return !UserRecord::Instance()->IsClickSchoolStart() && !TutorialManager::Instance()->isPlayTutorial();
}

// Returns the group's open lessons; those that the player can start or finish come first.
std::vector<Lesson> openLessons(LessonGroup group) {
  std::vector<Lesson> lessons = ClickSchoolScript::GET_LIST(group);
  std::erase_if(lessons, [](const Lesson& lesson) { return !lesson->IsOpen(); });
  std::ranges::sort(lessons, {}, [](const Lesson& lesson) { return std::pair(!waitsForPlayer(lesson), lesson->id); });
  return lessons;
}

void showPopup(const Lesson& lesson, bool isGuideEnd) {
  findPath("/UI/PopCanvas/ClickSchoolPopup")->get<ClickSchoolPopupManager>()->SetData(lesson, isGuideEnd);
}

}  // namespace

void ClickSchoolSubMenu::SetData(const Lesson& lesson, Action action, bool afterGuide) {
  clickSchoolScript = lesson;
  isGuideEnd = afterGuide;
  click_action = std::move(action);
  const bool hasTopic = lesson->title != ClickSchoolScript::TITLE::NONE;
  title->setText(hasTopic ? format("[{0}] {1}", Lang::MSG(nameOf(lesson->title)), lesson->name) : lesson->name);
  replay->setActive(lesson->IsGuideTutorialType() && isRewarded(lesson));
  markImage->setActive(waitsForPlayer(lesson));
}

void ClickSchoolSubMenu::ClickSubMenu() {
  if (click_action) click_action(clickSchoolScript, isGuideEnd);
}

// Refreshes when the first tutorial ends: it opens the board in its last steps, but the player's first visit begins
// afterwards.
void ClickSchoolBoard::onCreated() {
  listen(TutorialManager::Instance()->ActionGoImageUpdate, &ClickSchoolBoard::SetMainMenu);
}

void ClickSchoolBoard::onEnabled() {
  mainMenu->setActive(false);  // it fades in again
  if (RefreshMainMenu) SetMainMenu();
}

void ClickSchoolBoard::SetMainMenu() {
  if (!mainMenu->active()) animator->play("MainOn");
  mainMenu->setActive(true);
  subMenu->setActive(false);
  showGroups();
  if (TutorialManager::Instance()->isPlayTutorial()) start(showGroupsAfterTutorial());
  RefreshMainMenu = true;
}

// Refreshes when the tutorial ends. Only during a tutorial are all groups open before the first lesson.
Sequence ClickSchoolBoard::showGroupsAfterTutorial() {
  co_await until([] { return !TutorialManager::Instance()->isPlayTutorial(); });
  showGroups();
}

void ClickSchoolBoard::showGroups() {
  for (std::size_t entry = 0; entry < mainMenuButtons.size(); ++entry) showGroup(entry);
}

void ClickSchoolBoard::showGroup(std::size_t entry) {
  const auto group = LessonGroup(entry + 1);
  mainMenuChecks.at(entry)->setActive(isAllRewarded(group));
  mainMenuMarks.at(entry)->setActive(std::ranges::any_of(openLessons(group), waitsForPlayer));
  const bool isLocked = group != LessonGroup::LEARNING && isFirstVisit();
  mainMenuButtons[entry]->setInteractable(!isLocked);
  mainMenuRewardImgs.at(entry)->setMaterial(isLocked ? grayScale : nullptr);
  mainMenuRewardIcons.at(entry)->setAlpha(isLocked ? lockedAlpha : 1);
}

void ClickSchoolBoard::OnClickSubMenu(int number) {
  const auto group = LessonGroup(number);
  if (group != LessonGroup::LEARNING && isAllRewarded(group)) return guide(Tutorial::GUIDE_CLICK_SCHOOL_STUDY_CLEAR);
  SetSubMenu(group);
}

void ClickSchoolBoard::SetSubMenu(LessonGroup group) {
  animator->play("SubOn");
  beginList(group);
  if (group == LessonGroup::LEARNING && isFirstVisit()) guide(Tutorial::FIRST_CLICK_SCHOOL);
  for (const Lesson& lesson : openLessons(group)) addEntry(lesson, false);
}

void ClickSchoolBoard::SetSubMenuForTutorial(Tutorial taught) {
  beginList(LessonGroup::LEARNING);
  for (const Lesson& lesson : ClickSchoolScript::GET_LIST(LessonGroup::LEARNING))
    if (lesson->tutorialSort == taught) addEntry(lesson, true);
  for (const Lesson& lesson : openLessons(LessonGroup::LEARNING))
    if (lesson->tutorialSort != taught) addEntry(lesson, false);
}

void ClickSchoolBoard::ShowPopupAlarm(const Lesson& lesson) {
  if (!lesson) return;
  SetSubMenu(lesson->sort);
  showPopup(lesson, false);
}

// The player may have returned to the groups meanwhile.
void ClickSchoolBoard::RefreshSubMenu() {
  if (mainMenu->active()) return showGroups();
  if (selectedSort != LessonGroup::LEARNING && isAllRewarded(selectedSort)) return SetMainMenu();
  SetSubMenu(selectedSort);
}

void ClickSchoolBoard::beginList(LessonGroup group) {
  selectedSort = group;
  mainMenu->setActive(false);
  subMenu->setActive(true);
  if (!_pool) {
    _pool = object().add<MemoryPool>();
    _pool->Create(subMenuPrototype, firstEntries, subMenuParent);
  }
  _pool->ClearItem();
  subMenuParent->getInParents<ScrollView>()->setVertical(1);
  subMenu->find("NothingOpen")->setActive(group != LessonGroup::LEARNING && openLessons(group).empty());
}

void ClickSchoolBoard::addEntry(const Lesson& lesson, bool isGuideEnd) {
  const GameObject entry = _pool->NewItem();
  entry->name = format("Lesson{0}", lesson->id);
  entry->get<ClickSchoolSubMenu>()->SetData(lesson, showPopup, isGuideEnd);
}
