// The research goals: what the player must have achieved, what it costs, and the reward.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/research_kind.h"

class AddResourceData;
struct Feats;
struct Progress;

class ResearchScript : public Table<ResearchScript>, public ResearchKinds {
 public:
  int ID = 0;
  KIND Kind = MOD;
  std::string Name;

  int Sync = 0;                           // minimum sync, in percent
  int Gold = 0, Chip = 0, BallSuper = 0;  // price, together with the sprays, mods and items below

  // Battles and other achievements; 0: not needed.
  int TotalWorld = 0;  // challenges count, too
  int TotalLeague = 0, TotalLeagueKill = 0, TotalLeagueOne = 0, TotalLeagueBoxOpen = 0;
  int TotalDefence = 0, TotalSummon = 0;
  int TotalConquest = 0, TotalConquestMission = 0, TotalConquestHidden = 0;
  int ClearWorld = 0;           // number of a stage
  int ClearChallengeWorld = 0;  // 103: the third challenge of ten stages
  // Minimum grades; "0": not needed.
  std::string ClearLeague;
  int ClearSummonID = 0;  // id of the boss
  std::string ClearSummon;
  std::string ClearConquest;
  int ClearDefence = 0;  // number of the round

  int SprayID = 0, SprayCount = 0;
  int Mod1 = 0, ModCount1 = 0, Mod2 = 0, ModCount2 = 0, Mod3 = 0, ModCount3 = 0;
  int Item1 = 0, ItemCount1 = 0, Item2 = 0, ItemCount2 = 0, Item3 = 0, ItemCount3 = 0;

  int TutorialID = 0;  // tutorial that begins after the research; 0: none
  int Reward = 0;      // an id, or for ETC a number of super balls
  int RewardGold = 0, RewardChip = 0;

  using Table::GET_LIST;
  static std::vector<TableRow<ResearchScript>> GET_LIST(KIND kind);
  static const std::vector<TableRow<ResearchScript>>& GET_DICTIONARY() { return GET_LIST(); }

  // The achievements that are needed, in the order in which they are displayed.
  std::vector<Progress> progress(const Feats& feats) const;

  AddResourceData price() const;
  // One part of the price, and how much of it the player has. The key is that of its text, such as "GOLD" or "MOD2".
  struct Payment {
    std::string key;
    int id = 0;  // id of the spray, mod or item
    int needed = 0, held = 0;
  };
  std::vector<Payment> payments() const;
  AddResourceData reward() const;

  // Whether the goal is completed, or the player has its hero or skin from elsewhere. Always false for mods and items,
  // which can be researched again.
  bool isDone() const;
  // Whether the goal isn't done, and the player meets its conditions and can pay it. There may still be a refusal().
  bool isMeetCondition() const;
  // Why the player can't take the reward, even if he can pay the price: he has no space for it, has the hero already,
  // or lacks the skin's hero. Empty if he can take it.
  std::string refusal() const;

  void read(Cells& row);
};
