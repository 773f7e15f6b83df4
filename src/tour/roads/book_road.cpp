// Roads to the hero book, with its statistics, reviews and scans, and to the support's form.
#include "core/tables/lang.h"
#include "tour/tour_script.h"

namespace {

void readOfAHero(TourDriver& player) {
  player.go("Menu/Book").look("heroes").go("HistoryContent/maren").go("SkinScrollContent/Skin4", 0.3f).look("record");
  player.go("CommentInfoButton").go("Review 0/Up").go("Slots/ItemSlot").look("reviews").go("Anywhere");
  player.go("HeroScanButton", 0.4f).look("scanning").wait(1.5f).go("OkButton").go("ScanInfoButton").look("scanned");
  player.go("HeroInfoButton").go("CommentRegisterButton").go("GoodText").look("writing");
  player.type("CommentText",
              " She holds the line, mends what is dented, and never once complains of the ink on her apron.");
  player.go("Publish").go("OkButton").go("Review 0/Words/DetailButton").look("own-review").back();
  player.go("Review 1/Words").look("selected-review").back();
}

void readStatistics(TourDriver& player) {
  player.go("MineTab").look("my-reviews").go("CategoryLineup").look("none-of-line-ups");
  player.go("WorldTab").go("Category1Panel/Next").go("ByWin").look("heroes-in-the-world");
  player.go("LeagueTab").go("CategoryLineup");
  for (int grade = 0; grade < 5; ++grade) player.go("Category1Panel/Next", 0.2f);
  player.look("line-ups-in-the-league").go("Row 0").go("RightHeroButton").look("line-up");
  player.go("SelectFormation").look("formation").go("Field/Hero0", 1.5f).look("first-of-the-line-up").back().back();
}

void turnACard(TourDriver& player) {
  player.openScene("Gallery").go("Tabs/Card");
  player.go("HeroImage", 1.2f).look("card").go("InfoBox").look("card-turned");
}

void play(TourDriver& player) {
  player.arrive(prepared::heroesAt(50, 50));
  readOfAHero(player);
  readStatistics(player);
  turnACard(player);
}

void askForHelp(TourDriver& player) {
  player.arrive().go("Setup").go("More/Question").go("Kind2").look("faq").go("Item 1").look("faq-entry").back();
  player.go("ToList").look("no-inquiries").go("ToForm").go("About/Sort").look("topics").go(Lang::MSG("Bug"));
  player.type("About/Date", "260609")
      .type("Hour", "21")
      .type("Minute", "5")
      .type("Leaf/Subject", "A blot in the margin");
  player.type("Leaf/Contents", "It hid behind a tree on the third stage.\nMy heroes waited politely.");
  player.go("Agree").look("form").go("Submit").look("sent").go("OkButton").passTime(std::chrono::minutes(5));
  player.logInAgain();
  closeLoginPopups(player.app());
  player.go("Setup").go("More/Question").go("ToList").look("inquiries").go("Item 0").look("answered");
}

const TourScript book(TourScript::Community, "book", play);
const TourScript support(TourScript::Community, "support", askForHelp);

}  // namespace
