// Panel that explains a reward of the result screen, and offers it to the heroes for whom it is an upgrade. It takes
// the place of the rewards.
#pragma once

#include <vector>

#include "engine/base/ref.h"
#include "rewards/result/result_ui_manager.h"

class RewardPicture;
struct TopRanking;

class ResultUIRewardDetail : public engine::Component {
  COMPONENT(ResultUIRewardDetail, engine::Component)
  using Heroes = std::vector<engine::SharedRef<HeroData>>;
  using Reward = ResultUIManager::Reward;

  Heroes heroDatas;  // the player's own heroes in this battle

  void InitData(Heroes heroes, ResultUIManager::Record record);
  void ShowDetail(Reward reward, const ResultUIManager::Record& record);
  void ShowDetail(Reward reward, const ResultUIManager::Records& rounds);
  void DisableSelectHero();

  // Whether the thing would be an upgrade for any of heroDatas, or for the given hero.
  bool IsEquipMod(int mod_id) const;
  bool IsEquipItem(int item_id) const;
  static bool IsEquipMod(const HeroData& hero, int mod_id);
  static bool IsEquipItem(const HeroData& hero, int item_id);
  // Returns the slot for the mod: an empty one, or else the one with the lowest rank; -1 if no open slot would improve.
  static int GetEquipModSlot(const HeroData& hero, int mod_id);

  void OnClickShortcut();  // follows the shortcut of the page that is shown
  void OnClickNext();
  void OnClickPrev();
  void ClickEquipButton();
  void SelectHero(int index);
  OPERATIONS(OnClickShortcut, OnClickNext, OnClickPrev, ClickEquipButton, SelectHero)

  using Label = engine::Ref<engine::Text>;

  // The large icon: DetailIcon for things, DetailSign for points and ranks.
  engine::Ref<engine::Sprite> SyncSprite, ScoreSprite, BoxPointSprite, RankSprite;
  GameObject IconPanel;
  engine::Ref<RewardPicture> DetailIcon;
  engine::Ref<engine::Image> DetailSign;
  Label DetailSignText, DetailIconText;

  // Pages that explain a reward.
  GameObject DetailPanel1, ItemDetailPanel, RankingDetailPanel, ModListPanel, ModDetailPanel;
  Label DetailDesc1, ItemDetailDesc1, ItemDetailDesc2, MyPointText, MyTopPointText, ModListName, ModListDesc;
  GameObject GoViewButton;
  engine::Ref<engine::Image> GoViewButtonImage;
  Label GoViewButtonText;
  GameObject FaceGroup, FacePrototype, NoHero;
  std::vector<Label> DetailNames, DetailPoints, DetailRankingText;
  engine::Ref<RewardPicture> ModListIcon;

  // Page that offers an upgrade. The vectors are by index in heroDatas; their objects are moved onto the heroes' cards.
  GameObject EquipPanel, EquipIconPanel;
  Label EquipLuluTitle, EquipLuluDesc, EquipDetailIconText, EquipDetailDesc;
  engine::Ref<RewardPicture> EquipDetailIcon;
  std::vector<GameObject> EquipHeroSelectButtons, EquipEffects;
  std::vector<GameObject> RewardEffects;  // by rank, from rare on

  FIELDS(SyncSprite, ScoreSprite, BoxPointSprite, RankSprite, IconPanel, DetailIcon, DetailSign, DetailSignText,
         DetailIconText, DetailPanel1, ItemDetailPanel, RankingDetailPanel, ModListPanel, ModDetailPanel, DetailDesc1,
         ItemDetailDesc1, ItemDetailDesc2, MyPointText, MyTopPointText, ModListName, ModListDesc, GoViewButton,
         GoViewButtonImage, GoViewButtonText, FaceGroup, FacePrototype, NoHero, DetailNames, DetailPoints,
         DetailRankingText, ModListIcon, EquipPanel, EquipIconPanel, EquipLuluTitle, EquipLuluDesc, EquipDetailIconText,
         EquipDetailDesc, EquipDetailIcon, EquipHeroSelectButtons, EquipEffects, RewardEffects)

  void onCreated() override;

 private:
  ResultUIManager& screen() const;
  void hidePages();
  void SetDetailIcon(Reward reward);
  void explain(const std::string& text);
  void offerShortcut(View view);
  void showItem(int id);
  void showMod(int id);
  void showWearers(int itemId);
  void showTopFive(const std::vector<TopRanking>& top, std::string (ResultUIData::*points)(int) const);
  void showScores();
  void showLeague();
  void showModList();

  void InitEquipPanel(Reward reward, int item_id, int mod_id);
  void SetEquipPanel(Reward reward, int item_id, int mod_id);
  void endEquipping();

  ResultUIManager::Record resultUiData;
  View shortcut = View::main;
  std::vector<int> modList;  // the mods of one rank that a defence has brought
  std::size_t ModIndex = 0;
  Reward selectedReward = Reward::Mod;
  int selectedItemID = 0, selectedModID = 0;
};
