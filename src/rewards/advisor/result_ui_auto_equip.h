// The page of the librarian's advice that improves a hero's equipment: the player chooses a hero, sees what would
// change, and confirms.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "data/tables/buff_script.h"
#include "data/tables/unit.h"

class HeroData;
class ItemScript;
class ResultUILuluAdvice;
class RewardPicture;

// One change of a hero's equipment: the item, or the mod in a slot.
struct Equipping {
  static Equipping item(int id) { return {itemSlot, id}; }
  static Equipping mod(int slot, int id) { return {slot, id}; }
  bool isItem() const { return slot == itemSlot; }

  static constexpr int itemSlot = -1;
  int slot = itemSlot;
  int id = 0;

  bool succeeded = false;
  int replaced = 0;  // id of what was in the slot before; 0: nothing
};

class ResultUIAutoEquip : public engine::Component {
  COMPONENT(ResultUIAutoEquip, engine::Component)
  enum AUTO_EQUIP_PAGE_KIND { GUIDE = 0, SELECT_UNIT = 1, RECOMMEND = 2, RESULT = 3, NO_ENABLE_UNIT = 4 };

  void SetHeroDatas(std::vector<engine::SharedRef<HeroData>> heroes) { heroDatas = std::move(heroes); }
  bool IsUnitF(int index) const;  // whether that hero can be improved
  bool IsEnableAutoEquip() const;

  // In result_ui_auto_equip_recommendation.cpp:
  // nullptr if the player has no better one, or if the hero's item is better than rare.
  static TableRow<ItemScript> GetRecommendItem(const HeroData& hero);
  static std::vector<Equipping> GetRecommendMods(const HeroData& hero);
  static int GetModFeaturePriority(BuffScript::DIVISION division, Unit::FEATURE feature);  // the smaller, the better
  static bool canImprove(const HeroData& hero);

  void InitUI();
  void SetSelectUnitPage();
  void SelectUnit(int index);
  void StartAutoEquip();
  void DisableStamps();
  OPERATIONS(InitUI, SetSelectUnitPage, SelectUnit, StartAutoEquip)

  using Label = engine::Ref<engine::Text>;
  engine::Ref<ResultUILuluAdvice> LuluAdvice;
  GameObject GuidePanel, RecommendPanel, ResultPanel, HeroPanel, HeroEffect, ToGuideButton;
  engine::Ref<engine::Image> HeroImage;
  Label HeroName;
  std::vector<GameObject> SelectedUnitButtons;  // by index in heroDatas; each is moved onto its hero's card
  GameObject ModPrototype;                      // a row with "Plus", "Minus" and "Desc"

  // Recommendation page.
  std::vector<GameObject> ItemAbilities;  // ten rows with "Up", "Down" and "Value"
  GameObject ModRecommendContent, RecommendNoModChange;

  // Result page.
  Label BeforeItemName, CurrentItemName;
  engine::Ref<RewardPicture> ItemImage;
  GameObject ResultNoItemChange, ModResultContent, ResultNoModChange;

  FIELDS(LuluAdvice, GuidePanel, RecommendPanel, ResultPanel, HeroPanel, HeroEffect, ToGuideButton, HeroImage, HeroName,
         SelectedUnitButtons, ModPrototype, ItemAbilities, ModRecommendContent, RecommendNoModChange, BeforeItemName,
         CurrentItemName, ItemImage, ResultNoItemChange, ModResultContent, ResultNoModChange)

  void onDisabled() override;

 private:
  using Steps = std::vector<Equipping>;

  void SetPage(AUTO_EQUIP_PAGE_KIND kind);
  engine::Sequence showStamps();
  void SetRecommendPage();
  void SetRecommendItemInfo(const ItemScript* item);
  void SetRecommendModsInfo(const Steps& mods);
  void SetModChangeText(const GameObject& list, bool isGained, const std::string& text);
  engine::Sequence EquipItemMods();
  void SetResultPage(const Steps& done);
  int showNewItem(const Steps& done);
  std::vector<int> showNewMods(const Steps& done);

  std::vector<engine::SharedRef<HeroData>> heroDatas;
  engine::SharedRef<HeroData> selectedHeroData;
  Steps recommended;  // the item comes first
  engine::SequenceHandle stamping;
};
