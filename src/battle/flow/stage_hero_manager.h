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

  static constexpr float HeroAppearExitTerm = 0.2f;  // seconds between two who come or go

  Units heros;                                           // by slot; none for an empty one
  std::vector<engine::Ref<StageUnitStatus>> heroStatus;  // of those who are there
  bool isAllPause = false;

  void SetResourceManager(const engine::Ref<StageResourceManager>& hub) { resourcemanager = hub; }
  virtual void init();
  virtual void setHeros(const GameObject& g, int i);
  virtual int getHeroNo(const GameObject& g) const;  // -1 for anybody else
  Units party() const;                               // those who are there, and the link unit
  virtual bool checkHeroDebuffMove(int index) const;
  virtual bool isSkillOK() const;
  virtual bool CheckBlueDefeat() const;
  // One for each id; none for 0, and for a hero who isn't in the battle.
  virtual Units GetChainAttackers(std::span<const int> ids, bool isBlue, LineupManager::ENEMY enemyKind) const;

  // Each starts the play at once, and the interface and the clock 1.5 s later.
  void playHeroScene();
  void playHeroSceneDelay();  // without an entrance
  float HeroAppear();         // the entrance alone; how long it takes
  void SetDefaultHP();
  void SetOnUI();

  void PlayHeroAppear(const GameObject& hero);
  float PlayHeroAppearAndAni(const GameObject& hero);
  void PlayHeroExit(const GameObject& hero);

  // Takes a hero off the field, or brings it back.
  void ChangeHero(const GameObject& unit, bool isIn, bool isCenter);
  void commandChangeHero(const commands::HeroChange& change);

 protected:
  engine::Ref<StageResourceManager> resourcemanager;

 private:
  engine::Sequence EndHeroMove(GameObject hero, float time);
  engine::Sequence PlayChangeHeroIn(GameObject hero, engine::Vec3 position);
  void changeHeroOut(const GameObject& hero);
};
