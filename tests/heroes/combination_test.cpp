/*
 * Covers splitting spare pieces into chips and combining four pieces or heroes into a new one. A
 * `Picking` lists what a division offers and holds what was chosen, and holding the gauge sends
 * that choice to the server. The screen tests then compare the client's counts, the stored account
 * and the shown texts, which must agree. The later tests send requests directly, as
 * comma-separated ids and counts, to reach cases that the screen doesn't offer.
 */
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/message_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "engine/ui/image.h"
#include "heroes/combine/combine_requests.h"
#include "heroes/combine/popup_combination.h"
#include "heroes/hero/hero_upgrade_script.h"
#include "heroes/inventory/mod_view.h"
#include "lobby/ui_view_manager.h"
#include "rules/errors.h"
#include "screen_test.h"
#include "server/account.h"
#include "tour/unreliable_network.h"

using namespace engine;

struct CombinationTest : ScreenTest {
  using Ids = std::vector<int>;

  void open(const Preparation& preparation, const std::string& division) {
    enterLobby(preparation);
    go("Menu/Mods");
    go("ToChipsButton");
    go(division);
  }
  // The default time is just enough to fill the gauge, and 0.6 seconds is not. `then` leaves time
  // for the answer and the result to appear.
  void holdGauge(float seconds = 1.1f, float then = 1.5f) {
    HttpAgent::TIME_CHECK_CLEAR();
    EXPECT_EQ(hold("GaugeBack"), "");
    wait(seconds);
    letGo();
    wait(then);
  }

  // The reference belongs to the open popup, so it must not be kept after the popup is closed.
  static const Picking& picked() { return findFirst<PopupCombination>()->picked(); }
  static int modCount(int id) { return Piece{Piece::Kind::Mod, id}.owned(); }
  // Uses a picking of its own, so the lists can be checked without opening the screen.
  static Ids listed(Picking::DivisionKind division) {
    Ids ids;
    const Picking picking(division);
    for (const Picking::SourceData& row : picking.sourceDataList()) ids.push_back(row.piece.id);
    return ids;
  }
};

TEST_F(CombinationTest, DivisionsListFreePiecesInOrder) {
  const Goods goods = Goods()
                          .AddSpray({2, 1, 3, 3, 9, 13})
                          .AddMod({102, 103, 101, 101, 201, 301, 401, 402})
                          .AddItem({1, 101, 201, 201, 202});
  // Hero 13 is in the lineup and is therefore missing from the heroes to combine, though its
  // copies 15 and 16 are offered.
  logIn("Rowan", prepared::heroes({13, 14, 15, 16}) + prepared::owning(goods) + prepared::lineup({1, 2, 13}));
  // Locked pieces are left out of both kinds of lists: 201 from splitting and 402 from combining.
  RecordManager::Instance()->SetLock(Piece::Kind::Mod, 201, true);
  RecordManager::Instance()->SetLock(Piece::Kind::Mod, 402, true);
  // Hero 14 is away on an exploration, so it can't be combined either.
  HeroData::SET_EXPLORATION(0, 14, "1", 1);
  // Spray 3 is owned twice but has one row.
  EXPECT_EQ(listed(Picking::SpraySplit), (Ids{9, 3, 1, 2}));
  EXPECT_EQ(listed(Picking::ModSplit), (Ids{301, 101, 103, 102}));
  EXPECT_EQ(listed(Picking::ItemSplit), (Ids{101, 1}));
  EXPECT_EQ(listed(Picking::ModCombination), Ids{401});
  EXPECT_EQ(listed(Picking::ItemCombination), (Ids{202, 201}));
  EXPECT_EQ(listed(Picking::HeroCombination), (Ids{15, 16, 9}));
}

TEST_F(CombinationTest, SplitPaysPreviewAndKeepsLockedPieces) {
  enterLobby(prepared::owning(Goods().AddMod(101, 3).AddMod(102, 2).AddMod(103).AddMod(301, 3)));
  const int chips = stored().chip;
  go("Menu/Mods");
  go("DivisionButton1");
  go("Tile 0");
  go("Tile 0");
  go("ToChipsButton");
  EXPECT_EQ(picked().division(), Picking::SpraySplit);
  EXPECT_EQ(textAt("SourceNone"), Lang::MSG("SPLIT_NONE_SPRAY"));
  go("ModSplit");
  // Nothing is picked yet, so a full hold must do nothing.
  holdGauge();
  go("Source 1/Plus");
  EXPECT_EQ(textAt("ExecuteText"), "Hold to scrap: 1 chip");
  go("AllNormal");
  // The first press completes the selection of normal mods and the second one clears it, so a
  // third is needed to fill it again.
  go("AllNormal");
  EXPECT_FALSE(picked().isReady());
  go("AllNormal");
  go("Source 0/All");
  go("Source 0/Minus");
  // Choosing the current division again must keep what is picked.
  go("ModSplit");
  // All three of 101 and both of 102 are picked, but 103 is not. All took three of 301 and Minus
  // gave one back.
  EXPECT_EQ(picked().getDestinationIds() + " " + picked().getDestinationCounts(), "301,102,101 2,2,3");
  // Five normal mods give 1 chip each and the two of 301 give 20 each: 5 + 40 = 45.
  EXPECT_EQ(textAt("ExecuteText"), "Hold to scrap: 45 chips");
  EXPECT_EQ(textAt("Source 0/Words/nameText"), textAt("Basket 0/Name"));
  EXPECT_EQ(textAt("Basket 0/Name"), (Piece{Piece::Kind::Mod, 301}.nameWithColor()));
  look("basket");

  // Letting go too early empties the gauge and spends nothing.
  holdGauge(0.6f, 0.35f);
  EXPECT_EQ(findShown("GaugeBack/Gauge")->get<Image>()->fill(), 0);
  EXPECT_EQ(stored().chip, chips);
  // Holding far longer than needed must still split only once.
  holdGauge(3);
  EXPECT_EQ(std::pair(stored().chip, UserData::Instance()->Chip), std::pair(chips + 45, chips + 45));
  EXPECT_EQ((Ids{modCount(101), modCount(102), modCount(103), modCount(301)}), (Ids{0, 0, 1, 1}));
  // The split pieces are counted both in the account and on the client: 3 + 2 normal ones and 2
  // legendary ones.
  for (const SchoolInfo& done : {stored().school_record_info, SchoolInfo(*UserRecord::Instance())})
    EXPECT_EQ(std::tuple(done.NormalModSplitCount, done.RareModSplitCount, done.LegendaryModSplitCount),
              std::tuple(5, 0, 2));
  EXPECT_EQ(picked().sourceDataList().size(), 1u);
  EXPECT_EQ(textAt("DivisionButton1/Text"), "Attack\n(1)");
}

TEST_F(CombinationTest, SuperModsCombineForGold) {
  open(prepared::owning(Goods().AddMod(401, 5).AddMod(402)), "ModCombination");
  EXPECT_NE(press("Source 0/Minus"), "") << "nothing is picked yet";
  go("Source 0/All");
  // Four pieces are picked, so neither row accepts more.
  for (const char* full : {"Source 0/Plus", "Source 1/Plus", "Source 1/All"}) EXPECT_NE(press(full), "") << full;
  EXPECT_EQ(picked().getCombinationId(), "401,401,401,401");
  // Takes the second piece out and leaves a gap at its place. The next piece fills that gap
  // instead of being appended, which gives 401, 402, 401, 401.
  go("Piece1");
  EXPECT_EQ(textAt("Source 0/selectedCountText"), "3");
  go("Source 1/Plus");
  EXPECT_EQ(picked().getCombinationId(), "401,402,401,401");
  holdGauge();
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::NotEnoughGold)));
  // A refused combination has to unlock the sources again.
  EXPECT_FALSE(isShown("SourceMask"));

  prepareAccount("Rowan", [](PlayerState& account) { account.gold = 100'001; });
  // The client has its own copy of the gold, which has to match the account. The combination costs
  // 100,000, so 1 is left.
  UserData::Instance()->Gold = 100'001;
  {
    // The slow answer leaves time to see the mask that covers the sources while the request is
    // running.
    const SlowNetwork line(1.5f);
    ASSERT_EQ(hold("GaugeBack"), "");
    ASSERT_TRUE(app->runUntil([] { return isShown("SourceMask"); }));
  }
  letGo();
  // Tries to change the division on each frame until the result appears, and every attempt has to
  // be refused.
  for (; !isShown("ResultName"); app->frame()) ASSERT_NE(press("SpraySplit"), "") << "the result would be missed";
  wait();
  look("combined");
  // Three of the five 401 and the single 402 are spent, and one 403 is gained.
  EXPECT_EQ((Ids{modCount(401), modCount(402), modCount(403)}), (Ids{2, 0, 1}));
  EXPECT_EQ(std::pair(stored().gold, UserData::Instance()->Gold), std::pair(1, 1));
  EXPECT_EQ(textAt("ResultName"), (Piece{Piece::Kind::Mod, 403}.nameWithColor()));
  go("ResultOK");
  EXPECT_FALSE(picked().isReady() || isShown("SourceMask"));
}

TEST_F(CombinationTest, GaugeWorksAfterClosingWhileHeld) {
  open(prepared::owning(Goods().AddSpray(9, 3).AddSpray(1, 2)), "SpraySplit");
  go("Source 0/All");
  EXPECT_EQ(hold("GaugeBack"), "");
  wait(0.5f);
  // The popup closes while the gauge is held, so the release below happens without it. The gauge
  // must not stay stuck when the popup opens again.
  back();
  letGo();
  const int chips = stored().chip;
  go("ToChipsButton");
  go("SpraySplit");
  go("AllNormal");
  go("AllRare");
  holdGauge();
  EXPECT_EQ(stored().chip, chips + 170);
  EXPECT_TRUE(stored().spray_info.empty());
}

TEST_F(CombinationTest, CombinedHeroesAreReset) {
  enterLobby(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(20, 20));
  UIViewManager::Instance()->PushView(View::mod, ModView::BuildInitData(14, 0));
  wait();
  EXPECT_TRUE(isShown("modRecommendButton"));
  go("ToChipsButton");
  go("HeroCombination");
  const Ids combined{13, 14, 15, 16}, rows = listed(Picking::HeroCombination);
  // Rows are named by their position, which doesn't follow the ids, so each hero is looked up in
  // the list first.
  for (const int id : combined)
    go("Source " + std::to_string(std::ranges::find(rows, id) - rows.begin()) + "/Plus", 0.1f);
  const int letters = UIDataManager::Instance()->messageCount();
  // Changes the language only in the stored account, which shows that the server writes the letter
  // in the account's language and not in that of the device.
  prepareAccount("Rowan", [](Account& account) { account.language = Lang::spa; });
  holdGauge(1.1f, 2.5f);
  look("new-hero");
  std::vector<std::string> returned;
  for (const int id : combined) {
    const HeroData& hero = *HeroData::GET(id);
    EXPECT_EQ(hero.Rank, 0);
    EXPECT_EQ(hero.IsOwn, stored().findHero(id) != nullptr);
    if (hero.IsOwn) returned.push_back(hero.GetName());
  }
  // All other heroes are owned already, so the new hero has to be one of the four just given away,
  // and exactly one of them is back.
  EXPECT_EQ(returned, std::vector{textAt("ResultHeroName")});
  EXPECT_EQ(UserData::Instance()->Gold, stored().gold);
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), letters + 1);
  const MessageData& letter = mail().back();
  EXPECT_EQ(letter.subject, game->tables.words.heroesLeft.title.at(Lang::spa));
  // The letter refunds what raising a hero from 0 to 20 costs, once for each of the four heroes.
  EXPECT_EQ(letter.gold, 4 * HeroUpgradeScript::GOODS_FOR_RANK(0, 20));
  EXPECT_EQ(letter.chip, 4 * HeroUpgradeScript::GOODS_FOR_TECH(0, 20));
  EXPECT_FALSE(isShown("modRecommendButton")) << "its hero was given away";
}

TEST_F(CombinationTest, CombinedItemsGainGrade) {
  logIn("Rowan", prepared::rich() + prepared::owning(Goods().AddItem({202, 201, 201, 201}).AddItem(210, 99)));
  // The order of the ids doesn't matter, and different items of the same grade may be mixed.
  EXPECT_EQ(ItemScript::GET(ask<ItemMix>("201,202,201,201").made)->Grade, 2);
  EXPECT_EQ(ask<ItemMix>("210,210,210,210").made, 210);
  // Item 210 combines into itself, so 99 - 4 + 1 = 96 remain.
  EXPECT_EQ((Piece{Piece::Kind::Item, 210}.owned()), 96);
  EXPECT_EQ(PlayerState::count(stored().item_info, 210), 96);
}

TEST_F(CombinationTest, OnlyKindsWithRoomAreMade) {
  // Fills every kind to its limit and then removes one copy of `kind`, so that this is the only
  // one with room. The comparison subtracts 1 for that mod and 0 for the others.
  const auto combineWithRoomFor = [this](int kind) {
    logIn(
        "Rowan", prepared::rich() + prepared::stocked(thing::mostCopies) + [=](PlayerState& account) {
          for (ModInfo& mod : account.mod_info) mod.c -= mod.i == kind;
        });
    return ask<ModMix>("401,401,401,402");
  };
  // Room for 401 doesn't help, because a kind that is being spent is not chosen as the result.
  EXPECT_EQ(combineWithRoomFor(401).E, codeOf(Error::NoRoom));
  EXPECT_EQ(stored().gold, UserData::Instance()->Gold) << "nothing was paid";
  EXPECT_EQ(combineWithRoomFor(405).made, 405);
}

TEST_F(CombinationTest, ServerRefusesInvalidRequests) {
  logIn(
      "Rowan", prepared::rich() + prepared::stocked(3) + prepared::allHeroes() + prepared::lineup({1}) +
                   [](PlayerState& account) { account.hero_work_info.exploration_hero[0] = 2; });
  // The whole account is compared afterwards, so a refused request that changed anything would be
  // noticed.
  const std::string before = storedText();
  // The cases include lists of unequal length, counts below 1 and more copies than the three
  // owned. In "101,101" with "2,2" each count is acceptable alone, but together they ask for 4.
  const std::pair<const char*, const char*> splits[] = {
      {"", ""},     {"101,102", "1"},   {"101", "-1"},      {"101", "0"}, {"101", "2000000000"},
      {"101", "4"}, {"101,401", "1,1"}, {"101,101", "2,2"}, {"999", "1"}, {"x", "1"},
  };
  for (const auto& [ids, counts] : splits) EXPECT_FALSE(ask<ModToChip>(ids, counts).IsSucceed()) << ids << counts;
  EXPECT_FALSE(ask<SprayToChip>("13", "1").IsSucceed());
  EXPECT_FALSE(ask<ItemToChip>("201", "1").IsSucceed());
  // Too few pieces, a piece of a lower rank, and four copies where three are owned.
  for (const char* ids : {"401,402,403", "401,402,403,301", "401,401,401,401"})
    EXPECT_FALSE(ask<ModMix>(ids).IsSucceed()) << ids;
  // Hero 15 is named twice, hero 1 is in the lineup and hero 2 is on an exploration.
  for (const char* ids : {"13,14,15,15", "13,14,15,1", "13,14,15,2", "13,14,15,4", "13,14,15,99"})
    EXPECT_FALSE(ask<HeroMix>(ids).IsSucceed()) << ids;
  EXPECT_EQ(storedText(), before);
  // A proper request succeeds with the same account, so the refusals above were not due to a lack
  // of gold.
  EXPECT_TRUE(ask<HeroMix>("13,14,15,16").IsSucceed());
}

TEST_F(CombinationTest, CombinationGivesHeroWithoutResearch) {
  logIn(
      "Rowan", prepared::rich() + prepared::allHeroes() + [](PlayerState& account) {
        std::erase_if(account.hero_info,
                      [](const HeroInfo& hero) { return hero.id == 9 || hero.id == 2 || hero.id == 3; });
        // Empties both lineups, so that they hold none of the heroes removed above or combined
        // below.
        for (auto& lineup : {&account.l_world, &account.l_league}) lineup->assign(lineup::members, 0);
      });
  const std::size_t letters = mail().size();
  // Three heroes are missing, but 9 is the one to be given.
  EXPECT_EQ(ask<HeroMix>("13,14,15,16").made, 9);
  // Heroes that were never raised leave nothing to refund, so no letter is sent, unlike in
  // `CombinedHeroesAreReset`.
  EXPECT_EQ(mail().size(), letters) << "nothing was spent on them";
}
