// The screen of research goals, with a list for each kind of reward. It can be opened with the name of a kind: "HERO".
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/tables/research_kind.h"

class ResearchPanel;
class TabBar;

class ResearchList : public engine::Component {
  COMPONENT(ResearchList, engine::Component)

  void updateData();  // also sorts the cards: goals that can be started come first
  engine::Event<> ListUpdateAction;

  int ResearchKind = ResearchKinds::MOD;
  GameObject transformContent;  // its first child is the card's template
  FIELDS(ResearchKind, transformContent)

  void onCreated() override;
  void onEnabled() override;

 private:
  void refresh();

  std::vector<engine::Ref<ResearchPanel>> panels;
};

class ResearchView : public engine::Component {
  COMPONENT(ResearchView, engine::Component)

  void OnClickBottomButton(int index);
  OPERATIONS(OnClickBottomButton)

  std::vector<engine::Ref<ResearchList>> ResearchLists;  // by kind
  engine::Ref<TabBar> BottomButtons;
  FIELDS(ResearchLists, BottomButtons)

  void onCreated() override;
  void onEnabled() override;

 private:
  void InitAction(const std::string& data);
  void updateNewMark();
};
