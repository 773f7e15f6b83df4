// Explains a reward of the result screen, and offers it to the heroes for whom it is an upgrade. So far it only knows
// who those are; its page is blank.
#pragma once

#include <memory>
#include <vector>

#include "rewards/result/result_ui_manager.h"

class ResultUIRewardDetail : public engine::Component {
  COMPONENT(ResultUIRewardDetail, engine::Component)
  using Heroes = std::vector<std::shared_ptr<HeroData>>;

  Heroes heroDatas;  // the player's own who fought
  ResultUIManager::Record resultUiData;
  ResultUIManager::Records resultUiDataList;

  void InitData(Heroes heroes, ResultUIManager::Record record);
  void ShowDetail(ResultUIManager::Reward, const ResultUIManager::Record& record) { resultUiData = record; }
  void ShowDetail(ResultUIManager::Reward, const ResultUIManager::Records& rounds) { resultUiDataList = rounds; }
  void DisableSelectHero() {}

  // Whether it is better than what one of the heroes carries, or than what that one does.
  bool IsEquipMod(int mod_id) const;
  bool IsEquipItem(int item_id) const;
  static bool IsEquipMod(const HeroData& hero, int mod_id);
  static bool IsEquipItem(const HeroData& hero, int item_id);
  // An empty slot, else that of the least mod; -1 when no open slot would gain by it.
  static int GetEquipModSlot(const HeroData& hero, int mod_id);
};
