// Hero screen: its tabs, an upgrade, clothes, overclocking, a scanned build and a review. Then Maren fights beside the
// heroes that only balls contain.
#include "data/player/hero_data.h"
#include "data/records/record_manager.h"
#include "server/game_server.h"
#include "tour/tour_script.h"

namespace {

// The final back() closes only the marks. The hero screen has to stay open, because upgrade() goes
// on from it.
void lookThroughTabs(TourDriver& player) {
  player.go("Menu/Heroes", 2.5f).look("hero");
  player.go("AbilityButton").look("abilities");
  player.go("SkillButton").go("AdditionalSkillButton2").look("skills");
  player.go("ContentsButton").look("records");
  player.go("Marks/Words").look("marks").back();
}

// The ranks applied here are what comeBack() checks later: hero 2 starts with heroesAt(22, 24), so
// a rank above 22 can only come from this upgrade. Cancel at the end just closes the panel, since
// Apply has been pressed before.
void upgrade(TourDriver& player) {
  player.go("Content/tobin").go("MenusPanel/Upgrade").hold("RankUp", 1.2f).letGo().look("plan");
  player.go("UpgradePanel/Apply", 1.3f).look("upgraded").wait(2).go("UpgradePanel/Cancel");
  // The first press on ChangeButtons switches the list to the heroes of a line-up, the second
  // switches it back, so that dress() finds Maren in the usual list.
  player.go("ChangeButtons").go("Content/cinda", 2.5f).look("heroes-of-a-line-up").go("ChangeButtons");
}

// Only the skin is applied, and comeBack() expects it to be number 4. It can be chosen because
// play() adds it to the account. The spray is looked at and then cancelled.
void dress(TourDriver& player) {
  player.go("Content/maren").go("MenusPanel/Skin").go("Content/Skin4", 2.5f).look("skins").go("SkinPanel/Apply", 1);
  player.go("MenusPanel/Spray").go("Content/Spray2", 2.5f).look("sprays").go("SprayPanel/Cancel");
}

// Returns a seed with which even an overclocking with the best chance fails.
unsigned unluckySeed() {
  // Tries 0, 1, 2 and so on with fresh dice until the first throw of chance(90) fails. About one
  // seed in ten does, so the search is short. As a seed always gives the same throws, the result
  // is the same in each run. It says nothing about the second throw.
  unsigned seed = 0;
  while (Dice(seed).chance(90)) ++seed;
  return seed;
}

// The first overclocking takes the dice as they are, the second gets dice that are bound to fail.
void perfect(TourDriver& player) {
  player.go("MenusPanel/Upgrade").go("TechOverclock").go("UpgradePanel/Apply", 1.4f).look("overclock");
  // The seed settles only the first throw. The dice are therefore exchanged right before the
  // second attempt, and nothing that throws dice at the server may come between the two.
  player.atServer([](GameServer& game) { game.dice = Dice(unluckySeed()); });
  player.wait(2.5f).go("TechOverclock").go("UpgradePanel/Apply", 1.6f).look("overclock-in-vain");
  player.wait(2.5f).go("UpgradePanel/Cancel");
  // The build is put into the RecordManager directly, as nothing is scanned on this road. Its
  // first number is Maren's ID, so her page is the one to open next.
  RecordManager::Instance()->SetScanInfo("Colophon", 1, "", 1, ScanHeroData(1, 201, {401, 302, 203, 204, 105}));
  player.go("Content/maren").go("ScanInfoButton").look("scanned-build");
  player.go("ScanInfoApplyButton").go("YesButton", 2.5f).go("OkButton", 2).look("build-applied");
}

void review(TourDriver& player) {
  player.go("RegisterCommentButton").type("CommentText", "She holds the line.").go("Publish").look("review-sent");
  player.go("YesButton", 1.5f).look("in-the-book");
}

// Rank and skin are read after a new login, so the check fails if the upgrade or the skin was
// shown by the client but not kept in the account.
void comeBack(TourDriver& player) {
  player.logInAgain();
  closeLoginPopups(player.app());
  player.expect(HeroData::GET(2)->Rank > 22 && HeroData::GET(1)->GetSkinID() == 4, "rank and skin have lasted");
}

void fight(TourDriver& player) {
  player.go("Battles/World", 1).go("Stages/Stage1", 1).go("LineupButton", 2.5f).look("line-up");
  // The type std::string is written out because the list holds plain literals: with auto,
  // "Infos/Slot" + slot would add two pointers and not compile.
  for (const std::string slot : {"2", "3", "4"}) player.go("Infos/Slot" + slot, 2.5f).look("slot-" + slot);
  player.go("BattleStartButton", 0).untilLoading().awaitFight(2).look("battle").awaitResult();
}

void play(TourDriver& player) {
  player.arrive(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(22, 24) + prepared::stocked(2) +
                prepared::owning(Goods().AddSkin(4)) + prepared::lineup({13, 1, 15, 14, 16}) +
                [](PlayerState& account) {
                  // The pointer is used without a test, so hero 1 has to be in the account by now.
                  // This is why the lambda stands at the end, after allHeroes(). Its values also
                  // replace those that heroesAt(22, 24) gives to Maren.
                  HeroInfo& maren = *account.findHero(1);
                  maren.r = maren.t = 50;
                  maren.i = 101;
                  maren.m0 = 101;
                  maren.m1 = 205;
                });
  // comeBack() has to follow upgrade() and dress(), whose results it checks, and it leaves the
  // player in the lobby, where fight() begins.
  lookThroughTabs(player);
  upgrade(player);
  dress(player);
  perfect(player);
  review(player);
  comeBack(player);
  fight(player);
}

const TourScript road(TourScript::Heroes, "heroes", play);

}  // namespace
