// The hero screen: the list of heroes below; for the selected one its model, its equipment, and four tabs with numbers
// and texts. Skin, spray and upgrade each have a panel that opens in place of the slots and menus.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"
#include "rules/levels.h"

class AnimatedPanel;
class Hero3DViewer;
class HeroFace;
class HeroListForPanel;
class HeroScanPanel;
class HeroSkillPanel;
class HeroSlots;
class HeroSubPanel;
class SkillPanel;
class TabBar;

class HeroBookView : public engine::Component {
  COMPONENT(HeroBookView, engine::Component)

  struct InitData {
    int HeroID = 0;                                       // 0: none
    LineupManager::KIND LineupKind = LineupManager::MAX;  // MAX: none
    bool MainToHero = false;                              // opened from the lobby: shows the last hero again
    FIELDS(HeroID, LineupKind, MainToHero)
  };
  static std::string BuildInitData(int heroId, LineupManager::KIND kind, bool fromLobby);

  // Each step of this much tech opens another slot for a mod.
  static constexpr int REQ_MOD_TECH = level::techOfAModSlot;
  static bool IsModSlotOpen(int slot, int tech) { return level::isModSlotOpen(slot, tech); }
  static constexpr const char* COLOR_FOR_UPGRADE = "#00ff00ff";

  enum Tab { mainTab, abilityTab, skillTab, contentsTab };
  void OnClickTab(int tab);
  void OnClickMainPanel();
  void OnClickAbilityPanel();
  void OnClickSkillPanel(bool defaultView);
  void OnClickContentsPanel();
  void OnClickSkillContainer(int skill);  // one of the four skills on the main tab

  void OnClickMenuSpray() { openSubPanel(SprayPanel); }
  void OnClickMenuSkin() { openSubPanel(SkinPanel); }
  void OnClickMenuUpgrade() { openSubPanel(UpgradePanel); }
  void OnClickModSlot(int index);
  void OnClickItemSlot();
  void OnClickHeroTalk();
  OPERATIONS(OnClickTab, OnClickSkillContainer, OnClickMenuSpray, OnClickMenuSkin, OnClickMenuUpgrade, OnClickModSlot,
             OnClickItemSlot, OnClickHeroTalk)
  // Closes any panel and opens the main tab.
  void InitForTutorial();

  // ---- Used by the panels
  engine::SharedRef<HeroData> LastUpdateHeroData;  // the hero that is shown
  void refresh();                                  // updates everything except the model and the scan panel
  void SetValues(int rank, int tech);  // shows the hero's numbers for this rank and tech, present or planned
  void ChangeSkinSlotColor();
  void ChangeSpraySlotColor();
  void CloseSubPanel(const HeroSubPanel& closed);

  engine::Ref<HeroListForPanel> HeroList;
  engine::Ref<Hero3DViewer> HeroViewer;
  engine::Ref<TabBar> InfoButtons;
  engine::Ref<HeroSkillPanel> SkillPanel;
  std::vector<GameObject> SkillContainers;  // by HeroSkillPanel::Skill; each has a "Cell" and a "Name"
  engine::Ref<engine::Text> InfoTitles, AbilityTitles, AbilityValues, AbilityDesc, ContentsDesc, UpgradeText;
  engine::Ref<engine::ScrollView> AbilityPanel;
  engine::Ref<AnimatedPanel> MenusPanel, SlotsPanel;
  engine::Ref<HeroSlots> Slots;
  engine::Ref<HeroScanPanel> ScanPanel;
  engine::Ref<HeroSubPanel> SprayPanel, SkinPanel, UpgradePanel;
  engine::Ref<engine::Graphic> SkinSlotRank, SpraySlotRank;
  engine::Ref<engine::Image> SkinSlotFace, SpraySlotColor, UpgradeImage;
  engine::Ref<engine::Sprite> UpgradeNormal, UpgradeOverclock;
  GameObject ItemSlotNew;
  std::vector<GameObject> ModLocks;
  FIELDS(HeroList, HeroViewer, InfoButtons, SkillPanel, SkillContainers, InfoTitles, AbilityTitles, AbilityValues,
         AbilityDesc, ContentsDesc, UpgradeText, AbilityPanel, MenusPanel, SlotsPanel, Slots, ScanPanel, SprayPanel,
         SkinPanel, UpgradePanel, SkinSlotRank, SpraySlotRank, SkinSlotFace, SpraySlotColor, UpgradeImage,
         UpgradeNormal, UpgradeOverclock, ItemSlotNew, ModLocks)

  void onCreated() override;
  void onDisabled() override;

 private:
  void InitAction(const std::string& data);
  void showLastHero();
  void showHero(const InitData& init);
  void heroSelected(const engine::Ref<HeroFace>& face);
  void lineupChanged(int) { setScanPanel(); }
  void upgradeEnded(const engine::SharedRef<HeroData>& hero, bool succeed);
  void openSubPanel(const engine::Ref<HeroSubPanel>& panel);

  void refreshWithModel();
  void showSlots();
  void setScanPanel();
  void updateAbility(int rank, int tech, bool upgrading);
  void updateSkill(int rank);

  engine::Ref<HeroSubPanel> activeSubPanel;
};
