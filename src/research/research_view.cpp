#include "research/research_view.h"

#include <algorithm>

#include "core/ui/tab_bar.h"
#include "core/ui/ui_view.h"
#include "data/player/follow_account.h"
#include "engine/scene/world.h"
#include "engine/ui/scroll_view.h"
#include "research/research_panel.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(ResearchList)
REGISTER(ResearchView)

namespace {

constexpr std::array kindNames{"MOD", "ITEM", "HERO", "SKIN", "BANNER", "ETC"};

auto goalsOf(const ResearchList& list) { return ResearchScript::GET_LIST(ResearchScript::KIND(list.ResearchKind)); }

}  // namespace

void ResearchList::onCreated() {
  const GameObject first = transformContent->child(0);
  first->setActive(false);
  const auto goals = goalsOf(*this);
  while (panels.size() < goals.size())
    panels.push_back((panels.empty() ? first : copy(first, transformContent))->get<ResearchPanel>());
  for (std::size_t i = 0; i < goals.size(); ++i) {
    panels[i]->object().name = "Goal" + std::to_string(goals[i]->ID);
    panels[i]->SetData(goals[i], [this] { updateData(); });
  }
  followAccount(*this, &ResearchList::refresh);
}

void ResearchList::onEnabled() {
  updateData();
  // Tutorials point at the first card.
  if (TutorialManager::Instance()->isPlayTutorial()) transformContent->getInParents<ScrollView>()->setHorizontal(0);
}

// Updates the cards without sorting them, because the player may be about to press one, or be looking at the one that
// has just been researched.
void ResearchList::refresh() {
  for (const Ref<ResearchPanel>& panel : panels) panel->refresh();
  ListUpdateAction();
}

void ResearchList::updateData() {
  for (const Ref<ResearchPanel>& panel : panels) {
    panel->UpdateData();
    panel->object().setActive(panel->IsSync());
  }
  std::ranges::stable_sort(panels, {}, [](const Ref<ResearchPanel>& panel) { return panel->GetSortValue(); });
  for (const Ref<ResearchPanel>& panel : panels) panel->object().toLastSibling();
  ListUpdateAction();
}

void ResearchView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
  for (const Ref<ResearchList>& list : ResearchLists) listen(list->ListUpdateAction, &ResearchView::updateNewMark);
}

void ResearchView::onEnabled() {
  if (BottomButtons->selected() < 0) OnClickBottomButton(0);
  updateNewMark();
}

void ResearchView::InitAction(const std::string& data) {
  const auto kind = std::ranges::find(kindNames, data);
  if (kind != kindNames.end()) OnClickBottomButton(int(kind - kindNames.begin()));
}

void ResearchView::OnClickBottomButton(int index) { BottomButtons->select(index); }

// Updates the marks of all tabs, because a research may have used up what goals in other tabs need.
void ResearchView::updateNewMark() {
  for (int tab = 0; const Ref<ResearchList>& list : ResearchLists)
    BottomButtons->setNew(tab++, std::ranges::any_of(goalsOf(*list), &ResearchScript::isMeetCondition));
}
