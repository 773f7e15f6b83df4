// Lets a monster say something now and then while it fights.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"

class DialogScript;
class ObjectPool;

class MobDialog : public engine::Component {
  COMPONENT(MobDialog, engine::Component)

  float term = 0;  // seconds between two chances to speak
  float rate = 0;  // chance to speak, in percent
  std::vector<std::string> texts;

  void SetData(const TableRow<DialogScript>& row);
  void StartMobDialog();
  void Talk();  // replaces a bubble that is still shown

  void onDisabled() override { SetOffBubble(); }

 private:
  engine::Sequence talkNowAndThen();
  GameObject GetBubble();
  void SetOffBubble();

  engine::Ref<ObjectPool> pool;
  GameObject bubble;
  engine::SequenceHandle cycle;
};
