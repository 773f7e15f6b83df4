// The models and dummies of the show room. They are real units and children of their manager, which shows one at a
// time.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ShowRoomStand : public engine::Component {
  COMPONENT(ShowRoomStand, engine::Component)

 protected:
  void makeUnits();
  GameObject current() const;  // the visible one; null if there are none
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

  void addAllModels();  // adds the models of all units and skins in the tables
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
