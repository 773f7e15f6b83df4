// The show room's models and dummies: children of their manager, real units, of which one at a time is shown.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ShowRoomStand : public engine::Component {
  COMPONENT(ShowRoomStand, engine::Component)

 protected:
  void makeUnits();
  GameObject current() const;  // shown; none without children
  void step(int by);

  std::vector<GameObject> _models;

 private:
  int _selectedModel = 0;
};

class TargetManager : public ShowRoomStand {
  COMPONENT(TargetManager, ShowRoomStand)

  void InitModels() { makeUnits(); }
  GameObject GetTarget() const { return current(); }
  std::vector<GameObject> GetTargets() const;
  engine::Vec3 GetTargetPos() const;
  void ChangeModel() { step(1); }
};

class ModelManager : public ShowRoomStand {
  COMPONENT(ModelManager, ShowRoomStand)

  engine::Ref<TargetManager> targetManager;
  FIELDS(targetManager)

  void addAllModels();  // of the tables' units and skins
  void InitModels();
  GameObject GetModel() const { return current(); }
  void NextModel();
  void PrevModel();
  void aim() const;

  void addBuff(int id);
  void removeAllBuff();

 private:
  std::vector<int> addBuffIdList;
};
