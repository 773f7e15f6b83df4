// What differs from one kind of battle to the next. So far all are alike: they place nobody and can begin at once.
#pragma once

#include "engine/base/ref.h"

namespace engine {
class SceneObject;
}

namespace BattleLoader {

class Loader {
 public:
  virtual ~Loader() = default;
  virtual void CreateFactoryManager(const engine::Ref<engine::SceneObject>& parent);
  virtual void ExitEvent() = 0;  // where the player goes who leaves the battle
};

class WorldLoader : public Loader {
 public:
  WorldLoader(int /*stage_id*/, int /*stage_now*/) {}
  void ExitEvent() override;
};
class LeagueLoader : public Loader {
 public:
  void ExitEvent() override;
};
class FriendlyLoader : public Loader {
 public:
  void ExitEvent() override;
};
class SummonLoader : public Loader {
 public:
  void ExitEvent() override;
};
class DefenceLoader : public Loader {
 public:
  void ExitEvent() override;
};
class ConquestLoader : public Loader {
 public:
  explicit ConquestLoader(int /*conquest_id*/) {}
  void ExitEvent() override;
};

}  // namespace BattleLoader
