// The conquest's page on the war island. The player chooses a grade, and opens a room or searches for one.
#pragma once

#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/hub/war_island_view.h"
#include "rules/conquest.h"

class SubViewConquest : public WarIslandPage {
  COMPONENT(SubViewConquest, WarIslandPage)

  static constexpr auto& RANK_STR = conquestGrades;
  static constexpr auto& RANK_LIMIT = conquest::levelByGrade;

  void OnClickRankDown() { select(selectedRank - 1); }
  void OnClickRankUp() { select(selectedRank + 1); }
  void OnClickCreate();
  void OnClickSearch();
  void OnClickReturn();  // back to the room, for a member who has left its view
  OPERATIONS(OnClickRankDown, OnClickRankUp, OnClickCreate, OnClickSearch, OnClickReturn)

  engine::Ref<engine::Button> RankDown, RankUp, SearchButton;
  engine::Ref<engine::Text> ConquestText, Rank, Tech, Advice;
  GameObject WaysIn, WayBack;
  FIELDS(RankDown, RankUp, SearchButton, ConquestText, Rank, Tech, Advice, WaysIn, WayBack)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;

 private:
  void OnChangePartyState(ConquestPartyManager::State state);
  void showLocksAndMarks();
  void select(int grade);
  void updateConquest();
  void setRankColor();
  bool rankTechCheck() const;
  std::string obstacle() const;  // empty if the player may enter
  bool mayEnter() const;         // shows the reason if not

  int selectedRank = 0;
};
