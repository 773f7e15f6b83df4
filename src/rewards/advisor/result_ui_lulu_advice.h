// The librarian's advice after a battle: what most likely caused a defeat. This page takes the place of the heroes; the
// text and the buttons stand below it, and stay when it is hidden.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class HeroData;
class ResultUIAutoEquip;
class ResultUIData;
class ResultUIManager;

class ResultUILuluAdvice : public engine::Component {
  COMPONENT(ResultUILuluAdvice, engine::Component)
  using Heroes = std::vector<engine::SharedRef<HeroData>>;
  enum ADVICE_KIND { RANK_TECH_UPGRADE = 0, MOD_ITEM_EQUIP = 1, GO_BOOK_VIEW = 2 };

  void InitUI(engine::SharedRef<ResultUIData> data, const Heroes& heroes);
  bool IsInit() const { return resultData != nullptr; }
  void SetAdvicePage();
  void SetAdvicePageLuluDesc();  // shows only the text and the buttons
  ADVICE_KIND adviceKind = RANK_TECH_UPGRADE;

  // Used by the pages of ResultUIAutoEquip.
  void SetHelpText(const std::string& titleKey, const std::string& textKey);
  void SetDefeatRewardRank();
  ResultUIManager& screen() const;
  bool isDefence() const;

  engine::Ref<ResultUIAutoEquip> autoEquipUI;
  GameObject UnitPanel, DefeatRewardRank;
  // Pictures that show where heroes are upgraded and equipped.
  engine::Ref<engine::CanvasGroup> RecommendRankTechUpgrade, RecommendModItemEquip;
  engine::Ref<engine::Text> DefeatHelpTitle, DefeatHelpDesc;
  GameObject ToUnitButton, AutoEquipButton, GoHeroButton, GoBookButton, StartAutoEquipButton;
  FIELDS(autoEquipUI, UnitPanel, DefeatRewardRank, RecommendRankTechUpgrade, RecommendModItemEquip, DefeatHelpTitle,
         DefeatHelpDesc, ToUnitButton, AutoEquipButton, GoHeroButton, GoBookButton, StartAutoEquipButton)

  void onDisabled() override;

 private:
  ADVICE_KIND CheckPanel(const Heroes& heroes) const;
  const char* adviceText() const;
  void InitRankTechUpgrade();
  void InitModItemEquip();
  void InitGoBookView();
  engine::Sequence SetAlphaGuideImage(engine::Ref<engine::CanvasGroup> picture);
  engine::Sequence ActiveDefeatHelp();

  engine::SharedRef<ResultUIData> resultData;
  engine::SequenceHandle speaking;
};
