// The player's line-ups for all modes: their heroes, formations and chain attacks. A change takes effect when the
// server has confirmed it.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "engine/base/ref.h"
#include "rules/lineups.h"

class HeroData;
struct HeroInfo;
struct HeroSetFormation;
struct HeroSetLineup;

class LineupManager : public Singleton<LineupManager> {
  COMPONENT(LineupManager, Singleton<LineupManager>)

  using KIND = lineup::Kind;
  using enum lineup::Kind;
  static constexpr int MEMBEM_MAX = lineup::members, chainMax = lineup::chainMembers;
  static constexpr const char* noChainAttack = lineup::noChainAttack;
  using Heroes = std::vector<engine::SharedRef<HeroData>>;
  using Ids = std::vector<int>;

  // Called at login, after the heroes were loaded. The line-ups are in the order of their kinds.
  void Init(const Ids& formation, const std::vector<std::string>& chain_attack, const Ids& friendly, const Ids& world,
            const Ids& league, const Ids& defence, const Ids& summon, const Ids& conquest, const Ids& competition,
            const Ids& plug);

  // By slot, with nullptr for empty slots. If `completed` is true, the result is empty unless all slots are filled.
  Heroes GetLineup(KIND kind, bool completed) const;
  engine::SharedRef<HeroData> GetLineup(KIND kind, int index) const;
  int GetLineupIndex(KIND kind, int hero_id) const;  // the hero's slot; -1 if it isn't in the line-up
  bool IsLineup(int hero_id) const;                  // whether the hero is in any line-up
  // Replaces the hero in a slot (0: an empty slot) by another one. If the new hero is already in the line-up, the two
  // change places.
  void SetLineup(KIND kind, int slot_index, int old_hero_id, int new_hero_id, std::function<void()> succeed);
  void Replied(KIND kind, const HeroSetLineup& reply, const std::function<void()>& succeed);
  // Adds a hero that the player has chosen in the tutorial to the line-ups.
  void SetLineupForTutorial(int heroId);
  // Called before each change of a line-up. Friendly battles use the world map's line-up until the player first changes
  // theirs; then this copies it to them, as the server does. Other kinds stay as they are.
  void beginOwnLineup(KIND kind) { teams.at(kind) = inUse(kind); }

  // A higher sync unlocks more formations. `result` gets false at once if the formation is locked; it isn't called if
  // the server refuses the change.
  int GetFormation(KIND kind) const { return inUse(kind).formation; }
  void SetFormation(KIND kind, int new_formation, std::function<void(bool)> result);
  void Replied(KIND kind, const HeroSetFormation& reply, const std::function<void(bool)>& result);

  // The three heroes of the chain attack in the order of their strikes, "11,12,15"; 0 for an empty place.
  const std::string& GetChainAttack(KIND kind) const { return inUse(kind).chain_attack; }
  Ids GetChainAttackers(KIND kind) const;
  void SetChainAttack(KIND kind, const std::string& chain_attack) { inUse(kind).chain_attack = chain_attack; }
  // Chooses sets for all line-ups if none has one yet, and a hero in them can start a chain attack.
  void CheckAllChainAttack();
  void SetChainAttackWithRankUp(int id);

  // Opponents in the modes in which players fight each other.
  enum class ENEMY { FRIENDLY = 0, LEAGUE = 1, MAX = 2 };
  void SetEnemyLineup(ENEMY enemy, const std::string& nickname, const std::vector<HeroInfo>& heroes, int formation,
                      const std::string& chain_attack);
  void ClearEnemy(ENEMY enemy) { enemies.at(std::size_t(enemy)) = {}; }
  const std::string& GetEnemyNickname(ENEMY enemy) const { return enemies.at(std::size_t(enemy)).nickname; }
  const Heroes& GetCompletedEnemyLineup(ENEMY enemy) const { return enemies.at(std::size_t(enemy)).lineup; }
  int GetEnemyFormation() const { return enemy_formation; }  // of the latest opponent
  const Ids& GetEnemyChainAttack() const { return enemy_chain_attack; }

  // This week's resting heroes, which have only half their hit points in league battles.
  Ids SetLeagueRest(const std::string& hero);
  bool IsLeagueRest(int id) const;

 private:
  using Slots = std::array<int, MEMBEM_MAX>;  // heroes; 0: the slot is empty
  struct Team {
    Slots lineup{};
    int formation = 0;
    std::string chain_attack = noChainAttack;
  };
  struct Enemy {
    std::string nickname;  // empty if there is no opponent
    Heroes lineup;
  };

  Team& inUse(KIND kind) { return teams.at(lineup::inUse(kind, teams[FRIENDLY].lineup)); }
  const Team& inUse(KIND kind) const { return const_cast<LineupManager*>(this)->inUse(kind); }
  std::optional<Slots> changed(KIND kind, int slot_index, int old_hero_id, int new_hero_id) const;

  std::array<Team, MAX> teams;
  std::array<Enemy, std::size_t(ENEMY::MAX)> enemies;
  int enemy_formation = 0;
  Ids enemy_chain_attack;
  Slots leagueRest{};
};
