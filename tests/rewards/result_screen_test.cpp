#include "battle/battle_test.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/numbers/stage_unit_status.h"
#include "community/chat/chatting_popup_manager.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup_message.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/device/input.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/inspect.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "lobby/alarms/popup_alarm.h"
#include "modes/war_island/defence/defence_manager.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

constexpr int plainMod = 101, rareMod = 201, superMod = 401, marensRareItem = 101;
constexpr float revealTime = 2.5f;  // seconds, enough for all slots

using Lines = std::vector<std::string>;
using Record = ResultUIManager::Record;

// Shows results of battles of any mode, on top of a world stage that has just begun.
struct ResultScreenTest : BattleTest {
  void SetUp() override { endABattle(); }
  void endABattle() {
    loadStage(2, 1);
    controller().isOver = true;
    UserData::Instance()->StandardTime = Date::utcNow() + std::chrono::days(1);
  }

  static ResultUIManager& screen() { return *hub().ResultUIManager; }
  static StageUnitStatus& hero(std::size_t slot) {
    return *factory().HeroManager->heros.at(slot)->get<StageUnitStatus>();
  }

  Record battle(GameMaster::SceneType kind, ResultUIData record) {
    master->LoadedScene = record.kind = kind;
    return std::make_shared<ResultUIData>(record);
  }
  Record round(int mod) {
    return battle(GameMaster::WARISLAND_DEFENCE,
                  won([mod](ResultUIData& it) { it.exp = 2, it.gold = 100, it.ball = 1, it.mod_id = mod; }));
  }
  static ResultUIData won(const std::function<void(ResultUIData&)>& fill = {}) {
    ResultUIData record;
    record.isWin = true;
    if (fill) fill(record);
    return record;
  }
  static void allTheLeagueGives(ResultUIData& record) {
    record.exp = 3, record.gold = 12500, record.ball = 3, record.mod_id = rareMod, record.item_id = marensRareItem;
    record.AddPoint(123456, 1200);
    record.AddLeague(15, 95, 42);
    record.AddBoxPoint(1);
    record.AddLeagueWinPoint(80, 95);
  }

  void open(const Record& record) {
    screen().ResultOn(record, 0);
    app->runFor(revealTime);
  }
  void pressBackKey() {
    input().feedKeyDown(Key::Escape);
    input().feedKeyUp(Key::Escape);
    app->frames(3);
  }

  // Returns e.g. "RewardGold 120" for each visible slot.
  static Lines slots() {
    Lines shown;
    for (const auto& slot : screen().RewardsPanel->children()) {
      if (!slot->activeInTree()) continue;
      const std::string& text = slot->find("Text")->get<Text>()->text();
      shown.push_back(slot->name + (text.empty() ? "" : " " + text));
    }
    return shown;
  }
  static Lines textsIn(const GameObject& part) {
    Lines texts;
    for (const Ref<Text>& text : part->getAllInChildren<Text>()) texts.push_back(text->text());
    return texts;
  }
  static std::string startLabel() { return textsIn(&screen().startButton->object()).at(0); }
};

}  // namespace

TEST_F(ResultScreenTest, HeroesShowDeedsAndBadges) {
  hero(1).dmgStat->commonGiveDamage = 700.6f;
  hero(1).dmgStat->skillGiveDamage = 500.6f;
  hero(2).dmgStat->skillGetDamage = 80;
  hero(2).dmgStat->skillUseCount = 4;
  destroy(factory().HeroManager->heros[0]);
  open(battle(GameMaster::STAGE, won()));

  EXPECT_TRUE(screen().StatusValue[1]->text().starts_with("1,201\n0\n0\n"));
  EXPECT_EQ(textsIn(screen().bestContainers[1]), Lines{"Best attack"});
  EXPECT_EQ(textsIn(screen().bestContainers[2]), (Lines{"Most skills", "Took the most"}));
  EXPECT_EQ(screen().StatusValue[0]->text(), "0\n0\n0\n0\n0");
  EXPECT_FALSE(screen().unitImages[0]->isEnabled());
  EXPECT_EQ(textsIn(screen().bestContainers[0]), (Lines{"Best dodger", "Best aim"})) << "where nobody scored";
  EXPECT_EQ(screen().GetHeroDataList().size(), 4u);
  EXPECT_FALSE(hub().BattleUI->active());
  EXPECT_EQ(log.all(), "");
}

TEST_F(ResultScreenTest, NoticeLeavesHeroesAndTitleVisible) {
  open(battle(GameMaster::LEAGUE, won(allTheLeagueGives)));
  const Ref<PopupAlarm> notice = PopupAlarm::SHOW({}, "Mission done: A Good Exchange of Things", "Collect", true, {});
  app->runFor(0.5f);
  const auto corners = notice->object().rectangle()->corners();
  EXPECT_GT(corners[0].y, screen().unitPanel->rectangle()->corners()[1].y);
  EXPECT_LT(corners[2].x, screen().resultWord->rectangle().corners()[0].x);
}

TEST_F(ResultScreenTest, PressMeantForChatIsIgnored) {
  ChattingPopupManager::Instance()->ReloadChattingPanel();
  ChattingPopupManager::Instance()->OnChattingPanel();
  app->runFor(0.5f);
  screen().ResultOn(battle(GameMaster::STAGE, won()), 0);
  EXPECT_TRUE(IgnoreClicks::isOn());
  app->runFor(1.1f);
  EXPECT_FALSE(IgnoreClicks::isOn());
}

TEST_F(ResultScreenTest, WorldRewardsAppearInTurn) {
  screen().ResultOn(battle(GameMaster::STAGE, won([](ResultUIData& it) {
                             it.gold = 120, it.spray_id = 1, it.mod_id = plainMod, it.item_id = 9999;
                           })),
                    0);
  app->runFor(0.45f);
  EXPECT_EQ(slots(), Lines{"RewardSync -"});
  app->runFor(revealTime);
  EXPECT_EQ(slots(), (Lines{"RewardSync -", "RewardGold 120", "RewardSpray x 1", "RewardMod"}));
  for (const GameObject& mark : screen().RewardModEffects) EXPECT_FALSE(mark->active());
  EXPECT_EQ(startLabel(), "Keep fighting");

  screen().OnClickReward(ResultUIManager::Reward::Point);
  EXPECT_TRUE(screen().RewardsPanel->active()) << "only challenges have a ranking";
  EXPECT_EQ(press("RewardSync"), "");
  EXPECT_EQ(slots(), Lines{});
  pressBackKey();
  EXPECT_EQ(slots().size(), 4u);
  EXPECT_EQ(master->LoadedScene, GameMaster::STAGE) << "the key closed the detail, and no more";
  EXPECT_EQ(log.all(), "");
}

TEST_F(ResultScreenTest, ChallengeShowsScoreAndBoss) {
  master->IsChallenge = true;
  screen().SetBossPrefabName("erratum");
  open(battle(GameMaster::STAGE, won([](ResultUIData& it) { it.AddPoint(4200, 7); })));
  EXPECT_EQ(slots().back(), "RewardPoint 4,200 pts\nNo. 7");
  EXPECT_EQ(startLabel(), "Fight again");
  EXPECT_EQ(screen().startButtonFaceImage->sprite(), HeroFace::GET_FACE_SPRITE("erratum"));
  EXPECT_FALSE(screen().startButtonIconImage->object().active());
}

TEST_F(ResultScreenTest, LeagueRewardsGradeAndCountdownAppearInTurn) {
  const auto mission = *std::ranges::find(MissionScript::GET_LIST(), MissionScript::LEAGUE, &MissionScript::Kind);
  UserRecord::Instance()->UpdateMission(mission->ID, 0, 0, 0, 0, 0, 0, 0);
  UserRecord::Instance()->SetDailyLeague(mission->Goal, 0);
  master->IncRetry(LineupManager::LEAGUE);
  screen().ResultOn(battle(GameMaster::LEAGUE, won(allTheLeagueGives)), 0);
  ASSERT_TRUE(playUntil([] { return screen().GradePanel->active(); }, 5));
  EXPECT_EQ(slots(), (Lines{"RewardSync 3", "RewardGold 12,500", "RewardBall x 3", "RewardMod", "RewardItem",
                            "RewardPoint 123,456 pts\nNo. 999+", "RewardRank 15 pts\nNo. 42", "RewardBoxPoint x1"}));
  EXPECT_TRUE(screen().RewardModEffects[0]->active() && screen().RewardItemEffects[0]->active());
  EXPECT_EQ(screen().BeforeGrade->sprite(), Resources::Load<Sprite>("league/league_grade_d"));
  EXPECT_EQ(screen().Grade->sprite(), Resources::Load<Sprite>("league/league_grade_c"));

  app->runFor(3.7f);
  EXPECT_EQ(screen().autoRetryText->text(), "");
  app->runFor(0.3f);
  EXPECT_FALSE(screen().GradePanel->active());
  EXPECT_EQ(screen().autoRetryText->text(), "Next battle in 3 s · 1 to go");
  EXPECT_TRUE(findFirst<PopupAlarm>()) << "a mission is completed";
  EXPECT_EQ(log.all(), "");
}

TEST_F(ResultScreenTest, TutorialPressAlwaysCounts) {
  TutorialManager::Instance()->isPause = true;
  open(battle(GameMaster::LEAGUE, won()));
  EXPECT_EQ(screen().Grade->sprite(), Resources::Load<Sprite>("league/league_grade_e"));
  EXPECT_FALSE(screen().BeforeGrade->object().active());
  EXPECT_TRUE(screen().TutorialMask->active());

  master->LastClickTime = 1e9;
  screen().ReturnMain();
  app->frames(2);
  EXPECT_EQ(master->LoadedScene, GameMaster::UIFLOW);
}

TEST_F(ResultScreenTest, ButtonsWorkAgainAfterTutorial) {
  TutorialManager::Instance()->isPause = true;
  open(battle(GameMaster::STAGE, won()));
  EXPECT_NE(press("homeButton"), "");
  TutorialManager::Instance()->isPause = false;
  app->frames(1);
  EXPECT_EQ(press("homeButton"), "");
}

TEST_F(ResultScreenTest, DefenceSumsRoundsAndCountsMods) {
  const ResultUIManager::Records rounds{round(rareMod), round(superMod), round(rareMod), round(rareMod), round(0)};
  DefenceManager::Instance()->lastClearRound = 4;
  screen().ResultOn(rounds, false);
  app->runFor(revealTime);
  EXPECT_EQ(screen().resultImage->sprite(), screen().completeSprite);
  EXPECT_TRUE(screen().resultTitle->text().starts_with("Defence · Round 4\nTime: "));
  EXPECT_EQ(slots(), (Lines{"RewardSync 10", "RewardGold 500", "RewardBall x 5", "RewardModRare 3", "RewardModSuper 1",
                            "RewardPoint 0 pts\nNo. 0"}));

  screen().RemoveRewardAfterEquip(0, superMod);
  EXPECT_FALSE(screen().RewardModSuper->active());
  UserData::Instance()->IncMod(rareMod, 1);
  screen().RemoveRewardAfterEquip(0, std::vector{rareMod});
  EXPECT_EQ(slots().at(3), "RewardModRare 1");
  EXPECT_EQ(rounds[3]->mod_id, rareMod) << "the earlier rounds give theirs first";
}

TEST_F(ResultScreenTest, DefenceWithoutRoundsStillHasAdvice) {
  master->LoadedScene = GameMaster::WARISLAND_DEFENCE;
  screen().ResultOn(ResultUIManager::Records(), false);
  app->runFor(revealTime);
  EXPECT_EQ(slots(), Lines{"RewardSync -"});

  EXPECT_EQ(press("toGuideButton"), "");
  EXPECT_TRUE(screen().DefeatPanel->active() && !screen().unitPanel->active() && slots().empty());
  EXPECT_EQ(press("ToUnitButton"), "");
  EXPECT_TRUE(!screen().DefeatPanel->active() && screen().unitPanel->active() && !slots().empty());

  UserRecord::Instance()->UpdateFellowshipDefencePlay(islandPlaysADay);
  app->runFor(1);
  EXPECT_EQ(press("startButton"), "");
  EXPECT_EQ(findFirst<PopupMessage>()->Desc->text(), Lang::MSG("DONT_FELLOWSHIP"));
  app->runFor(1);
  EXPECT_TRUE(master->isLoadingComplete);
  EXPECT_EQ(log.all(), "");
}

TEST_F(ResultScreenTest, EquippedRewardLeavesWithLastCopy) {
  const Record record = battle(
      GameMaster::STAGE, won([](ResultUIData& it) { it.exp = 3, it.mod_id = rareMod, it.item_id = marensRareItem; }));
  open(record);
  UserData::Instance()->IncItem(marensRareItem, 1);
  UserData::Instance()->IncMod(rareMod, 1);
  screen().RemoveRewardAfterEquip(0, std::vector{rareMod});
  EXPECT_EQ(slots(), (Lines{"RewardSync 3", "RewardMod", "RewardItem"}));
  UserData::Instance()->DecMod(rareMod, 1);
  screen().RemoveRewardAfterEquip(marensRareItem, std::vector{plainMod, rareMod});
  EXPECT_EQ(slots(), (Lines{"RewardSync 3", "RewardItem"}));
  screen().RemoveRewardAfterEquip(marensRareItem, 0);
  EXPECT_EQ(slots(), Lines{"RewardSync 3"});
  EXPECT_EQ(record->mod_id + record->item_id, 0);
}

TEST_F(ResultScreenTest, ShortcutEndsCountdown) {
  master->IncRetry(LineupManager::WORLD);
  screen().ResultOn(battle(GameMaster::STAGE, {}), 0);
  app->runFor(2.8f);
  EXPECT_NE(press("startButton"), "");
  EXPECT_EQ(press("GoHeroButton"), "");
  EXPECT_EQ(screen().autoRetryText->text(), "");
  app->runFor(0.6f);
  EXPECT_EQ(master->LoadedScene, GameMaster::UIFLOW);
  EXPECT_FALSE(master->IsAutoPlaying());
  EXPECT_EQ(log.all(), "");
}

TEST_F(ResultScreenTest, StoppedRunAllowsNextBattle) {
  master->IncRetry(LineupManager::WORLD);
  screen().ResultOn(battle(GameMaster::STAGE, {}), 0);
  screen().StopAutoRetry();  // as after a defence was left by the menu
  app->runFor(4);
  EXPECT_TRUE(master->isLoadingComplete);
  EXPECT_EQ(press("startButton"), "");
}

TEST_F(ResultScreenTest, FullestScreensFitInAllLanguages) {
  for (const Lang::Language language : Lang::langValues) {
    SettingManager::Instance()->settingData.local = language;
    UIDataManager::Instance()->Init();
    for (const bool isWin : {true, false}) {
      endABattle();
      hero(0).dmgStat->skillGiveDamage = 1234567;
      ResultUIData record = won(allTheLeagueGives);
      record.isWin = isWin;
      record.isGradeUp = false;
      master->IncRetry(LineupManager::LEAGUE);
      open(battle(GameMaster::LEAGUE, record));
      picture("result_" + std::to_string(language) + (isWin ? "_won" : "_lost"));
      EXPECT_EQ(faultsInSight(), Lines{}) << language;
    }
  }
}
