// The chat over all screens. So far there is none.
#pragma once

#include "core/singleton.h"
#include "data/record_types.h"

class AddResourceData;

class ChattingPopupManager : public Singleton<ChattingPopupManager> {
  COMPONENT(ChattingPopupManager, Singleton<ChattingPopupManager>)

  void ReloadChattingPanel() {}  // after every load
  // Tells everybody of a find, or of a hero that reached a rank or tech, when it is worth telling.
  void AddLooting(RecordTypes::Place /*place*/, const AddResourceData& /*resource*/, const std::string& /*data*/) {}
  void AddRankUp(int /*heroId*/, int /*resultRank*/) {}
  void AddTechUp(int /*heroId*/, int /*resultTech*/) {}
};
