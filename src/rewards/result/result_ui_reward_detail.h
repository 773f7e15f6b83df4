// Explains a reward of the result screen, in the place of the rewards, and offers it to the heroes for whom it is an
// upgrade.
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

  Heroes heroDatas;  // the player's own who fought

  void InitData(Heroes heroes, ResultUIManager::Record record);
  void ShowDetail(Reward reward, const ResultUIManager::Record& record);
  void ShowDetail(Reward reward, const ResultUIManager::Records& rounds);
  void DisableSelectHero();

  // Whether it is better than what one of the heroes carries, or than what that one does.
  bool IsEquipMod(int mod_id) const;
  bool IsEquipItem(int item_id) const;
  static bool IsEquipMod(const HeroData& hero, int mod_id);
  static bool IsEquipItem(const HeroData& hero, int item_id);
  // An empty slot, else that of the least mod; -1 when no open slot would gain by it.
  static int GetEquipModSlot(const HeroData& hero, int mod_id);

  void OnClickShortcut();  // of the page that is shown
  void OnClickNext();
  void OnClickPrev();
  void ClickEquipButton();
  void SelectHero(int index);
  OPERATIONS(OnClickShortcut, OnClickNext, OnClickPrev, ClickEquipButton, SelectHero)

  using Label = engine::Ref<engine::Text>;

  // The large icon: a thing, or a sign.
  engine::Ref<engine::Sprite> SyncSprite, ScoreSprite, BoxPointSprite, RankSprite;
  GameObject IconPanel;
  engine::Ref<RewardPicture> DetailIcon;
  engine::Ref<engine::Image> DetailSign;
  Label DetailSignText, DetailIconText;

  // The pages.
  GameObject DetailPanel1, ItemDetailPanel, RankingDetailPanel, ModListPanel, ModDetailPanel;
  Label DetailDesc1, ItemDetailDesc1, ItemDetailDesc2, MyPointText, MyTopPointText, ModListName, ModListDesc;
  GameObject GoViewButton;
  engine::Ref<engine::Image> GoViewButtonImage;
  Label GoViewButtonText;
  GameObject FaceGroup, FacePrototype, NoHero;
  std::vector<Label> DetailNames, DetailPoints, DetailRankingText;
  engine::Ref<RewardPicture> ModListIcon;

  // The page that offers it. What belongs to a hero goes by its place among heroDatas, and moves to its card.
  GameObject EquipPanel, EquipIconPanel;
  Label EquipLuluTitle, EquipLuluDesc, EquipDetailIconText, EquipDetailDesc;
  engine::Ref<RewardPicture> EquipDetailIcon;
  std::vector<GameObject> EquipHeroSelectButtons, EquipEffects;
  std::vector<GameObject> RewardEffects;  // from rare on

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
  std::vector<int> modList;  // of one rank, as a defence has brought them
  std::size_t ModIndex = 0;
  Reward selectedReward = Reward::Mod;
  int selectedItemID = 0, selectedModID = 0;
};
