// Sends heroes to crystals by pressing buttons.
#include "battle/commands/life_commands.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/interaction/interaction_ui_manager.h"
#include "battle/loading/placement_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "core/base/mathfx.h"
#include "core/ui/layer_canvas.h"
#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/press.h"
#include "engine/ui/rectangle.h"
#include "engine/view/camera.h"
#include "fight_test.h"
#include "rules/raid_bosses.h"

using namespace engine;

namespace {

struct CrystalsTest : FightTest {
  static constexpr int crystalId = 9370, raidBossId = raidBoss::overdue;
  using Heroes = std::vector<GameObject>;

  Units raise(const std::vector<Vec3>& spots = {{8, 0, 11}, {14, 0, 11}, {8, 0, 5}, {14, 0, 5}}) {
    hub().SetInteractionManager();
    Units crystals;
    for (const Vec3& spot : spots)
      crystals.push_back(hub().placementmanager->InitInteraction(std::make_shared<HeroData>(crystalId, 1, 0), spot, 0));
    app->frames(3);
    hub().interactionManager->SetInteracionEffect();
    app->frames(3);
    return crystals;
  }
  static InteractionHandler& at(int slot) { return *hub().interactionManager->GetInteractionHandler(slot); }
  static Heroes workersAt(int slot) {
    Heroes heroes;
    for (const auto& worker : at(slot).GetAttackers()) heroes.push_back(worker->object());
    return heroes;
  }
  static bool isOpen() { return hub().interactionManager->IsInteractionMode(); }
  static int selected() { return hub().BattleUI->getInChildren<InteractionUIManager>()->selectedIndex; }
  static bool has(const GameObject& unit, int buff) {
    return ai(unit).buffHandler->getBuffExist(BuffScript::GET(buff)->Kind);
  }

  void go(const std::string& path, float seconds = 0.5f) {
    EXPECT_EQ(press(path), "");
    app->runFor(seconds);
  }
  void tap(const GameObject& unit) {
    const Vec2 pixel(factory().CameraManager->getMainCamera()->toScreen(unit->position() + axis::up * 0.7f));
    input().feedPointerDown(pixel);
    input().feedPointerUp(pixel);
    app->runFor(0.5f);
  }
};

TEST_F(CrystalsTest, HeroesCanBeSentMovedAndCalledBack) {
  const GameObject maren = place(marenId, BLUE, {10, 0, 8}), tobin = place(tobinId, BLUE, {9, 0, 8});
  const Units crystals = raise();
  for (const GameObject& crystal : crystals) setHp(crystal, 100000, 100000);
  tap(crystals[2]);
  ASSERT_TRUE(isOpen());
  EXPECT_EQ(selected(), 2);
  EXPECT_EQ(hub().gameTimeManager->GetTimeScale(), GameTimeManager::INTERACTION_VALUE);

  go("BattleSlot0");
  go("BattleSlot1");
  EXPECT_EQ(workersAt(2), (Heroes{maren, tobin}));
  EXPECT_TRUE(playUntil([&] { return status(crystals[2]).curHp < 100000; }, 10));

  go("Crystal2/heroSet/Hero0/Portrait", 0);
  go("Crystal2/heroSet/Hero0/Portrait");
  EXPECT_EQ(workersAt(2), Heroes{tobin}) << "a second tap on a leaving face takes nobody else";
  EXPECT_FALSE(ai(maren).isInteractionMode);

  go("Crystal1");
  go("BattleSlot1");
  go("BattleSlot0");
  go("BattleSlot0");
  EXPECT_EQ(workersAt(2), Heroes{});
  EXPECT_EQ(workersAt(1), Heroes{tobin});
  go("CloseCrystals");
  go("InteractionButton");
  EXPECT_EQ(selected(), 1) << "where most are at work";

  status(tobin).SetHP(0);
  Command::send(tobin, commands::Death());
  app->runFor(1);
  EXPECT_EQ(workersAt(1), Heroes{});
  EXPECT_FALSE(findShown("Crystal1/heroSet"));
}

TEST_F(CrystalsTest, CoveredCrystalIgnoresTap) {
  const GameObject crystal = raise()[2];
  const GameObject cover = create("Cover", hub().BattleUI);
  cover->add<Rectangle>()->setAnchor(Anchor{{0, 0}, {1, 1}});
  cover->add<Image>();
  tap(crystal);
  EXPECT_FALSE(isOpen());
  cover->setActive(false);
  LayerCanvas::hide(hub(), {LayerCanvas::battle});
  tap(crystal);
  EXPECT_FALSE(isOpen()) << "a cut-scene plays there";
  LayerCanvas::show(hub());
  tap(crystal);
  EXPECT_TRUE(isOpen());
}

TEST_F(CrystalsTest, BackKeyClosesPopup) {
  raise();
  go("InteractionButton");
  ASSERT_TRUE(isOpen());
  input().feedKeyDown(Key::Escape);
  input().feedKeyUp(Key::Escape);
  app->runUntil([] { return false; }, 1);
  EXPECT_FALSE(isOpen());
  EXPECT_EQ(hub().gameTimeManager->GetTimeScale(), 1) << "nobody asks whether to leave";
}

TEST_F(CrystalsTest, CrystalsGiveBuffsAndWeakenBoss) {
  const GameObject maren = place(marenId, BLUE, {10, 0, 8}), boss = dummy({21, 0, 8}, RED, raidBossId);
  const Units crystals = raise();
  std::set<int> buffs;
  for (int slot = 0; slot < 4; ++slot) {
    EXPECT_FALSE(has(boss, 7204));
    const int buff = at(slot).interactionEffect.buffID;
    buffs.insert(buff);
    setHp(crystals[std::size_t(slot)], 10, 10);
    go("InteractionButton");
    if (slot > 0) EXPECT_NE(press("Crystal0"), "") << "it has fallen";
    go("Crystal" + std::to_string(slot));
    go("BattleSlot0", 0);
    ASSERT_TRUE(playUntil([&] { return at(slot).IsDie(); }, 20));
    app->frames(2);
    EXPECT_TRUE(has(maren, buff)) << buff;
    app->runFor(0.5f);
    EXPECT_FALSE(isOpen() || ai(maren).isInteractionMode);
  }
  EXPECT_EQ(buffs, (std::set{7200, 7201, 7202, 7203}));
  EXPECT_TRUE(has(boss, 7204));
  EXPECT_NE(press("InteractionButton"), "");
  app->runFor(3);
  tap(crystals[2]);
  EXPECT_FALSE(isOpen());
}

TEST_F(CrystalsTest, BattleSpeedReturnsWhenPopupCloses) {
  raise();
  hub().gameTimeManager->SetTimeType(GameTimeManager::BOSS_TIME, true);
  go("InteractionButton", 0);
  go("InteractionButton", 10);
  hub().gameTimeManager->SetTimeType(GameTimeManager::BOSS_TIME, false);
  app->runFor(1);
  EXPECT_TRUE(hub().gameTimeManager->IsDefaultTimeScale());

  go("InteractionButton");
  hub().BattleUI->setActive(false);
  hub().interactionManager->CloseInteractionUI();
  app->runFor(1);
  hub().BattleUI->setActive(true);
  EXPECT_FALSE(isOpen());
  EXPECT_TRUE(hub().gameTimeManager->IsDefaultTimeScale());

  controller().isOver = true;
  go("InteractionButton");
  EXPECT_FALSE(isOpen());
}

TEST_F(CrystalsTest, SeedDeterminesCrystalBuffs) {
  const auto dealt = [this](std::int64_t seed) {
    destroy(hub().interactionManager);
    Mathfx::setSeed(seed);
    std::vector<int> buffs;
    for (const GameObject& crystal : raise({{8, 0, 5}, {9, 0, 5}, {10, 0, 5}, {11, 0, 5}, {12, 0, 5}}))
      buffs.push_back(crystal->get<InteractionHandler>()->interactionEffect.buffID);
    return buffs;
  };
  for (const std::int64_t seed : {12345, -987654}) {
    const std::vector<int> buffs = dealt(seed);
    EXPECT_EQ(dealt(seed), buffs);
    EXPECT_EQ(std::set(buffs.begin(), buffs.end()), (std::set{0, 7200, 7201, 7202, 7203}));
  }
  go("InteractionButton");
}

}  // namespace
