// What differs from one mode of battle to the next, as the battle screen sees it: who fights, what the title bar says,
// how the battle is wired, and where leaving it leads.
#pragma once

#include <memory>
#include <string>

#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"

class BattleMenu;
class BattleTitle;
class ConquestScript;
class PopupMessage;
class StageDataScript;

namespace BattleLoader {

class Loader {
 public:
  virtual ~Loader() = default;

  std::shared_ptr<HeroData> GetLineup(int ix) const;  // none for an empty slot
  int GetFormation() const;
  virtual void InitTitleUI(BattleTitle& battleTitle) = 0;
  virtual void InitMenu(BattleMenu& battleMenu) = 0;
  virtual void CreateFactoryManager(const GameObject& parent) = 0;
  void InitChainAttack() const;
  void ExitEvent();

  void QuestionExitEvent(const std::string& msg);  // a text's key; one question at a time
  engine::Ref<PopupMessage> exitMessage;

 protected:
  explicit Loader(LineupManager::KIND lineup, LineupManager::ENEMY opponent = LineupManager::ENEMY::MAX)
      : kind(lineup), enemy(opponent) {}

  using Action = std::function<void()>;
  void bindMenu(BattleMenu& menu, const char* question, Action retry, Action autoRetry);
  virtual void leave() = 0;

 private:
  const LineupManager::KIND kind;
  const LineupManager::ENEMY enemy;
};

class WorldLoader : public Loader {
 public:
  WorldLoader(int stage_id, int stage_now);
  void InitTitleUI(BattleTitle& battleTitle) override;
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;

 private:
  void leave() override;

  const std::shared_ptr<const StageDataScript> stageDataScript;
};

class LeagueLoader : public Loader {
 public:
  LeagueLoader() : Loader(LineupManager::LEAGUE, LineupManager::ENEMY::LEAGUE) {}
  void InitTitleUI(BattleTitle&) override {}  // the players' names come with the teams
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;

 private:
  void leave() override;
};

class FriendlyLoader : public Loader {
 public:
  FriendlyLoader() : Loader(LineupManager::FRIENDLY, LineupManager::ENEMY::FRIENDLY) {}
  void InitTitleUI(BattleTitle&) override {}
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;

 private:
  void leave() override;
};

class SummonLoader : public Loader {
 public:
  SummonLoader() : Loader(LineupManager::SUMMON) {}
  void InitTitleUI(BattleTitle& battleTitle) override;
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;

 private:
  void leave() override;
};

class DefenceLoader : public Loader {
 public:
  DefenceLoader() : Loader(LineupManager::DEFENCE) {}
  void InitTitleUI(BattleTitle& battleTitle) override;
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;

 private:
  void leave() override;
};

class ConquestLoader : public Loader {
 public:
  explicit ConquestLoader(int conquest_id);
  void InitTitleUI(BattleTitle& battleTitle) override;
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;

 private:
  void leave() override;

  const std::shared_ptr<const ConquestScript> conquestScript;
};

}  // namespace BattleLoader
