// The hero book, against the real server and its rivals' reviews.
#include "community/book/book_comment_detail_popup.h"
#include "community/book/book_hero_comment_panel.h"
#include "community/book/book_hero_lineup_panel.h"
#include "community/book/book_panel.h"
#include "community/book/book_rows.h"
#include "community/book/book_view.h"
#include "community/book/review_requests.h"
#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "data/player/hero_data.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "data/tables/skin_script.h"
#include "engine/base/format.h"
#include "engine/draw/font.h"
#include "engine/ui/canvas.h"
#include "engine/ui/list.h"
#include "lobby/ui_view_manager.h"
#include "rules/errors.h"
#include "screen_test.h"
#include "shown_number.h"
#include "tour/unreliable_network.h"

using namespace engine;
using Division = BookAnalyticsView::Kind;
using Category = BookAnalyticsView::Category;

namespace {

struct BookTest : ScreenTest {
  static Preparation seasoned() { return prepared::heroesAt(50, 50); }
  void open(const std::string& data) {
    UIViewManager::Instance()->PushView(View::book, data);
    wait();
    wait();
  }
  void openReviewsOf(int hero) { open(BookView::BuildInitData(hero, false, 0)); }
  static List& reviews() { return *findFirst<BookHeroCommentPanel>()->UserCommentScrollView; }
  static std::string nameOfHero(int id) { return StageUnitScript::GET(id)->name; }
  // Returns the visible rows from the top.
  template <class Cell>
  static std::vector<Ref<Cell>> rows() {
    auto cells = findFirst<BookView>()->object().getAllInChildren<Cell>(SceneObject::Search::ActiveOnly);
    std::ranges::sort(cells, std::greater(), [](const Ref<Cell>& cell) { return cell->object().position().y; });
    return cells;
  }
  static BookHeroInfoComment& review(std::size_t place) { return *rows<BookHeroInfoComment>().at(place); }
  void pressIn(const Component& row, const char* button) {
    EXPECT_EQ(press(row.object().find(button)), "");
    wait();
  }
};

TEST_F(BookTest, OpensRequestedPageAndLeadsBack) {
  enterLobby();
  open(BookView::BuildInitData(1, true, 4));
  EXPECT_TRUE(isShown("HeroSkill"));
  EXPECT_EQ(textAt("RankText"), "0");
  EXPECT_TRUE(isShown("Skin4/Border"));
  back();
  EXPECT_FALSE(isShown("Board"));

  open(BookView::BuildInitData(1, 2, 3, 4, 0));
  go("HistoryContent/maren");
  back();
  go("HistoryContent/maren");
  UIViewManager::Instance()->GoMain();
  wait();
  open(BookView::BuildInitData(Division::World, Category::Lineup, -1, 3));
  EXPECT_EQ(textAt("Category2"), Lang::MSG("CHALLENGE") + " 103%");
  EXPECT_FALSE(rows<BookAnalyticsLineup>().empty());
  go("BackButton");
  EXPECT_FALSE(isShown("Divisions")) << "the page that was left has given up the step back";
}

TEST_F(BookTest, StatisticsFollowSelectorsAndSorting) {
  enterLobby();
  EXPECT_EQ(BookAnalyticsView::selectorsOf(Division::Defence).first.at(1).text, "11 ~ 20");
  EXPECT_EQ(BookAnalyticsView::selectorsOf(Division::Summon).second.at(0).packet, 1);
  go("Menu/Book");
  go("LeagueTab");
  EXPECT_GT(shownNumber(rows<BookAnalyticsHero>()[0]->Comment->text()), 34) << "more than its best review alone has";
  go("ByWin");
  const auto shown = rows<BookAnalyticsHero>();
  ASSERT_GT(shown.size(), 4u);
  EXPECT_EQ(shown[0]->Rank->text(), "TOP.1");
  for (std::size_t i = 1; i < shown.size(); ++i)
    EXPECT_EQ(shown[i]->Rank->text() == shown[i - 1]->Rank->text(), shown[i]->Win->text() == shown[i - 1]->Win->text());

  go("ByDealt");
  const int atE = shownNumber(rows<BookAnalyticsHero>()[0]->GiveDamage->text());
  for (int presses = 0; presses < 7; ++presses) go("Category1Panel/Next", 0.1f);
  EXPECT_EQ(textAt("Category1"), "Grade S");
  const BookAnalyticsHero& best = *rows<BookAnalyticsHero>()[0];
  EXPECT_GT(shownNumber(best.GiveDamage->text()), atE);
  const std::string name = best.HeroName->text();
  pressIn(best, "");
  EXPECT_EQ(textAt("Board/HeroName"), name);
  back();

  BookView& book = *findFirst<BookView>();
  book.OnClickAnalytics();
  wait();
  EXPECT_TRUE(book.MyView->activeAndEnabled());
  book.OnClickMy();
  wait();
  EXPECT_FALSE(book.MyView->activeAndEnabled());
  EXPECT_EQ(textAt("Category1"), "Grade E");
}

TEST_F(BookTest, PageChangesOnlyWhenTheReplyComes) {
  enterLobby();
  go("Menu/Book");
  const SlowNetwork line(1);
  const struct {
    const char *button, *before, *after;
  } steps[] = {{"LeagueTab", "HeroesView", "HeroPanel"},
               {"CategoryLineup", "HeroPanel", "LineupPanel"},
               {"HeroesTab", "HeroesView", "HeroesView"},
               {"HistoryContent/maren", "HeroesView", "Board/HeroName"}};
  for (const auto& [button, before, after] : steps) {
    SCOPED_TRACE(button);
    ASSERT_EQ(press(button), "");
    app->runFor(0.5f);
    EXPECT_TRUE(isShown(before));
    wait(1);
    EXPECT_TRUE(isShown(after));
  }

  back();
  go("WorldTab");
  wait(1);
  const std::string stage = textAt("Category1");
  game->answer<AnalyticsHeroRankList>([](const auto&, auto&) { throw Refusal{Error::BadRequest}; });
  go("Category1Panel/Next");
  wait(1);
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::BadRequest)));
  EXPECT_EQ(textAt("Category1"), stage) << "the rows are still this stage's";
}

TEST_F(BookTest, ReviewIsWrittenListedOnceAndDeleted) {
  enterLobby(seasoned());
  openReviewsOf(1);
  go("CommentRegisterButton");
  go("Publish");
  EXPECT_FALSE(isShown("CommentText"));
  EXPECT_EQ(takeBoxText(), "") << "an empty review isn't sent";
  go("CommentRegisterButton");
  EXPECT_EQ(typeText("CommentText", "  <size=900>Big\n\n\n\nwords "), "");
  go("Publish");
  EXPECT_EQ(takeBoxText(), format(Lang::MSG("REGISTER_HERO_COMMMENT_OK2"), nameOfHero(1)));
  EXPECT_EQ(review(0).Comment->text(), plainText("<size=900>Big    words"));
  look();
  pressIn(review(0), "Up");
  EXPECT_EQ(review(0).UpCount->text(), "0");

  EXPECT_EQ(reviews().rowCount(), 11);
  for (int pages = 0; pages < 3; ++pages) {
    reviews().setVertical(0);
    wait();
    wait();
  }
  EXPECT_EQ(reviews().rowCount(), 15);

  go("UserCommentNewRegister");
  pressIn(review(0), "DeleteButton");
  go("YesButton");
  EXPECT_EQ(takeBoxText(), Lang::MSG("COMMENT_DELETE_OK"));
  EXPECT_EQ(textAt("ModNickname"), format(Lang::MSG("USER_MOD_NICKNAME"), review(0).Nickname->text()));
  EXPECT_NE(review(0).Nickname->text(), "Rowan");
}

TEST_F(BookTest, VoteCountsOnceAndCanBeWithdrawn) {
  enterLobby();
  openReviewsOf(1);
  EXPECT_FALSE(isShown("HeroScanButton"));
  EXPECT_FALSE(isShown("CommentRegisterButton")) << "nobody writes what can't be published";
  const int likes = shownNumber(review(0).UpCount->text());
  const std::string dislikes = review(0).DownCount->text();
  EXPECT_EQ(press(review(0).object().find("Up")), "");
  EXPECT_NE(press(review(0).object().find("Down")), "") << "the vote is under way";
  wait();
  pressIn(review(0), "Down");
  EXPECT_EQ(review(0).UpCount->text(), toText(likes + 1));
  EXPECT_EQ(review(0).DownCount->text(), dislikes);
  go("UserCommentRecommendRegister");
  EXPECT_TRUE(review(0).RecommendUp->active());
  pressIn(review(0), "Up");
  EXPECT_EQ(review(0).UpCount->text(), toText(likes));

  game->answer<AnalyticsHeroReviewRecommend>([](const auto&, auto&) { throw Refusal{Error::NotFound}; });
  pressIn(review(0), "Up");
  EXPECT_EQ(review(0).UpCount->text(), toText(likes)) << "refused";
}

TEST_F(BookTest, AnyPressClosesTooltip) {
  enterLobby(seasoned() + [](PlayerState& account) {
    HeroInfo& maren = *account.findHero(1);
    maren.m0 = maren.m1 = 101;
  });
  ask<AnalyticsHeroReview>("Sturdy", 1);
  openReviewsOf(1);
  for (const char* place : {"Slots/ItemSlot", "Anywhere"}) {
    go("Slots/ItemSlot");
    EXPECT_TRUE(isShown("Build/ToolTip"));
    EXPECT_NE(press("UserCommentNewRegister"), "") << "this press would close it, too";
    go(place);
    EXPECT_FALSE(isShown("Build/ToolTip")) << place;
  }
  go("Slots/Mods/ModSlot0");
  go("Slots/Mods/ModSlot1");
  EXPECT_TRUE(isShown("Build/ToolTip")) << "the same mod in another slot";
}

TEST_F(BookTest, FailedPageIsNotRepeatedWhileScrolling) {
  enterLobby();
  openReviewsOf(1);
  const auto asked = std::make_shared<std::atomic<int>>();
  game->answer<AnalyticsHeroReviewList>([asked](const auto&, auto&) {
    ++*asked;
    throw Refusal{Error::BadRequest};
  });
  for (const float position : {0.08f, 0.05f, 0.f}) {
    reviews().setVertical(position);
    wait();
  }
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(2));
  EXPECT_EQ(*asked, 1);
}

TEST_F(BookTest, ScanDisappearsWithItsReview) {
  logIn("Bea", seasoned());
  const int beas = ask<AnalyticsHeroReview>("Sturdy", 1).seq;
  enterLobby(seasoned());
  openReviewsOf(1);
  go("UserCommentNewRegister");
  go("HeroScanButton", 1.3f);
  EXPECT_EQ(takeBoxText(), Lang::MSG("SCAN_COMPLETE"));
  const auto scan = [] { return RecordManager::Instance()->GetScanInfo(1); };
  ASSERT_TRUE(scan());
  EXPECT_EQ(scan()->comment_seq, beas);
  go("ScanInfoButton");
  EXPECT_EQ(textAt("scanComment/Words"), "Sturdy");
  go("HeroInfoButton");

  for (const Error error : {Error::BadRequest, Error::NotFound}) {
    game->answer<AnalyticsHeroReviewInfo>([error](const auto&, auto&) { throw Refusal{error}; });
    go("ScanInfoButton");
    EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(error)));
    EXPECT_EQ(scan() == nullptr, error == Error::NotFound);
  }
}

TEST_F(BookTest, LineupTurnsAndKeepsItsPlace) {
  enterLobby(seasoned());
  open(BookView::BuildInitData(9, 7, 5, 2, 1));
  EXPECT_TRUE(isShown("NotEnoughData"));
  go("JoinRecordButton");
  go("CommentInfoButton");
  go("CommentRegisterButton");
  EXPECT_NE(press("Bad/Prev"), "") << "this is the first phrase";
  go("Bad/Next");
  go("BadText");
  go("Publish");
  EXPECT_NE(takeBoxText(), "");
  EXPECT_EQ(textAt("Board/HeroName"), nameOfHero(9)) << "the third of 1, 7, 9, 2, 5";

  EXPECT_EQ(drag("Board/Backdrop", {-150, 0}), "");
  wait();
  EXPECT_EQ(textAt("Board/HeroName"), nameOfHero(2));
  go("SelectFormation");
  go("Field/Hero0", 1.2f);
  EXPECT_FALSE(isShown("LeftHeroButton"));
  EXPECT_EQ(textAt("ItemName"), HeroData::GET(1)->Item->GetNameWithColor());

  go("HeroScanButton", 1.5f);
  EXPECT_EQ(takeBoxText(), Lang::MSG("SCAN_COMPLETE"));
  EXPECT_EQ(RecordManager::Instance()->GetScanInfo({1, 2, 5, 7, 9})->ScanHerodata.at(1).id, 7);
}

TEST_F(BookTest, TextIsCutAtSecondLine) {
  const float three = 2.99f * characterAdvance('0', 20).value();
  const std::pair<const char*, const char*> cases[] = {
      {"12", "12"}, {"12345", "123\n45"}, {"12 34", "12\n34"}, {"1234567", "123\n45..."}};
  for (const auto& [written, shown] : cases) {
    const TwoLines lines = lineOverCalculrate(written, three, 20);
    EXPECT_EQ(lines.text, shown);
    EXPECT_EQ(lines.isCut, lines.text.ends_with("..."));
  }
}

TEST_F(BookTest, CardCyclesThroughSkinsAndPages) {
  enterLobby();
  copy(Resources::Load<SceneObject>("BookPanel"), findPath("/UI/PopCanvas"))->get<BookPanel>()->SetData(1);
  int skins = 0;
  do go("HeroImage", 0.1f);
  while (textAt("InfoBox/HeroName") != nameOfHero(1) && ++skins < 9);
  EXPECT_EQ(skins, int(SkinScript::GET_LIST_FROM_HERO(1).size()));
  for (int presses = 1; presses <= 4; ++presses) {
    go("InfoBox", 0.1f);
    EXPECT_EQ(isShown("InfoValues"), presses == 4);
  }
}

}  // namespace
