// From the knockdown of a boss to the end of the chain attack on it: as a cut-scene and in the short form.
#include "battle/chain/chain_attack_manager.h"
#include "battle/chain/chain_attack_result_ui.h"
#include "battle/chain/cinema_play.h"
#include "battle/commands/skill_commands.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/hud/battle_slot.h"
#include "battle/hud/setting_panel.h"
#include "battle/story/event_scene_handler.h"
#include "core/base/setting_manager.h"
#include "core/ui/layer_canvas.h"
#include "core/ui/popup.h"
#include "data/tables/buff_kind.h"
#include "engine/base/format.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"
#include "fight_test.h"
#include "shown_number.h"
#include "tutorial/talk_event.h"

using namespace engine;

namespace {

constexpr int fullHp = 100000, quillId = 9, stunBuff = 101;

struct ChainAttackTest : FightTest {
  void gather(const std::vector<int>& ids, bool hasCutScene) {
    std::vector<int> set = ids;
    set.resize(3);
    LineupManager::Instance()->SetChainAttack(LineupManager::WORLD, format("{0},{1},{2}", set[0], set[1], set[2]));
    for (const int id : ids) party.push_back(place(id, BLUE, {9, 0, 5 + 2 * float(party.size())}, NO_AI, 30));
    boss = dummy({12, 0, 7}, RED, ERRATUM);
    SettingManager::Instance()->settingData.chainSkill = hasCutScene;
    chains().InitChainAttack(LineupManager::WORLD, LineupManager::ENEMY::MAX);
    chains().isBlueAutoUse = false;
    app->runFor(3);
  }
  void knockDown() {
    actions(boss).SendKnockDown(party[0], 0);
    app->runFor(0.8f);
  }
  void waitReal(float seconds) {
    app->runUntil([] { return false; }, seconds);
  }
  // Waits until the battle has its usual speed again, and saves pictures meanwhile.
  void watch(const std::string& name) {
    for (int shot = 0; shot < 80 && gameClock().timeScale < 1; ++shot) {
      EXPECT_EQ(status(boss).GetCurrentHP(), fullHp) << "the hits wait for the end";
      picture(format("{0}_{1:00}", name, shot));
      app->runUntil([] { return gameClock().timeScale == 1; }, 0.25f);
    }
    ASSERT_EQ(gameClock().timeScale, 1);
  }
  static int damageOnCards() {
    int sum = 0;
    const ChainAttackResultUI& panel = *hub().battleManager->chainAttackResultUI;
    for (const Ref<Text>& label : panel.damageText)
      if (label->object().activeInTree()) sum += shownNumber(label->text().substr(label->text().find('>') + 1));
    return sum;
  }

  static ChainAttackManager& chains() { return *hub().chainAttackManager; }
  static Button& button() { return *hub().battleManager->battleSlot[0]->chainButton; }

  Units party;
  GameObject boss;
};

struct ChainCutSceneTest : ChainAttackTest, testing::WithParamInterface<std::vector<int>> {};

TEST_P(ChainCutSceneTest, HitsLandOnceAndUnitsReturn) {
  gather(GetParam(), true);
  EXPECT_FALSE(button().isUsable());
  knockDown();
  picture("chain_button");
  const Vec3 bossPlace = boss->position(), bossSize = boss->localScale(), heroPlace = party[0]->position();
  const GameObject field = boss->parent();
  ASSERT_EQ(press(button().object()), "");
  watch(format("chain{0}", int(party.size())));

  EXPECT_GT(damageOnCards(), 0);
  EXPECT_EQ(status(boss).GetCurrentHP(), fullHp - damageOnCards());
  EXPECT_LT(distance(boss->position(), bossPlace), 0.05f);
  EXPECT_LT(distance(party[0]->position(), heroPlace), 0.05f);
  EXPECT_EQ(boss->localScale(), bossSize);
  EXPECT_EQ(boss->parent(), field);
  EXPECT_FALSE(ai(party[0]).isChainAttackDirection);
  EXPECT_TRUE(factory().CameraManager->mainCameraObject->active());
  for (int i = 0; i < 3; ++i) {
    app->frame();
    EXPECT_TRUE(actions(boss).aniDown->enabled) << "it goes on lying as the battle gets its pace back";
  }
  waitReal(0.7f);
  picture("chain_after");

  app->runFor(10);
  EXPECT_TRUE(chains().isPlayingChainAttack) << "nobody begins another at once";
  ASSERT_TRUE(playUntil([] { return !chains().isPlayingChainAttack; }, 5));
  EXPECT_FALSE(actions(boss).isKnocked());
  EXPECT_EQ(damageOnCards(), 0) << "the cards have gone";
  knockDown();
  EXPECT_FALSE(button().isUsable()) << "once in a battle";
}
INSTANTIATE_TEST_SUITE_P(Attackers, ChainCutSceneTest,
                         testing::Values(std::vector{1, 5, quillId}, std::vector{6, 2}, std::vector{10}));

TEST_F(ChainAttackTest, ShortFormStartsAutomatically) {
  gather({marenId, thessaId, quillId}, false);
  chains().isBlueAutoUse = true;
  party[1]->setPosition({-3, 0, 7});
  actions(boss).SendKnockDown(party[0], 0);
  ASSERT_TRUE(playUntil([] { return chains().isPlayingChainAttack; }, 1));
  watch("chain_short");
  waitReal(0.3f);
  picture("chain_short_break");
  waitReal(1);
  picture("chain_short_cards");
  EXPECT_GT(damageOnCards(), 0);
  EXPECT_EQ(status(boss).GetCurrentHP(), fullHp - damageOnCards());
  EXPECT_LT(ai(boss).buffHandler->getBuffValue(Unit::BUFF_KIND::BUFF_RATE_MOVE_SPEED), 0) << "slowed from afar";
  EXPECT_TRUE(playUntil([] { return !chains().isPlayingChainAttack; }, 3));
}

TEST_F(ChainAttackTest, HinderedAttackerBlocksChainAttack) {
  gather({marenId, thessaId}, true);
  knockDown();
  EXPECT_TRUE(button().isUsable());
  ai(party[1]).buffHandler->addActiveBuff(stunBuff, boss);
  app->frames(2);
  EXPECT_FALSE(button().isUsable());
  chains().ClickChainAttack();
  EXPECT_FALSE(chains().isPlayingChainAttack);
}

TEST_F(ChainAttackTest, PauseBlocksChainAttack) {
  gather({marenId}, true);
  knockDown();
  hub().gameTimeManager->SetTimeType(GameTimeManager::PAUSE, true);
  chains().isBlueAutoUse = true;
  chains().ClickChainAttack();
  app->frames(10);
  EXPECT_FALSE(chains().isPlayingChainAttack);
  EXPECT_EQ(gameClock().timeScale, 0);
  hub().gameTimeManager->SetTimeType(GameTimeManager::PAUSE, false);
  EXPECT_TRUE(playUntil([] { return chains().isPlayingChainAttack; }, 1));
}

TEST_F(ChainAttackTest, PauseDuringCutSceneWaitsForItsEnd) {
  gather({marenId}, true);
  knockDown();
  setTargetFrameRate(200);
  hub().battleManager->ClickPauseButton();
  app->frames(79);  // the next frame would pause the battle
  chains().ClickChainAttack();
  waitReal(1);
  setTargetFrameRate(30);
  waitReal(15);
  EXPECT_LT(status(boss).GetCurrentHP(), fullHp);
  EXPECT_EQ(gameClock().timeScale, 0);
}

TEST_F(ChainAttackTest, CutSceneHidesOpenOptions) {
  gather({marenId}, true);
  const Ref<LayerCanvas> menu = hub().popupCanvas->get<LayerCanvas>();
  ASSERT_EQ(press("BattleMenu/Right/Setup"), "");
  knockDown();
  EXPECT_FALSE(menu->isHidden());
  chains().ClickChainAttack();
  waitReal(0.2f);
  ASSERT_EQ(gameClock().timeScale, 0);
  PopupManager::Instance()->ClosePopup();
  EXPECT_EQ(gameClock().timeScale, 0) << "the back key doesn't press what is hidden";
  waitReal(2.8f);
  picture("chain_over_options");
  EXPECT_TRUE(menu->isHidden());
  input().feedPointerDown({5, 5});
  input().feedPointerUp({5, 5});
  app->runUntil([] { return gameClock().timeScale == 1; }, 20);
  waitReal(0.7f);
  EXPECT_FALSE(menu->isHidden());
  EXPECT_TRUE(findFirst<SettingPanel>()) << "nor does a tap close it";
}

TEST_F(ChainAttackTest, TalkWaitsForCutSceneAndReplacesCards) {
  gather({marenId}, true);
  knockDown();
  hub().stageEvent->Play(StageEventScript::GET(5000));
  chains().ClickChainAttack();
  waitReal(1);
  const Ref<LayerCanvas> talk = findFirst<TalkEvent>()->object().get<LayerCanvas>();
  EXPECT_TRUE(talk->isHidden());
  app->runUntil([] { return gameClock().timeScale == 1; }, 20);
  EXPECT_GT(damageOnCards(), 0);
  waitReal(0.5f);
  EXPECT_FALSE(talk->isHidden());
  EXPECT_EQ(damageOnCards(), 0);
}

TEST_F(ChainAttackTest, TargetGetsUpThoughResultWasSkipped) {
  gather({marenId}, true);
  std::erase_if(chains().cinemaPlay->PlayDataList,
                [](const auto& entry) { return entry.playType == CinemaPlay::PlayType::Result_UI; });
  knockDown();
  chains().ClickChainAttack();
  ASSERT_EQ(gameClock().timeScale, 0);
  EXPECT_TRUE(playUntil([&] { return !actions(boss).isKnocked(); }, 15));
}

TEST_F(ChainAttackTest, CameraFollowsAgainAfterBrokenPart) {
  CameraManager& rig = *factory().CameraManager;
  rig.AddSpecialCameraInPoints({5, 0, 4});
  gather({marenId}, true);
  knockDown();
  rig.StartPartsDieCameraAnimation(boss);
  chains().ClickChainAttack();
  ASSERT_TRUE(playUntil([] { return !chains().isPlayingChainAttack; }, 30));

  const float close = rig.mainCamera->fieldOfView;
  rig.AddSpecialCameraInPoints({20, 0, 12});
  app->runFor(1);
  EXPECT_GT(rig.mainCamera->fieldOfView, close + 1);
}

TEST_F(ChainAttackTest, StoryAttackDoesntUseUpPlayersOwn) {
  gather({marenId}, false);
  const GameObject guest = place(tobinId, BLUE, {8, 0, 9}, NO_AI, 30);
  chains().commandPlayChainAttack({.first = {guest}, .target = {boss}, .isForced = true});
  waitReal(1);
  EXPECT_EQ(chains().cinemaPlay->GetActor(1), guest);
  ASSERT_TRUE(playUntil([] { return !chains().isPlayingChainAttack; }, 30));
  EXPECT_LT(status(boss).GetCurrentHP(), fullHp);
  knockDown();
  EXPECT_TRUE(button().isUsable());
}

TEST_F(ChainAttackTest, HiddenBattleScreenFreesPictures) {
  gather({marenId}, true);
  const Ref<CinemaPlay> cinema = chains().cinemaPlay;
  ASSERT_TRUE(cinema);
  chains().object().setActive(false);
  app->runFor(0.1f);
  EXPECT_FALSE(cinema);
}

TEST_F(ChainAttackTest, CommandWithoutUnitsIsIgnored) {
  gather({marenId}, true);
  chains().commandPlayChainAttack({.first = {party[0]}});
  EXPECT_FALSE(chains().isPlayingChainAttack);
  knockDown();
  EXPECT_TRUE(button().isUsable());
}

}  // namespace
