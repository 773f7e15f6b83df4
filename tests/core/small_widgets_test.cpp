/*
 * Operates small interface widgets in the running Gallery scene and checks what they then show.
 * The fixture loads the scene and opens its Widgets tab before a test body starts, so the tests
 * find widgets there by name or component type, or create their own. Input goes through press,
 * hold and drag, where an empty string means success and other text a refusal, and time passes
 * through app->frames and app->runFor.
 */
#include "core/ui/widgets/small_widgets.h"
#include "core/ui/widgets/combo_box.h"
#include "core/ui/widgets/page_indicator.h"
#include "core/ui/widgets/picker_list.h"
#include "core/ui/widgets/roulette_text.h"
#include "core/ui/widgets/tool_tip_generator.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "game_test.h"

using namespace engine;

namespace {

struct WidgetsPageTest : GameTest {
  // ASSERT_TRUE can't be used in a constructor because it returns, so a failed load is recorded
  // and the setup goes on.
  WidgetsPageTest() {
    addContentFolders();
    EXPECT_TRUE(loadScene("Gallery"));
    app->frame();
    EXPECT_EQ(press("Tabs/Widgets"), "");
    app->frames(2);
  }
};

}  // namespace

TEST_F(WidgetsPageTest, RouletteTextStopsAtNumber) {
  RouletteText& roulette = *findFirst<RouletteText>();
  // A negative number is shown as 0, and 250000 is capped at 99999.
  for (const auto& [number, expected] : {std::pair{7, "7"}, {12305, "12305"}, {-3, "0"}, {250'000, "99999"}}) {
    roulette.SetText(number);
    app->runFor(2);
    std::string shown;
    // The first wheel holds the last digit, so texts are put in front: 12305 is gathered as 5, 05,
    // 305, 2305, 12305. Inactive wheels are skipped, so 7 gives "7" without leading zeros.
    for (const GameObject& wheel : roulette.Rect)
      if (wheel->active()) shown.insert(0, wheel->child(0)->get<Text>()->text());
    EXPECT_EQ(shown, expected);
  }
}

TEST_F(WidgetsPageTest, PickerListRemovesTappedRowOnly) {
  PickerList& picker = *findObject("Picker")->get<PickerList>();
  ASSERT_EQ(picker._icons.size(), 30u);
  // Held by value, since index 27 no longer names this row once it is removed.
  const GameObject row = picker._icons[27];
  EXPECT_EQ(press(row), "");
  EXPECT_FALSE(row->active());
  EXPECT_EQ(drag("Picker", {0, -40}), "");
  EXPECT_EQ(picker._icons.size(), 29u);
  picker.ClearIcons();
  EXPECT_EQ(picker._scrollView->rectangle()->height(), 0);
}

TEST_F(WidgetsPageTest, PageIndicatorAndButtonEffector) {
  // The two frames run after each press, the last one included.
  for (int i = 0; i < 2; ++i, app->frames(2)) EXPECT_EQ(press("Pager/Next"), "");
  app->runFor(1);
  EXPECT_EQ(findFirst<PageIndicator>()->_pageView->rectangle()->anchoredPosition().x, -200);

  const GameObject more = findObject("More");
  EXPECT_EQ(press(more), "");
  app->frames(3);
  EXPECT_LT(more->localScale().x, 1);
  // Switching the button off in the middle of its effect must reset the scale, or it would come
  // back shrunken.
  more->setActive(false);
  EXPECT_EQ(more->localScale().x, 1);
}

TEST_F(WidgetsPageTest, ToolTipShowsSetContent) {
  findFirst<ToolTipGenerator>()->SetContent("Held");
  ASSERT_EQ(hold("Hold"), "");
  app->runFor(0.5f);
  EXPECT_EQ(findShown("Tip")->get<Text>()->text(), "Held");
  letGo();
}

TEST_F(WidgetsPageTest, ThumbnailsAreFoundByName) {
  const Ref<ThumbnailManager> faces = create("Faces")->add<ThumbnailManager>();
  EXPECT_TRUE(faces->getThumbnail("maren"));
  EXPECT_EQ(faces->getThumbnail("marenBoss(Clone)(Clone)"), faces->getThumbnail("maren"));

  TendencyImgManager& icons = *create("Icons")->add<TendencyImgManager>();
  EXPECT_FALSE(icons.getTendencyIconsIcon("sun"));
  icons.tendencyIcons = {faces->getThumbnail("thessa"), faces->getThumbnail("maren")};
  EXPECT_EQ(icons.getTendencyIconsIcon(icons.tendencyIcons[1]->name), icons.tendencyIcons[1]);
  // An unknown name falls back to the first icon, but an empty list gives nothing.
  EXPECT_EQ(icons.getTendencyIconsIcon("sun"), icons.tendencyIcons[0]);
}

TEST_F(WidgetsPageTest, ComboBoxesOpenOneListAtATime) {
  const GameObject left = create("Left", findObject("Combos")), right = create("Right", findObject("Combos"));
  for (const GameObject& holder : {left, right}) holder->add<Rectangle>()->setAnchor(Anchor{{0, 0}, {1, 1}});
  StringComboBox<int> first(left, {0, 64, 200, 56}, {"One", "Two"}), second(right, {212, 64, 200, 56}, {"Three"});
  EXPECT_EQ(first.Show() + second.Show(), 0);
  EXPECT_EQ(press("Right/ComboBox"), "");
  // Opening the left list must close the right one, which was left open by the press before.
  EXPECT_EQ(press("Left/ComboBox"), "");
  EXPECT_FALSE(right->find("ComboList"));
  EXPECT_EQ(press("ComboList/Two"), "");
  EXPECT_EQ(first.Show(), 1);
  EXPECT_EQ(first.SelectedItem(), "Two");
  first.setList({});
  // With an empty list Show returns 0 while SelectedItemIndex is -1, so the two can't be used
  // interchangeably.
  EXPECT_EQ(first.Show(), 0);
  EXPECT_EQ(first.SelectedItemIndex(), -1);
  EXPECT_NE(press("Left/ComboBox"), "");
}

TEST_F(WidgetsPageTest, OverlaysCloseByFadeOrTouch) {
  const Ref<Image> glow = findShown("Glow")->get<Image>();
  app->runFor(0.5f);
  EXPECT_GT(glow->color().a, 0.9f);
  EXPECT_EQ(press("Talk/Leave"), "");
  // Halfway through a fade of about half a second; the tolerance absorbs frame steps.
  app->runFor(0.25f);
  EXPECT_NEAR(findShown("Talk")->get<CanvasGroup>()->alpha, 0.5f, 0.15f);
  app->runFor(4);
  EXPECT_FALSE(findShown("Talk"));
  EXPECT_FALSE(glow->activeAndEnabled());
  EXPECT_EQ(press("Overlay"), "");
  EXPECT_FALSE(findShown("Overlay"));
}

TEST_F(WidgetsPageTest, SwitchComponentHidesAndBackPanelCloses) {
  EXPECT_EQ(press("Curtain/Open"), "");
  app->runFor(1);
  EXPECT_FALSE(findShown("Masked"));
  EXPECT_EQ(press("Screen/Back"), "");
  app->runFor(1);
  EXPECT_FALSE(findShown("Curtain/Screen"));
}
