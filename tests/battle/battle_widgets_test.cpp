// The battle's small widgets, on their page of the gallery.
#include "battle/hud/battle_widgets.h"

#include "battle_test.h"
#include "core/assets/resources.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/press.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

struct BattleWidgetsTest : BattleTest {
  void SetUp() override {
    openField();
    page = copy(Resources::Load<SceneObject>("gallery/BattlePage"), hub().BattleUI);
    page->setActive(true);
    app->frames(2);
  }
  void TearDown() override { EXPECT_EQ(log.all(), ""); }

  GameObject page;
};

TEST_F(BattleWidgetsTest, TimerShowsSecondsThenTenths) {
  const GameObject timer = page->find("Timer");
  for (const auto& [seconds, expected] :
       {std::pair{12.5f, "9"}, {2.1f, "3"}, {1.f, "0point9"}, {0.05f, "0point1"}, {0.f, ""}}) {
    timer->get<DescBuffTimerHandler>()->setTimer(seconds);
    std::string shown;
    for (const Ref<Image>& sign : timer->getAllInChildren<Image>(SceneObject::Search::ActiveOnly))
      shown += sign->sprite()->name.substr(std::size("timer"));
    EXPECT_EQ(shown, expected);
  }
}

TEST_F(BattleWidgetsTest, SkillIconCountsDownAndFlares) {
  SkillIconEffectHandler& icon = *page->getInChildren<SkillIconEffectHandler>();
  for (const auto& [charge, shown] : {std::pair(3, ""), {7, "3"}, {9, "1"}, {12, ""}}) {
    icon.showCount(charge, 10);
    EXPECT_EQ(icon.count->text(), shown) << charge;
  }
  EXPECT_EQ(press("Skills/Use"), "");
  app->runFor(1.8f);
  EXPECT_TRUE(icon.fullEff->active());
  picture("skill-used");
  app->runFor(0.3f);
  EXPECT_FALSE(icon.fullEff->active());
  EXPECT_FLOAT_EQ(icon.border->color().a, 0.86f);

  EXPECT_EQ(press("Skills/Passive"), "");
  EXPECT_TRUE(icon.passiveEff->active() && !icon.border->isEnabled());
  icon.showCount(9, 10);
  icon.turnOffDie();
  EXPECT_FALSE(icon.passiveEff->active() || icon.border->isEnabled());
  EXPECT_EQ(icon.count->text(), "");
}

TEST_F(BattleWidgetsTest, ResourceCounterFlashesAndLogScrolls) {
  ResourcePanel& panel = *page->getInChildren<ResourcePanel>();
  EXPECT_EQ(press("Pick4"), "");
  panel.AddReSource(7, 5);
  EXPECT_EQ(panel.goldText->text() + panel.soulText->text() + panel.stoneText->text(), "x0x0x3");
  app->runFor(0.9f);
  EXPECT_TRUE(findShown("stone/Flash"));
  app->runFor(0.2f);
  EXPECT_FALSE(findShown("stone/Flash"));

  const GameObject lines = page->find("Log/Lines");
  const float line = lines->child(1)->rectangle()->height();
  for (int i = 0; i < 5; ++i) EXPECT_EQ(press("Pick1"), "");
  app->runFor(0.5f);
  picture("widgets");
  EXPECT_FLOAT_EQ(lines->rectangle()->height(), 6 * (line + 5));
  EXPECT_NEAR(lines->child(6)->rectangle()->corners()[0].y, page->find("Log")->rectangle()->corners()[0].y, 1);
}

}  // namespace
