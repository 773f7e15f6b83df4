// The player's heroes in one battle, and what happens to them as a party: entrance, leaving the field and coming back,
// defeat and exit.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"
#include "engine/base/math.h"

class StageResourceManager;
class StageUnitStatus;
namespace commands {
struct HeroChange;
}

class StageHeroManager : public engine::Component {
  COMPONENT(StageHeroManager, engine::Component)

  static constexpr float HeroAppearExitTerm = 0.2f;  // seconds between the exits of two heroes

  Units heros;  // by slot; nullptr for an empty slot; in a duel, those of the opponent follow
  std::vector<engine::Ref<StageUnitStatus>> heroStatus;  // without the empty slots
  bool isAllPause = false;

  void SetResourceManager(const engine::Ref<StageResourceManager>& hub) { resourcemanager = hub; }
  virtual void init();
  virtual void setHeros(const GameObject& g, int i);
  virtual int getHeroNo(const GameObject& g) const;  // -1 for any other unit
  Units party() const;                               // all heroes, and the link unit: the NPC that helps the player
  virtual bool checkHeroDebuffMove(int index) const;
  virtual bool isSkillOK() const;
  virtual bool CheckBlueDefeat() const;
  // Returns one entry for each id: nullptr for 0 and for a hero that isn't in the battle.
  virtual Units GetChainAttackers(std::span<const int> ids, bool isBlue, LineupManager::ENEMY enemyKind) const;

  // Both call StartPlay at once, and show the interface and start the clock 1.5 s later.
  void playHeroScene();
  void playHeroSceneDelay();  // without an entrance
  float HeroAppear();         // plays only the entrance; returns its seconds
  void SetDefaultHP();
  void SetOnUI();

  void PlayHeroAppear(const GameObject& hero);
  float PlayHeroAppearAndAni(const GameObject& hero);
  void PlayHeroExit(const GameObject& hero);

  // Takes a hero off the field, or brings it back.
  void ChangeHero(const GameObject& unit, bool isIn, bool isCenter);
  void commandChangeHero(const commands::HeroChange& change);

 protected:
  static Units attackersAmong(const Units& side, std::span<const int> ids);

  engine::Ref<StageResourceManager> resourcemanager;

 private:
  engine::Sequence EndHeroMove(GameObject hero, float time);
  engine::Sequence PlayChangeHeroIn(GameObject hero, engine::Vec3 position);
  void changeHeroOut(const GameObject& hero);
};
