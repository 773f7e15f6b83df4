// The island's page of the conquest: the player chooses a grade, and opens a room or looks for one.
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
  void OnClickReturn();  // of a member who has stepped out of the room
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
  void showWays();
  void select(int grade);
  void updateConquest();
  void setRankColor();
  bool rankTechCheck() const;
  std::string obstacle() const;  // empty when the player may set out
  bool mayEnter() const;         // tells why not

  int selectedRank = 0;
};
