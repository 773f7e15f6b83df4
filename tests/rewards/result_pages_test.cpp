// The result screen's explanations, advice and equipping.
#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/stage_data_script.h"
#include "engine/scene/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "rewards/advisor/result_ui_auto_equip.h"
#include "rewards/advisor/result_ui_lulu_advice.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_reward_detail.h"
#include "screen_test.h"

using namespace engine;

namespace {

constexpr int maren = 1, marensRareItem = 101, marensLegendaryItem = 201, rareMod = 201, legendaryMod = 301,
              superMod = 401;

int firstMod(UIDefine::RANK rank, BuffScript::DIVISION division) {
  for (const TableRow<ModScript>& mod : ModScript::GET_LIST())
    if (mod->Rank == rank && mod->GetDivision() == division) return mod->ID;
  return 0;
}

struct ResultPagesTest : ScreenTest {
  ~ResultPagesTest() override {
    app.reset();
    FactoryManager::SetFactorMananger(nullptr);
    setTimeScale(1);
  }

  void endABattle(const Preparation& preparation) {
    Preparation(prepared::stagesCompleted(1) + preparation).applyAt(*game, "Rowan");
    logIn();
    GameMaster::Instance()->SetSelectedStage(2);
    GameMaster::Instance()->SceneToWorld(true);
    ASSERT_TRUE(app->runUntil([] { return battle::play() && GameMaster::Instance()->isLoadingComplete; }));
    battle::play()->isOver = true;
  }
  static ResultUIManager::Record record(bool isWin, int mod = 0, int item = 0) {
    const auto made = std::make_shared<ResultUIData>();
    made->kind = GameMaster::STAGE;
    made->isWin = isWin, made->gold = 500, made->mod_id = mod, made->item_id = item;
    return made;
  }
  void open(const ResultUIManager::Record& outcome) {
    screen().ResultOn(outcome, 0);
    wait(2.5f);
  }
  // Removes the mod only at the server, so that it refuses to equip it.
  void loseMod(int id) {
    prepareAccount("Rowan", [id](PlayerState& account) {
      std::erase_if(account.mod_info, [id](const ModInfo& mod) { return mod.i == id; });
    });
  }
  static ResultUIManager& screen() { return *battle::hub()->ResultUIManager; }
};

TEST_F(ResultPagesTest, WonModIsEquippedUnlessRefused) {
  endABattle(prepared::owning(Goods().AddMod(rareMod).AddItem(marensRareItem)));
  open(record(true, rareMod, marensRareItem));
  go("RewardItem");
  look("won-item");
  go("EquipButton");
  EXPECT_TRUE(isShown("Hero0/Give0") && !isShown("Give1")) << "only Maren can carry it";
  look("won-item-heroes");
  go("Give0", 1.2f);
  EXPECT_EQ(stored().findHero(maren)->i, marensRareItem);
  EXPECT_TRUE(isShown("RewardMod") && !isShown("RewardItem"));

  loseMod(rareMod);
  go("RewardMod");
  go("EquipButton");
  go("Give1");
  EXPECT_NE(takeBoxText(), "");
  EXPECT_TRUE(isShown("RewardMod"));

  prepared::owning(Goods().AddMod(rareMod)).applyAt(*game, "Rowan");
  for (const char* button : {"RewardMod", "EquipButton"}) go(button);
  go("Give0");
  EXPECT_EQ(stored().findHero(maren)->m0, rareMod);
  EXPECT_FALSE(isShown("RewardMod"));
}

TEST_F(ResultPagesTest, OnlySuperModCopyHasPrice) {
  endABattle(prepared::owning(Goods().AddMod(superMod)));
  open(record(true, superMod));
  go("RewardMod");
  go("EquipButton");
  EXPECT_NE(textAt("EquipLuluDesc").find("20,000 gold"), std::string::npos);
  look("won-super-mod");
}

TEST_F(ResultPagesTest, CountdownRestartsAfterEquipping) {
  endABattle(prepared::owning(Goods().AddMod(rareMod)));
  GameMaster::Instance()->IncRetry(LineupManager::WORLD);
  screen().ResultOn(record(true, rareMod), 0);
  wait(2.3f);
  for (const char* button : {"RewardMod", "EquipButton"}) go(button, 0.1f);
  ASSERT_EQ(press("Give0"), "");
  screen().pauseAutoRetry();  // a second pause must not lose the countdown
  wait(0.9f);
  EXPECT_EQ(stored().findHero(maren)->m0, rareMod);
  EXPECT_TRUE(screen().autoRetryText->text().starts_with("Next battle in 3"));
}

TEST_F(ResultPagesTest, RewardPagesHaveOwnContentAndShortcut) {
  endABattle([](PlayerState& account) {
    for (HeroInfo& hero : account.hero_info) hero.m0 = legendaryMod;
    account.exp = UserData::SYNC_EXP.back();
  });
  const auto won = record(true, rareMod, 1);
  won->kind = GameMaster::LEAGUE, won->ball = 2, won->point_ranking = 3;
  won->AddTopPointRankingList({{"<size=99>Ada", 900}, {"Bo", 800}});
  open(won);
  const auto see = [this](const std::string& slot) {
    if (isShown("DetailPanel")) go("DetailPanel/Close", 0.1f);
    go(slot, 0.1f);
    look(slot);
  };
  see("RewardItem");
  EXPECT_EQ(screen().DetailPanel->FaceGroup->childCount(), 2);
  see("RewardMod");
  EXPECT_FALSE(isShown("FaceGroup"));
  see("RewardPoint");
  EXPECT_EQ(textAt("Place1/Name") + textAt("Place2/Name"), "Bo");
  see("RewardRank");
  EXPECT_FALSE(isShown("MyTopPointText"));
  see("RewardSync");
  EXPECT_TRUE(textAt("DetailDesc1").ends_with("next step: 0"));
  see("RewardBall");
  see("RewardGold");
  go("GoViewButton");
  EXPECT_TRUE(app->runUntil([] { return isShown("SubViews/hero"); }));
}

TEST_F(ResultPagesTest, DefenceModsAreBrowsedByRank) {
  endABattle({});
  screen().ResultOn({record(true, rareMod), record(true, legendaryMod), record(true, rareMod + 1)}, false);
  wait(2.5f);
  go("RewardModRare");
  go("ModListPanel/Prev", 0.1f);
  EXPECT_NE(textAt("EquipDetailDesc").find("(1/2)"), std::string::npos);
  for (int i = 0; i < 2; ++i) go("ModListPanel/Next", 0.1f);
  EXPECT_NE(textAt("EquipDetailDesc").find("(2/2)"), std::string::npos);
  EXPECT_EQ(textAt("EquipDetailIconText"), ModScript::GET(rareMod + 1)->GetNameWithColor());
  look("defence-mods");
}

TEST_F(ResultPagesTest, AdviceFollowsModeAndHeroes) {
  using enum ResultUILuluAdvice::ADVICE_KIND;
  endABattle({});
  const int recommended = std::stoi(GameMaster::Instance()->GetSelectedStageData()->ChallengeValue[0]);
  const struct {
    GameMaster::SceneType kind;
    int level, leaguePoints;
    bool isLegendary;
    ResultUILuluAdvice::ADVICE_KIND advice;
  } cases[] = {{GameMaster::STAGE, recommended - 1, 0, true, RANK_TECH_UPGRADE},
               {GameMaster::STAGE, recommended, 0, false, MOD_ITEM_EQUIP},
               {GameMaster::STAGE, recommended, 0, true, GO_BOOK_VIEW},
               {GameMaster::LEAGUE, 20, 0, false, RANK_TECH_UPGRADE},
               {GameMaster::LEAGUE, 21, 0, true, MOD_ITEM_EQUIP},
               {GameMaster::LEAGUE, 1, 900, false, MOD_ITEM_EQUIP},
               {GameMaster::WARISLAND_SUMMON, 50, 0, false, RANK_TECH_UPGRADE},
               {GameMaster::FRIENDLY, 1, 0, false, GO_BOOK_VIEW},
               {GameMaster::WARISLAND_DEFENCE, 30, 0, false, RANK_TECH_UPGRADE}};
  UserRecord::Instance()->SummonRank = 1;
  for (const auto& [kind, level, leaguePoints, isLegendary, advice] : cases) {
    const auto hero = std::make_shared<HeroData>(maren, 60, level);
    hero->Item = ItemScript::GET(marensLegendaryItem);
    hero->ModID.fill(legendaryMod);
    if (!isLegendary) hero->ModID.back() = 0;
    UserRecord::Instance()->LeagueWP = leaguePoints;
    const auto lost = record(false);
    lost->kind = kind;
    screen().LuluAdvice->InitUI(lost, {hero});
    EXPECT_EQ(screen().LuluAdvice->adviceKind, advice) << kind << " " << level;
  }
}

TEST_F(ResultPagesTest, AdviceButtonOpensAdvicePage) {
  endABattle({});
  open(record(false));
  EXPECT_NE(press("toGuideButton"), "") << "its page is open";
  for (const char* button : {"ToUnitButton", "toGuideButton"}) go(button);
  EXPECT_TRUE(isShown("RecommendRankTechUpgrade") && !isShown("unitPanel"));

  const auto lost = record(false);
  lost->kind = GameMaster::CONQUEST;
  open(lost);
  EXPECT_FALSE(isShown("PartyGain"));
  go("ToUnitButton");
  EXPECT_TRUE(isShown("PartyGain") && isShown("toGuideButton"));

  lost->kind = GameMaster::FRIENDLY;
  open(lost);
  EXPECT_TRUE(isShown("GoBookButton") && !isShown("toGuideButton"));
}

TEST_F(ResultPagesTest, MostSuitableModsFillWeakestSlots) {
  logIn();
  const int attack = firstMod(UIDefine::RARE, BuffScript::ATTACK), speed = firstMod(UIDefine::RARE, BuffScript::SPEED);
  const int plainAttack = firstMod(UIDefine::NONE, BuffScript::ATTACK);
  const int unsuitable = firstMod(UIDefine::LEGENDARY, BuffScript::DEFENCE);
  UserData::Instance()->IncResouce(
      RecordTypes::Place::None,
      Goods().AddMod({unsuitable, speed, attack, superMod}).AddItem({marensRareItem, marensLegendaryItem}), "");
  const auto attacker = std::ranges::find_if(
      HeroData::GET_HERO_DATAS(), [](const auto& hero) { return hero->UNIT_SCRIPT->feature == Unit::FEATURE::ATTACK; });
  using Slots = std::map<int, int>;
  const auto modsFor = [&](int tech, std::array<int, HeroData::MOD_MAX> worn) {
    HeroData hero((*attacker)->ID(), 1, tech);
    hero.ModID = worn;
    Slots slots;
    for (const Equipping& mod : ResultUIAutoEquip::GetRecommendMods(hero)) slots[mod.slot] = mod.id;
    return slots;
  };
  EXPECT_EQ(modsFor(10, {101}), (Slots{{1, attack}, {0, speed}}));
  EXPECT_EQ(modsFor(10, {plainAttack, plainAttack}), (Slots{{0, attack}})) << "a faster hero would be a weaker one";
  EXPECT_EQ(modsFor(9, {}), (Slots{{0, attack}}));
  EXPECT_EQ(modsFor(25, {legendaryMod, rareMod, 0}), (Slots{{2, attack}}));

  HeroData hero(maren, 1, 1);
  EXPECT_EQ(ResultUIAutoEquip::GetRecommendItem(hero)->ID, marensLegendaryItem);
  hero.Item = ItemScript::GET(marensLegendaryItem);
  EXPECT_FALSE(ResultUIAutoEquip::GetRecommendItem(hero));
}

TEST_F(ResultPagesTest, NextAdviceKeepsWhatWasGiven) {
  logIn();
  UserData& user = *UserData::Instance();
  const auto& heroes = HeroData::GET_HERO_DATAS();
  const auto anyMod = [] {
    return ModScript::GET_LIST()[std::size_t(randomInt(0, int(ModScript::GET_LIST().size())))]->ID;
  };
  for (int bag = 0; bag < 300; ++bag) {
    for (const auto& [id, count] : user.GetAllMods()) user.DecMod(id, count);
    Goods goods;
    for (int mods = randomInt(1, 15); mods > 0; --mods) goods.AddMod(anyMod());
    user.IncResouce(RecordTypes::Place::None, goods, "");
    HeroData hero(heroes[std::size_t(bag) % heroes.size()]->ID(), 1, randomInt(0, 50));
    for (int& worn : hero.ModID) worn = randomInt(0, 2) == 0 ? anyMod() : 0;

    std::set<int> given;  // slots
    std::vector<Equipping> advice;
    do {
      advice = ResultUIAutoEquip::GetRecommendMods(hero);
      for (const Equipping& mod : advice) {
        EXPECT_TRUE(given.insert(mod.slot).second) << "an advised mod is lost again: " << bag;
        hero.ModID.at(std::size_t(mod.slot)) = mod.id;
        user.DecMod(mod.id, 1);
      }
    } while (!advice.empty());
  }
}

TEST_F(ResultPagesTest, AutoEquipListsOnlyAcceptedChanges) {
  endABattle(prepared::heroesAt(20, 10) +
             prepared::owning(Goods().AddMod({rareMod, legendaryMod}).AddItem(marensRareItem)));
  open(record(false));
  go("AutoEquipButton");
  go("toGuideButton");
  go("AutoEquipButton");
  go("Improve0");
  EXPECT_TRUE(isShown("Stats/Attack/Arrow/Up") && !isShown("Arrow/Down"));
  loseMod(legendaryMod);
  ASSERT_EQ(press("StartAutoEquipButton"), "");
  app->frame();
  EXPECT_NE(press("toGuideButton"), "") << "the result would name another hero";
  wait(1.5f);
  EXPECT_NE(takeBoxText(), "");

  const ResultUIAutoEquip& page = *screen().LuluAdvice->autoEquipUI;
  EXPECT_EQ(page.CurrentItemName->text(), ItemScript::GET(marensRareItem)->GetNameWithColor());
  EXPECT_EQ(page.ModResultContent->childCount(), 1);
  EXPECT_EQ(textAt("ModResultContent"), ModScript::GET(rareMod)->GetNameWithColor());
  go("ToUnitButton");
  EXPECT_TRUE(isShown("unitPanel") && !isShown("ResultPanel"));
}

}  // namespace
