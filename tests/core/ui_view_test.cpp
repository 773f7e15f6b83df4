/*
 * Checks how UIView fades in and out, runs delayed actions and switches between the pages of a
 * view. The fixture builds inactive views in code, and their InitAction writes the name and data
 * to a diary, which shows when and how often a view was opened. Tests start a change, let time
 * pass and then compare the active objects, the alpha and the diary.
 */
#include "core/ui/ui_view.h"

#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "game_test.h"

using namespace engine;

namespace {

struct UIViewTest : GameTest {
  std::vector<std::string> diary;

  // Views start hidden, fade in for 0.3 seconds and out for 0.2. The waits in the tests are chosen
  // for these times: a page change takes 0.5 in total, so 0.6 is enough.
  Ref<UIView> make(const std::string& name, const GameObject& parent = {}) {
    const GameObject object = create(name, parent);
    object->setActive(false);
    object->add<CanvasGroup>();
    const Ref<UIView> view = object->add<UIView>();
    view->PlayTime = 0.3f;
    view->HidePlayTime = 0.2f;
    view->InitAction = [this, name](const std::string& data) { diary.push_back(name + ":" + data); };
    return view;
  }
  Ref<UIView> makeWithPages(int count) {
    const Ref<UIView> view = make("book");
    for (int i = 0; i < count; ++i) view->ViewList.push_back(make(std::to_string(i), GameObject(view->object())));
    return view;
  }
  // Joins the names of the visible pages, so two pages shown at once would give "01" and fail a
  // comparison. Pages inside a hidden view don't count.
  static std::string shown(const Ref<UIView>& view) {
    std::string names;
    for (const Ref<UIView>& page : view->ViewList)
      if (page->object().activeInTree()) names += page->object().name;
    return names;
  }
  static float alpha(const Ref<UIView>& view) { return view->object().get<CanvasGroup>()->alpha; }
};

}  // namespace

TEST_F(UIViewTest, FadesReturnTheirDuration) {
  const Ref<UIView> view = make("view");
  EXPECT_FLOAT_EQ(view->ShowAnimation(), 0.3f);
  app->runFor(0.15f);
  EXPECT_NEAR(alpha(view), 0.5f, 0.15f);
  app->runFor(0.2f);
  EXPECT_EQ(alpha(view), 1);

  view->DelayHideViewTime = 0.5f;
  // The result is the delay of 0.5, not the sum with the fade. The object itself is already
  // inactive after 0.3 seconds.
  EXPECT_FLOAT_EQ(view->HideAnimation(), 0.5f);
  app->runFor(0.1f);
  EXPECT_TRUE(view->object().active());
  app->runFor(0.2f);
  EXPECT_FALSE(view->object().active()) << "the fade itself is shorter";
  EXPECT_EQ(view->HideAnimation(), 0) << "hidden already";

  destroy(view->object().get<CanvasGroup>());
  EXPECT_FLOAT_EQ(view->ShowAnimation(), 0.3f);
  EXPECT_EQ(view->HideAnimation(), 0);
  EXPECT_FALSE(view->object().active()) << "at once, without a group to fade";
}

TEST_F(UIViewTest, LaterShowOverridesEarlierHide) {
  const Ref<UIView> view = make("view");
  view->Show();
  view->HideAnimation();
  app->runFor(0.1f);
  // Comes halfway through the hide of 0.2 seconds. The pending switch-off must be dropped, or the
  // view would vanish while it fades in.
  view->ShowAnimation();
  app->runFor(0.5f);
  EXPECT_TRUE(view->object().active());
  EXPECT_EQ(alpha(view), 1);

  view->Hide();
  view->DelayShowViewTime = 0.2f;
  // When showing, the delay is added to the fade: 0.2 + 0.3.
  EXPECT_FLOAT_EQ(view->ShowAnimation(), 0.5f);
  view->Hide();
  app->runFor(0.5f);
  EXPECT_FALSE(view->object().active()) << "nor does a delayed show come after a hide";
}

TEST_F(UIViewTest, EffectViewsFollowTheirView) {
  const Ref<UIView> view = make("view"), companion = make("companion");
  view->ViewEffectList = {companion};
  view->DelayShowViewEffectTime = 0.2f;
  view->ShowAnimation();
  EXPECT_FALSE(companion->object().active());
  app->runFor(0.3f);
  EXPECT_TRUE(companion->object().active());
  // Hiding reaches the companion at once, without its delay.
  view->Hide();
  EXPECT_FALSE(companion->object().active());
}

TEST_F(UIViewTest, InitActionWaitsForActiveView) {
  const Ref<UIView> view = make("view");
  view->DelayShowViewTime = 0.2f;
  // The action runs when the delay of 0.2 seconds is over and the view becomes active, not at this
  // call.
  view->Open("late");
  EXPECT_TRUE(diary.empty());
  app->runFor(0.3f);
  EXPECT_EQ(diary, std::vector<std::string>{"view:late"});
  view->Hide();
  view->Open("never");
  // Hides the view before its delay is over, so the action for "never" must be dropped with it.
  view->Hide();
  app->runFor(0.5f);
  EXPECT_EQ(diary.size(), 1u);
}

TEST_F(UIViewTest, PagesAreOpenedAndClosed) {
  const Ref<UIView> book = makeWithPages(3);
  book->Show();
  EXPECT_EQ(shown(book), "0");
  EXPECT_FALSE(book->DoPopView()) << "nothing is open";

  book->PushView(1, "a");
  EXPECT_TRUE(book->IsChangingView());
  EXPECT_EQ(shown(book), "0") << "it leaves first";
  app->runFor(0.6f);
  EXPECT_EQ(shown(book), "1");
  EXPECT_FALSE(book->IsChangingView());
  // Switches at once and leaves page 1 open underneath, so going back shows it again without its
  // InitAction.
  book->PushViewDirect(2, "b");
  EXPECT_EQ(shown(book), "2");
  app->frame();

  EXPECT_TRUE(book->DoPopView());
  app->runFor(0.6f);
  EXPECT_EQ(shown(book), "1");
  EXPECT_EQ(diary, (std::vector<std::string>{"1:a", "2:b"})) << "the covered page comes back as it was";
  // Here page 1 is closed before page 2 appears. Going back has to open it again with the data it
  // was given, which adds a second "1:a" to the diary.
  book->PushView(2, "c");
  app->runFor(0.6f);
  EXPECT_TRUE(book->DoPopView());
  app->runFor(0.6f);
  EXPECT_EQ(diary, (std::vector<std::string>{"1:a", "2:b", "2:c", "1:a"})) << "and here it is opened anew";

  // Without a default page there is nothing to return to from the last open one, so DoPopView
  // refuses.
  book->IsDefaultView = false;
  EXPECT_FALSE(book->DoPopView()) << "its last page is left with the whole view";
  book->IsDefaultView = true;
  // GoView replaces the open page 1 instead of covering it, so a single step back leads to page 0.
  book->GoView(2);
  app->runFor(0.6f);
  EXPECT_TRUE(book->DoPopView());
  app->runFor(0.6f);
  EXPECT_EQ(shown(book), "0");
}

TEST_F(UIViewTest, LaterPageChangeWins) {
  const Ref<UIView> book = makeWithPages(3);
  book->Show();
  book->GoView(1);
  app->runFor(0.1f);
  // Page 0 is still fading out for the first change. The second must take over, without page 1
  // appearing later or the view staying in its changing state.
  book->GoView(2);
  app->runFor(1);
  EXPECT_EQ(shown(book), "2");
  EXPECT_FALSE(book->IsChangingView());
}

TEST_F(UIViewTest, IsChangingViewEndsAfterFailures) {
  const Ref<UIView> book = makeWithPages(2);
  book->Show();
  book->PushView(1);
  book->Hide();
  app->runFor(1);
  EXPECT_FALSE(book->IsChangingView()) << "hidden on the way";
  book->Show();
  // The change was cut short by Hide, yet its target is the page that appears with the next Show.
  EXPECT_EQ(shown(book), "1");

  book->PushView(7);
  EXPECT_FALSE(book->IsChangingView()) << "no such page";
  EXPECT_EQ(log.count("UIView"), 0);
  // An exception from the action has to be caught and logged, and the change must still end;
  // otherwise the view would stay in its changing state.
  book->ViewList[0]->InitAction = [](const std::string&) { throw std::runtime_error("bad data"); };
  book->GoView(0);
  app->runFor(1);
  EXPECT_EQ(log.count("bad data"), 1);
  EXPECT_FALSE(book->IsChangingView());
}
