// Which heroes the player sends into which kind of battle, how they stand, and which three attack in a chain. The
// server has the last word: a change counts once its reply is there.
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

  // At login, when the heroes are there. The line-ups come in the order of their kinds.
  void Init(const Ids& formation, const std::vector<std::string>& chain_attack, const Ids& friendly, const Ids& world,
            const Ids& league, const Ids& defence, const Ids& summon, const Ids& conquest, const Ids& competition,
            const Ids& plug);

  // By slot, with none in the empty ones. When they must all be there, one that is empty leaves nobody.
  Heroes GetLineup(KIND kind, bool completed) const;
  engine::SharedRef<HeroData> GetLineup(KIND kind, int index) const;
  int GetLineupIndex(KIND kind, int hero_id) const;  // the hero's slot; -1 when it isn't there
  bool IsLineup(int hero_id) const;                  // in any of them
  // Puts a hero into the place of another, 0 in an empty one. One that stands in another slot changes places.
  void SetLineup(KIND kind, int slot_index, int old_hero_id, int new_hero_id, std::function<void()> succeed);
  void Replied(KIND kind, const HeroSetLineup& reply, const std::function<void()>& succeed);
  // The first hero goes into every line-up.
  void SetLineupForTutorial(int heroId);

  // The higher the player's sync, the more formations there are. `result` is false at once for one that is too high;
  // when the server refuses, nobody is called.
  int GetFormation(KIND kind) const { return teams.at(kind).formation; }
  void SetFormation(KIND kind, int new_formation, std::function<void(bool)> result);
  void Replied(KIND kind, const HeroSetFormation& reply, const std::function<void(bool)>& result);

  // Three heroes, "11,12,15", in the order of their attacks; 0 where nobody is chosen.
  const std::string& GetChainAttack(KIND kind) const { return teams.at(kind).chain_attack; }
  Ids GetChainAttackers(KIND kind) const;
  void SetChainAttack(KIND kind, const std::string& chain_attack) { teams.at(kind).chain_attack = chain_attack; }
  void CheckAllChainAttack();  // chooses for all when nobody is chosen yet, and somebody can begin
  void SetChainAttackWithRankUp(int id);

  // The opponents of the modes in which players meet.
  enum class ENEMY { FRIENDLY = 0, LEAGUE = 1, MAX = 2 };
  void SetEnemyLineup(ENEMY enemy, const std::string& nickname, const std::vector<HeroInfo>& heroes, int formation,
                      const std::string& chain_attack);
  void ClearEnemy(ENEMY enemy) { enemies.at(std::size_t(enemy)) = {}; }
  const std::string& GetEnemyNickname(ENEMY enemy) const { return enemies.at(std::size_t(enemy)).nickname; }
  const Heroes& GetCompletedEnemyLineup(ENEMY enemy) const { return enemies.at(std::size_t(enemy)).lineup; }
  int GetEnemyFormation() const { return enemy_formation; }  // of the latest opponent
  const Ids& GetEnemyChainAttack() const { return enemy_chain_attack; }

  // Heroes that fight with half their strength in the present league battle.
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
    std::string nickname;  // empty: nobody
    Heroes lineup;
  };

  std::optional<Slots> changed(KIND kind, int slot_index, int old_hero_id, int new_hero_id) const;

  std::array<Team, MAX> teams;
  std::array<Enemy, std::size_t(ENEMY::MAX)> enemies;
  int enemy_formation = 0;
  Ids enemy_chain_attack;
  Slots leagueRest{};
};
