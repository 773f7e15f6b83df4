#include "battle/chain/chain_attack_controller.h"
#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/inspect.h"
#include "heroes/hero/hero_3d_viewer.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero_face.h"
#include "heroes/hero_list_for_panel.h"
#include "heroes/hero_prt.h"
#include "heroes/lineup/hero_lineup_panel.h"
#include "heroes/lineup/lineup_view.h"
#include "modes/world_map_test.h"

using namespace engine;
using Ids = std::vector<int>;

struct LineupViewTest : WorldMapTest {
  // The player owns the heroes 1 to 5, and Quill, who has the highest rank.
  void openWith(const Ids& lineup, int rank = 3) {
    open(0, [&](PlayerState& account) {
      account.exp = 10;
      account.hero_info.clear();
      for (const int id : {1, 2, 3, 4, 5, 9}) account.hero_info.push_back({.id = id, .r = id == 9 ? rank + 5 : rank});
      for (int kind = 0; kind < LineupManager::MAX; ++kind) account.lineup(LineupManager::KIND(kind)) = lineup;
    });
    go("LineupButton");
  }
  void put(const std::string& hero) {
    HttpAgent::TIME_CHECK_CLEAR();  // the test presses faster than a player
    if (list().SelectedHeroFace->object().name != hero) go("Content/" + hero, 0);
    go("Content/" + hero);
  }

  static LineupView& view() { return *findFirst<LineupView>(); }
  static HeroListForPanel& list() { return *view().HeroList; }
  static Ids listed() {
    Ids ids;
    for (const auto& face : list().object().getAllInChildren<HeroFace>(SceneObject::Search::ActiveOnly))
      ids.push_back(face->heroData()->ID());
    return ids;
  }
  static Ids lineup() {
    Ids ids;
    for (const auto& hero : LineupManager::Instance()->GetLineup(LineupManager::WORLD, false))
      ids.push_back(hero ? hero->ID() : 0);
    return ids;
  }
  static bool shows(const GameObject& row, int child, const std::string& face) {
    return row->child(child)->get<Image>()->sprite() == HeroFace::GET_FACE_SPRITE(face);
  }
};

TEST_F(LineupViewTest, HeroesAreReplacedAndSwapped) {
  openWith({1, 2, 3, 4, 5});
  EXPECT_FALSE(view().BattleStartButton->isUsable()) << "no stage is selected";
  EXPECT_EQ(faultsInSight(), std::vector<std::string>());
  put("quill");
  EXPECT_EQ(lineup(), (Ids{9, 2, 3, 4, 5}));
  go("Infos/Slot4");
  go("Infos/Slot4");
  put("tobin");
  EXPECT_EQ(lineup(), (Ids{9, 5, 3, 4, 2}));

  go("BackButton", 1);
  EXPECT_TRUE(shows(startPanel().LineupButton, 4, "quill"));
  logIn();
  EXPECT_EQ(lineup(), (Ids{9, 5, 3, 4, 2}));
  EXPECT_EQ(log.all(), "");
}

TEST_F(LineupViewTest, OtherLineupShowsCurrentHero) {
  openWith({1, 2, 3, 4, 5});
  go("BackButton", 1);
  HeroData::GET(1)->Rank = 17;
  UIViewManager::Instance()->PushView(View::lineup, LineupView::BuildInitData(LineupManager::LEAGUE));
  wait();
  EXPECT_EQ(view().HeroViewer->RankText->text(), "17");
}

TEST_F(LineupViewTest, LostHeroIsNotShown) {
  openWith({1, 2, 3, 4, 5});
  go("Content/quill");
  ASSERT_EQ(view().HeroViewer->LastUpdateHeroData->ID(), 9);
  go("BackButton", 1);
  HeroData::GET(9)->IsOwn = false;
  go("LineupButton");
  EXPECT_EQ(view().HeroViewer->LastUpdateHeroData->ID(), 1);
}

TEST_F(LineupViewTest, UpgradeOpensViewedHero) {
  openWith({1, 2, 3, 4, 5});
  go("Upgrade", 1);
  EXPECT_FALSE(isShown("Content/quill"));
  go("BackButton", 1);
  go("Content/quill");
  go("Upgrade", 1);
  EXPECT_EQ(findFirst<HeroBookView>()->LastUpdateHeroData->ID(), 9);
  look("outside-the-line-up");
  go("BackButton", 1);
  EXPECT_EQ(view().HeroViewer->LastUpdateHeroData->ID(), 9) << "for whom a place can be chosen now";
}

TEST_F(LineupViewTest, TriedSkinIsRemovedOnReturn) {
  openWith({1, 2, 3, 4, 5});
  go("Upgrade", 1);
  go("UpgradePanel/Cancel");
  go("MenusPanel/Skin");
  go("Content/Skin4");
  EXPECT_EQ(HeroData::GET(1)->GetSkinID(), 4);
  go("BackButton", 1.5f);
  EXPECT_EQ(view().LineupPanel->object().find("Infos/Slot0")->get<HeroPRT>()->FaceImage->sprite(),
            HeroFace::GET_FACE_SPRITE("maren"));
}

TEST_F(LineupViewTest, EmptySlotsAreFilledInOrder) {
  openWith({1, 2, 0, 0, 0});
  put("maren");
  EXPECT_EQ(lineup(), (Ids{1, 2, 0, 0, 0}));
  put("quill");
  put("oda");
  EXPECT_EQ(lineup(), (Ids{1, 2, 9, 3, 0}));
}

TEST_F(LineupViewTest, FormationsOpenWithSync) {
  openWith({1, 2, 3, 4, 5});
  go("FormationButton");
  back();
  EXPECT_TRUE(isShown("Infos") && !isShown("FormationList")) << "the key closes the list alone";
  go("FormationButton");
  const auto opacity = [](int formation) {
    return view().LineupPanel->FormationList->child(formation)->get<CanvasGroup>()->alpha;
  };
  EXPECT_TRUE(opacity(1) == 1 && opacity(2) < 1);
  go("FormationList/Formation2");
  EXPECT_EQ(view().chainAttackController->notice->text(), "This formation opens at <color=#B85FF1FF>20%</color> sync.");
  go("FormationList/Formation1");
  EXPECT_EQ(stored().l_formation.at(LineupManager::WORLD), 1);
  EXPECT_TRUE(view().LineupPanel->FormationMini[1]->active());
  EXPECT_FALSE(view().LineupPanel->FormationList->active());
  EXPECT_EQ(view().chainAttackController->notice->text(), Lang::MSG("NO_CHAIN_ATTACK_ATTACKER"));
}

TEST_F(LineupViewTest, FormationPlanMatchesBattle) {
  openWith({1, 2, 3, 4, 5});
  go("FormationButton");
  look("formations");
  const GameObject plan = view().LineupPanel->FormationList->child(4)->find("Plan");
  const Vec2 places[] = {{0.5f, 5 / 6.f}, {1, 0.5f}, {0.5f, 0.5f}, {0, 0.5f}, {0.5f, 1 / 6.f}};
  for (int slot = 0; const Vec2& place : places)
    EXPECT_LT(distance(plan->child(slot++)->rectangle()->anchor()->middle(), place), 0.01f) << slot;
}

TEST_F(LineupViewTest, ListFiltersByRoleRaceAndLineup) {
  openWith({5, 0, 1, 0, 0});
  EXPECT_EQ(listed(), (Ids{9, 1, 2, 3, 4, 5}));
  HeroData::SET_EXPLORATION(0, 2, "9999999999", 1);
  go("ButtonFeature0");
  EXPECT_EQ(listed(), (Ids{9, 1, 3, 4, 5}));
  go("ButtonFeature4");
  EXPECT_EQ(listed(), Ids{5});
  EXPECT_FALSE(isShown("NoHero"));
  HeroData::SET_EXPLORATION(0, 5, "9999999999", 1);
  go("ButtonFeature4");
  EXPECT_TRUE(isShown("NoHero"));
  look("no-healer");
  list().OnClickDefault(int(Unit::RACE::HISTORY));
  EXPECT_EQ(listed(), (Ids{1, 2, 3, 4}));
  list().OnClickLineup(LineupManager::WORLD);
  EXPECT_EQ(listed(), (Ids{5, 1}));
}

TEST_F(LineupViewTest, StartPanelAcceptsAnyEnemyList) {
  open();
  const auto row = startPanel().EnemyLineupButton;
  startPanel().SetRestHeroForLeague("1,x,0,987654,2");
  EXPECT_TRUE(shows(row, 4, "maren") && shows(row, 3, "") && shows(row, 1, "") && shows(row, 0, "tobin"));
  startPanel().SetRestHeroForLeague("1,2,3,4");
  EXPECT_TRUE(shows(row, 4, ""));
  startPanel().SetEnemyClanFriendly({1, 2}, {1});
  EXPECT_TRUE(shows(row, 4, "maren_1") && shows(row, 3, "tobin") && shows(row, 2, ""));

  const auto models = HeroLineupController::GetWorldEnemys(*StageDataScript::GET(12));
  EXPECT_EQ(models, (std::vector<std::string>{"misprinter", "stopper", "spatter", "blot", ""}));
}

TEST_F(LineupViewTest, DailyLimitBlocksBattle) {
  open();
  startPanel().SetData(LineupManager::SUMMON);
  startPanel().SetStartButtonEnabled(true);
  UserRecord::Instance()->DailySummon = UserRecord::Instance()->DailySummonTotalMAX;
  go("BattleButton", 1.5f);
  EXPECT_EQ(takeBoxText(), Lang::MSG("DONT_FELLOWSHIP"));
}

TEST_F(LineupViewTest, ChainAttackLastsUntilHeroLeaves) {
  const auto chain = [] { return LineupManager::Instance()->GetChainAttack(LineupManager::WORLD); };
  openWith({1, 2, 3, 4, 5}, 30);
  EXPECT_EQ(chain(), "1,2,3") << "chosen at the login";
  go("ChainAttack");
  EXPECT_EQ(faultsInSight(), std::vector<std::string>());
  ChainAttackController& chooser = *view().chainAttackController;
  const auto rows =
      chooser.object().getAllInChildren<ChainAttackController::ChainAttackSet>(SceneObject::Search::ActiveOnly);
  HttpAgent::TIME_CHECK_CLEAR();
  ASSERT_EQ(press(rows.at(1)->object().find("Apply")), "");
  app->frames(3);
  EXPECT_EQ(chain(), "1,5,3");
  EXPECT_FALSE(chooser.object().active());
  EXPECT_EQ(chooser.notice->text(), "Chain attack: Maren, Thessa, Oda");

  go("Infos/Slot0");
  put("tobin");
  EXPECT_EQ(lineup(), (Ids{2, 1, 3, 4, 5}));
  EXPECT_EQ(stored().l_chain_attack.at(LineupManager::WORLD), "1,5,3");
  LineupManager::Instance()->SetChainAttack(LineupManager::WORLD, LineupManager::noChainAttack);
  logIn();
  EXPECT_EQ(chain(), "1,5,3") << "a new login keeps the choice";
  go("Infos/Slot2");
  put("quill");
  EXPECT_EQ(chain(), "1,2,9");
}

TEST_F(LineupViewTest, ChainAttacksNeedRank30WithoutGap) {
  openWith({1, 2, 3, 4, 9}, 29);
  const auto sets = [] {
    std::string all;
    const auto heroes = LineupManager::Instance()->GetLineup(LineupManager::WORLD, false);
    for (const auto& set : ChainAttackController::MakeChainAttackSetList(heroes)) {
      for (const auto& hero : set) all += hero ? std::to_string(hero->ID()) : "-";
      all += " ";
    }
    return all;
  };
  go("ChainAttack");
  EXPECT_TRUE(view().chainAttackController->noChainAttackSetDesc->activeInTree());
  HeroData::GET(1)->Rank = HeroData::GET(4)->Rank = 30;
  EXPECT_EQ(sets(), "1-- 4-- ") << "nobody finishes without a second";
  HeroData::GET(2)->Rank = 30;
  EXPECT_EQ(sets(), "129 429 12- 42- 1-- 4-- ");
  back();
  EXPECT_FALSE(view().chainAttackController->object().activeInTree());
  EXPECT_TRUE(isShown("lineup"));
}
