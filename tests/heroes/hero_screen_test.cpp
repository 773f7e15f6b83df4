#include "battle/hud/skill_panel.h"
#include "core/tables/lang.h"
#include "data/player/ability_text.h"
#include "data/player/account_events.h"
#include "data/player/hero_data.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "engine/motion/clip_player.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "heroes/hero/hero_3d_viewer.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero/hero_review.h"
#include "heroes/hero/hero_skill_panel.h"
#include "heroes/hero/hero_texts.h"
#include "heroes/hero/hero_upgrade_panel.h"
#include "heroes/hero_face.h"
#include "heroes/hero_list_for_panel.h"
#include "heroes/lineup/lineup_view.h"
#include "lobby/ui_view_manager.h"
#include "screen_test.h"
#include "shown_number.h"

using namespace engine;

struct HeroScreenTest : ScreenTest {
  void open(const Preparation& preparation = {}) {
    enterLobby(preparation);
    openScreen();
  }
  void openScreen() {
    findFirst<UIViewManager>()->PushView(View::hero, HeroBookView::BuildInitData(0, LineupManager::MAX, true));
    wait();
  }
  void changeAtServer(const Preparation& change) { change.applyAt(*game, "Rowan"); }
  const HeroInfo& storedHero(int id) const { return *stored().findHero(id); }

  static HeroBookView& view() { return *findFirst<HeroBookView>(SceneObject::Search::All); }
  static HeroData& maren() { return *HeroData::GET(1); }
  static std::string modelName() { return view().HeroViewer->HeroPlace->child(0)->name; }
  static int plannedGold() { return shownNumber(textAt("Price/GoldText")); }
  static bool canApply() { return view().UpgradePanel->object().find("Apply")->get<Button>()->isUsable(); }
  static bool isGreen(const Ref<Text>& text) { return text->text().find("<color=#00ff00ff>") != std::string::npos; }
};

TEST_F(HeroScreenTest, HeldUpgradeIsPreviewedAndPaid) {
  open(prepared::rich());
  look("main");
  EXPECT_GT(maren().Hp, maren().UNIT_SCRIPT->GetAbilityForUI(maren().Rank).Hp);
  EXPECT_TRUE(view().AbilityValues->text().starts_with(abilityNumber(maren().Hp) + "\n")) << "with the item";
  const int gold = stored().gold, power = maren().Power;
  go("MenusPanel/Upgrade");
  EXPECT_EQ(hold("RankUp"), "");
  wait(0.75f);
  letGo();
  EXPECT_EQ(textAt("HeroViewer/HeroPRT_XL/Rank/RankText"), "7") << "at once, after half a second, then each tenth";
  EXPECT_TRUE(isGreen(view().AbilityValues));
  EXPECT_NE(press("SkillButton"), "");
  go("Content/maren");
  EXPECT_EQ(view().HeroViewer->RankText->text(), "7") << "the hero is shown anew, the plan stands";
  go("TechUp");
  EXPECT_TRUE(isShown("AbilityPanel"));
  look("plan");
  const int price = plannedGold(), promised = shownNumber(view().HeroViewer->PowerText->text());
  EXPECT_EQ(maren().Power, power);

  go("UpgradePanel/Apply", 3.2f);
  EXPECT_EQ(std::pair(storedHero(1).r, storedHero(1).t), std::pair(7, 2));
  EXPECT_EQ(stored().gold, gold - price);
  EXPECT_EQ(maren().Power, promised);
  go("RankUp", 0.1f);
  EXPECT_TRUE(canApply());
  go("UpgradePanel/Cancel");
  EXPECT_FALSE(isGreen(view().AbilityValues));
  EXPECT_EQ(view().HeroViewer->RankText->text(), "7");
}

TEST_F(HeroScreenTest, PlannedRankShowsGain) {
  enterLobby();
  const std::string first = maren().GetAdditionalSkill1().SkillName, second = maren().GetAdditionalSkill2().SkillName;
  const std::tuple<int, int, std::string> plans[] = {
      {0, 0, "Rank 10: learns the skill ‘" + first + "’."},
      {9, 10, "Rank 10: learns the skill ‘" + first + "’."},
      {9, 11, "Rank 20: learns ‘" + second + "’. You choose whether to use it in place of ‘" + first + "’."},
      {20, 35, format(Lang::MSG(format("HERO_RANK_GAIN_CHAIN_{0}", int(maren().UNIT_SCRIPT->chain_kind))), 30)},
      {30, 31, "Each rank makes the hero stronger."}};
  for (const auto& [rank, planned, words] : plans) {
    HeroData hero = maren();
    hero.Rank = rank;
    EXPECT_EQ(rankGainText(hero, planned), words) << rank << " to " << planned;
  }
}

TEST_F(HeroScreenTest, HeldUpgradeEndsAtFifty) {
  open([](PlayerState& account) { account.gold = 2000; });
  go("MenusPanel/Upgrade");
  EXPECT_EQ(hold("RankUp"), "");
  wait(6);
  letGo();
  EXPECT_EQ(textAt("HeroViewer/HeroPRT_XL/Rank/RankText"), "50");
  EXPECT_GT(plannedGold(), 2000);
}

TEST_F(HeroScreenTest, ModelCheersAndTurnsByDrag) {
  open();
  const GameObject model = view().HeroViewer->HeroPlace->child(0);
  EXPECT_TRUE(model->get<ClipPlayer>()->isPlaying("cheer"));
  wait(2);
  EXPECT_TRUE(model->get<ClipPlayer>()->isPlaying("idle"));
  EXPECT_GT(model->forward().x, 0);
  EXPECT_EQ(drag("HeroViewer/Place", {-90, 0}), "");
  EXPECT_LT(model->forward().x, 0);
}

TEST_F(HeroScreenTest, UnaffordableUpgradeIsNotSent) {
  open(prepared::rich() + [](PlayerState& account) { account.chip = 0; });
  go("MenusPanel/Upgrade");
  go("TechUp");
  go("UpgradePanel/Apply");
  const Ref<PopupMessage> box = findFirst<PopupMessage>();
  ASSERT_TRUE(box);
  EXPECT_TRUE(box->Resource[PopupMessage::chip]->active());
  EXPECT_FALSE(box->Resource[PopupMessage::gold]->active());
  EXPECT_EQ(storedHero(1).t, 1);
}

TEST_F(HeroScreenTest, UpgradeEffectEndsAfterPanelCloses) {
  open(prepared::rich() + prepared::heroesAt(49, 50));
  const GameObject& effect = view().HeroViewer->upgradeEffect;
  go("MenusPanel/Upgrade");
  go("RankUp");
  go("UpgradePanel/Apply");
  EXPECT_TRUE(effect->active());
  back(3);
  EXPECT_FALSE(effect->active() || isShown("UpgradePanel"));
  EXPECT_TRUE(isShown("ScanPanel"));
}

TEST_F(HeroScreenTest, OverclockingStartsAtFifty) {
  open(prepared::rich() + prepared::heroesAt(49, 50) + [](PlayerState& account) {
    account.findHero(2)->r = 50;
    account.findHero(2)->t = 100;
  });
  go("Content/maren");
  EXPECT_FALSE(isShown("ScanPanel"));
  go("MenusPanel/Upgrade");
  go("RankUp");
  go("UpgradePanel/Apply", 5.5f);
  EXPECT_EQ(view().UpgradeText->text(), Lang::MSG("OVERCLOCK"));
  EXPECT_TRUE(isShown("ScanPanel"));

  go("MenusPanel/Upgrade");
  EXPECT_NE(textAt("OverclockHint").find("rank 90%, tech 90%"), std::string::npos);
  go("RankOverclock");
  go("RankOverclock");
  look("overclock");
  const int gold = stored().gold;
  go("UpgradePanel/Apply", 3.5f);
  EXPECT_LT(stored().gold, gold);
  EXPECT_EQ(storedHero(1).r + stored().school_record_info.OverclockFail, 51);
  EXPECT_EQ(textAt("RankPlan"), std::to_string(storedHero(1).r));

  go("Content/tobin");
  EXPECT_NE(press("TechOverclock"), "");
}

TEST_F(HeroScreenTest, OpensHeroOfLineupAndKeepsIt) {
  enterLobby(prepared::allHeroes() + prepared::lineup({4, 2, 3, 1, 5}) + prepared::heroesAt(5, 19));
  findFirst<UIViewManager>()->PushView(View::lineup, LineupView::BuildInitData(LineupManager::WORLD));
  wait();
  look("lineup");
  go("More/Upgrade");
  EXPECT_EQ(view().LastUpdateHeroData->ID(), 4);
  EXPECT_TRUE(isShown("UpgradePanel") && isShown("ButtonsForLineup"));
  go("UpgradePanel/Cancel");
  go("Content/tobin");
  go("ModSlot2");
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::hero) << "it opens at tech 20";
  for (const auto& [button, other] : {std::pair{"HeroTalk", View::book}, {"ModSlot1", View::mod}}) {
    go(button);
    EXPECT_EQ(UIViewManager::Instance()->NowView(), other);
    UIViewManager::Instance()->PopView();
    wait(1);
    EXPECT_EQ(view().LastUpdateHeroData->ID(), 2) << button;
    EXPECT_TRUE(isShown("MenusPanel") && !isShown("UpgradePanel")) << button;
  }
}

TEST_F(HeroScreenTest, ListKeepsChoiceAndHero) {
  enterLobby(prepared::allHeroes() + prepared::lineup({4, 2, 3, 1, 5}));
  const auto leaveAndReturn = [this] {
    UIViewManager::Instance()->GoMain();
    wait(1.5f);
    go("Menu/Heroes");
  };
  UIViewManager::Instance()->PushView(View::lineup, LineupView::BuildInitData(LineupManager::WORLD));
  wait();
  go("More/Upgrade");
  go("UpgradePanel/Cancel");
  go("Content/tobin");
  leaveAndReturn();
  EXPECT_TRUE(isShown("ButtonsForLineup") && !isShown("Content/quill"));
  EXPECT_EQ(view().LastUpdateHeroData->ID(), 2);

  go("ChangeButtons");
  go("ButtonDefault2");
  leaveAndReturn();
  EXPECT_TRUE(isShown("Content/thessa") && !isShown("Content/quill"));
  EXPECT_EQ(view().LastUpdateHeroData->ID(), 2);
}

TEST_F(HeroScreenTest, SecondSkillIsChosenFromRankTwenty) {
  open(prepared::heroesAt(19, 1) + [](PlayerState& account) { account.findHero(1)->r = 20; });
  go("SkillContainer3");
  look("skills");
  go("ChangeSkillButton");
  go("Content/tobin");
  EXPECT_EQ(std::pair(maren().AdditionalSkillIndex, storedHero(1).s), std::pair(1, 1));
  EXPECT_EQ(HeroData::GET(2)->AdditionalSkillIndex, 0);
  EXPECT_FALSE(isShown("ChangeSkillButton"));
  EXPECT_TRUE(view().SkillPanel->AdditionalSkillPanel2->Lock->object().active());

  go("Content/maren");
  EXPECT_FALSE(isShown("ChangeSkillButton"));
  go("AdditionalSkillButton1");
  changeAtServer([](PlayerState& account) { account.findHero(1)->r = 19; });
  go("ChangeSkillButton");
  EXPECT_NE(takeBoxText(), "");
  EXPECT_EQ(maren().AdditionalSkillIndex, 1);

  view().SkillPanel->SetData(std::make_shared<HeroData>(1, 50, 50));
  view().SkillPanel->OnClickAdditionalSkillButton2();
  EXPECT_FALSE(isShown("ChangeSkillButton")) << "somebody else's";
}

TEST_F(HeroScreenTest, TriedSkinIsRemovedOnLeaving) {
  open();
  go("MenusPanel/Skin");
  go("Content/Skin4");
  EXPECT_TRUE(modelName().starts_with("maren_4_ui"));
  look("skins");
  EXPECT_NE(press("SkinPanel/Apply"), "") << "it isn't the player's";
  go("Content/tobin");
  EXPECT_EQ(maren().GetSkinID(), 0);

  go("Content/maren");
  go("Content/Skin1");
  go("ButtonsForDefault/ButtonDefault0");
  go("SkinPanel/Cancel");
  EXPECT_TRUE(modelName().starts_with("maren_ui"));
  EXPECT_EQ(view().HeroList->SelectedHeroFace->Face->sprite(), HeroFace::GET_FACE_SPRITE("maren"));

  go("MenusPanel/Skin");
  go("Content/Skin1");
  back();
  EXPECT_EQ(maren().GetSkinID(), 0);
  EXPECT_TRUE(isShown("MenusPanel") && !isShown("SkinPanel")) << "the key closes the drawer alone";

  go("MenusPanel/Skin");
  go("Content/Skin1");
  go("BackButton");
  EXPECT_EQ(maren().GetSkinID(), 0);
}

TEST_F(HeroScreenTest, SprayIsUsedOnceAndLockedBySecondPress) {
  open(prepared::owning(Goods().AddSpray(2).AddSpray(2).AddSpray(3)));
  const auto isLocked = [] { return RecordManager::Instance()->IsLockItem(RecordManager::Kind::Spray, 2); };
  go("MenusPanel/Spray");
  EXPECT_FALSE(isShown("SprayPanel/Cost"));
  go("Content/Spray2");
  EXPECT_TRUE(isShown("SprayPanel/Cost"));
  look("sprays");
  EXPECT_EQ(press("SprayPanel/Apply"), "");
  EXPECT_NE(press("SprayPanel/Apply"), "") << "it waits for the reply";
  wait(1);
  EXPECT_EQ(PlayerState::count(stored().spray_info, 2), 1);
  go("MenusPanel/Spray");
  EXPECT_FALSE(isLocked());
  go("Content/Spray2");
  EXPECT_TRUE(isLocked());

  go("Content/Spray3");
  changeAtServer([](PlayerState& account) { account.spray_info.clear(); });
  go("SprayPanel/Apply");
  EXPECT_NE(takeBoxText(), "");
  EXPECT_EQ(maren().GetSprayID(), 2);
  EXPECT_TRUE(isShown("MenusPanel"));
}

TEST_F(HeroScreenTest, WornSprayIsScrolledIntoView) {
  open([](PlayerState& account) { account.findHero(1)->spray = 15; });
  go("MenusPanel/Spray");
  const auto corners = [](const char* path) { return findShown(path)->rectangle()->corners(); };
  EXPECT_GE(corners("Content/Spray15")[0].y, corners("SprayPanel/Cells")[0].y);
  EXPECT_LE(corners("Content/Spray15")[1].y, corners("SprayPanel/Cells")[1].y);
}

TEST_F(HeroScreenTest, HeroesAndSkinsHaveModelsAndTexts) {
  open(prepared::allHeroes());
  go("AbilityButton");
  for (const auto& hero : HeroData::GET_HERO_DATAS()) {
    view().HeroList->SelectHeroFromData(hero);
    EXPECT_TRUE(modelName().starts_with(hero->UNIT_SCRIPT->prefab + "_ui"));
    const std::string text = view().AbilityDesc->text();
    for (const char* gap : {"- \n", "-  ", "()", "Not found"}) EXPECT_EQ(text.find(gap), text.npos) << text;
    for (int skill = 3; skill <= 6; ++skill)
      EXPECT_EQ(skillText(hero->UNIT_SCRIPT->GetSkill(skill), 1).find("Not found"), text.npos) << hero->GetName();
  }
  for (const auto& skin : SkinScript::GET_LIST()) EXPECT_TRUE(Resources::Load<SceneObject>(skin->GetModelForUI()));
  go("ContentsButton");
  EXPECT_TRUE(view().ContentsDesc->text().ends_with("\n\n" + view().LastUpdateHeroData->GetRecordText()));
}

TEST_F(HeroScreenTest, PlannedItemIsAddedToPlannedRank) {
  enterLobby();
  HeroData hero(1, 10, 5);
  hero.Item = ItemScript::GET(201);
  const std::string text = abilityText(hero, 40, 20, true);
  const float base = hero.UNIT_SCRIPT->GetAbilityForUI(40).Hp, added = hero.Item->GetAbility(20).Hp;
  const std::string line = format("- {0}({1}) +{2}\n", Lang::MSG("Hp"), abilityNumber(base), abilityNumber(added));
  EXPECT_NE(text.find(line), std::string::npos) << text;
  const std::string chain = skillText(hero.GetChainSkill(), 10);
  EXPECT_NE(chain, skillText(hero.GetChainSkill(), 40));
  EXPECT_NE(text.find(chain), std::string::npos) << "at the rank that the hero has";
}

TEST_F(HeroScreenTest, EqualModBuffsAddUp) {
  enterLobby();
  HeroData hero({.id = 1, .m0 = 112, .m1 = 212}, true);
  const std::string text = abilityText(hero, hero.Rank, hero.Tech, false);
  EXPECT_TRUE(text.ends_with("Mods equipped: 2\n- Damage to hindered enemies 16%")) << text;
  EXPECT_EQ(text.find("Hammers"), text.npos);
}

struct HeroScanTest : HeroScreenTest {
  void scan(int item, const std::array<int, 5>& mods) {
    RecordManager::Instance()->SetScanInfo("Doodle", 1, "", 1, ScanHeroData(1, item, mods));
    go("Content/maren");
    go("ScanInfoButton");
  }
  void applyBuild() {
    go("ScanInfoApplyButton");
    go("YesButton", 2);
  }
};

TEST_F(HeroScanTest, BuildIsCheckedAndEquipped) {
  open(prepared::heroesAt(50, 50) + prepared::stocked(1));
  const std::tuple<int, std::array<int, 5>, const char*> refused[] = {{1, {}, "nothing to copy"},
                                                                      {101, {101, 101}, "everything Doodle"},
                                                                      {101, {401, 402}, "two super mods"},
                                                                      {101, {101, 401}, "enough gold or chips"}};
  for (const auto& [item, mods, words] : refused) {
    scan(item, mods);
    applyBuild();
    EXPECT_NE(takeBoxText().find(words), std::string::npos) << words;
  }

  scan(201, {101, 0, 202});
  go("HeroSlotsPanel/Mods/ModSlot2");
  look("scan");
  go("Anywhere");
  applyBuild();
  EXPECT_EQ(takeBoxText(), Lang::MSG("SCAN_APPLY_OK"));
  EXPECT_EQ(std::tuple(storedHero(1).i, storedHero(1).m0, storedHero(1).m2), std::tuple(201, 101, 202));

  scan(101, {103});
  go("ScanInfoApplyButton");
  look("scan-loss");
  const std::string question = takeBoxText();
  for (const std::string& lost : {ItemScript::GET(201)->GetNameWithColor(), ModScript::GET(101)->GetNameWithColor()})
    EXPECT_NE(question.find(lost), std::string::npos) << question;
  EXPECT_EQ(question.find(ModScript::GET(202)->GetNameWithColor()), std::string::npos) << "this one stays";

  // The legendary item is replaced only after a second question. A refused request shows no success.
  applyBuild();
  changeAtServer([](PlayerState& account) { account.mod_info.clear(); });
  go("YesButton", 2);
  EXPECT_EQ(takeBoxText().find(Lang::MSG("SCAN_APPLY_OK")), std::string::npos);
  EXPECT_EQ(std::pair(maren().Item->ID, maren().ModID[0]), std::pair(201, 101)) << "all of it or nothing";
}

TEST_F(HeroScanTest, TooltipStaysForEqualModInAnotherSlot) {
  open(prepared::heroesAt(50, 50));
  scan(201, {101, 101});
  for (const auto& [slot, isOpen] : {std::pair{"ModSlot0", true}, {"ModSlot1", true}, {"ModSlot1", false}}) {
    go(std::string("HeroSlotsPanel/Mods/") + slot);
    EXPECT_EQ(isShown("Build/ToolTip"), isOpen);
  }
}

TEST_F(HeroScanTest, WornEquipmentIsNotNeededAgain) {
  open(prepared::heroesAt(50, 50) + prepared::owning(Goods().AddMod(103)) + [](PlayerState& account) {
    account.findHero(1)->i = 201;
    account.findHero(1)->m1 = 302;
  });
  scan(201, {103, 302});
  applyBuild();
  EXPECT_EQ(takeBoxText(), Lang::MSG("SCAN_APPLY_OK"));
  EXPECT_EQ(std::tuple(storedHero(1).i, storedHero(1).m0, storedHero(1).m1), std::tuple(201, 103, 302));
}

TEST_F(HeroScanTest, BuildWithTooManySuperModsIsRefused) {
  open(prepared::heroesAt(50, 50) + prepared::rich() + prepared::stocked(2) +
       [](PlayerState& account) { account.findHero(1)->m4 = 403; });
  const std::string before = toJson(storedHero(1));
  for (const std::array<int, 5>& mods : {std::array{401, 101, 102, 103, 0}, {401, 401, 0, 0, 101}}) {
    scan(101, mods);
    applyBuild();
    EXPECT_EQ(takeBoxText(), Lang::MSG("INVALID_SUPER_MOD"));
    EXPECT_EQ(toJson(storedHero(1)), before);
  }
}

TEST_F(HeroScanTest, LastSuperModCopyHasPrice) {
  open(prepared::heroesAt(70, 70) + prepared::stocked(2));
  const auto asksForGold = [this](const std::array<int, 5>& mods) {
    scan(101, mods);
    go("ScanInfoApplyButton");
    look("scan-price");
    return takeBoxText().find("20,000 gold") != std::string::npos;
  };
  EXPECT_FALSE(asksForGold({401, 101}));
  EXPECT_TRUE(asksForGold({401, 401}));
}

TEST_F(HeroScanTest, SuperModMovesToAnotherSlot) {
  open(prepared::heroesAt(50, 50) + prepared::rich() + prepared::stocked(1) +
       [](PlayerState& account) { account.findHero(1)->m2 = 401; });
  scan(201, {402, 0, 101});
  applyBuild();
  go("YesButton", 2);
  EXPECT_EQ(takeBoxText(), Lang::MSG("SCAN_APPLY_OK"));
  EXPECT_EQ(std::pair(storedHero(1).m0, storedHero(1).m2), std::pair(402, 101));
}

TEST_F(HeroScanTest, ReviewChecksLengthAndHeroes) {
  open(prepared::heroes({4, 5}) + prepared::lineup({1, 2, 3, 4, 5}) + prepared::heroesAt(50, 50) +
       [](PlayerState& account) { account.findHero(5)->t = 49; });
  const auto send = [this](const HeroReview& review, const std::string& text) {
    bool registered = false;
    review.send(text, [&] { registered = true; });
    wait();
    return registered ? "registered" : takeBoxText();
  };
  const HeroReview one{.heroes = {1}}, five{{1, 2, 3, 4, 5}, LineupManager::WORLD};
  EXPECT_EQ(send(one, ""), "");
  EXPECT_EQ(send(one, "마렌!"), Lang::MSG("REGISTER_COMMENT_ERROR_MIN"));
  EXPECT_EQ(send(one, std::string(129, 'a')), Lang::MSG("REGISTER_COMMENT_ERROR_MAX"));
  EXPECT_EQ(send(five, "Good"), Lang::MSG("REGISTER_HERO_COMMMENT_ERROR"));
  EXPECT_EQ(send({.heroes = {16}}, "Good"), Lang::ERROR_MSG(24));
  EXPECT_EQ(send(one, "Good"), "registered");

  EXPECT_TRUE(isShown("ScanPanel"));
  go("ChangeButtons");
  EXPECT_FALSE(isShown("ScanPanel")) << "one of the five isn't fully upgraded";
}

TEST_F(HeroScanTest, LineupReviewOpensBook) {
  open(prepared::heroes({4, 5}) + prepared::lineup({1, 2, 3, 4, 5}) + prepared::heroesAt(50, 50));
  go("ChangeButtons");
  go("RegisterCommentButton");
  EXPECT_EQ(typeText("CommentText", "Good together"), "");
  go("Publish");
  look("lineup-review");
  EXPECT_TRUE(isShown("NoButton"));
  go("YesButton", 1.5f);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::book);
}
