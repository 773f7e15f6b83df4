#include "rewards/popup_reward.h"

#include "core/sound/sound_manager.h"
#include "core/ui/popup.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "engine/device/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/inspect.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "online_test.h"
#include "rewards/history/reward_history.h"

using namespace engine;

namespace {

using Thing = RecordTypes::Kind;
using Lines = std::vector<std::string>;

constexpr int plainMod = 101, rareMod = 201, legendaryMod = 301, superMod = 401, legendaryItem = 201, maren = 1;
constexpr float dealingTime = 1.7f, secretTime = 2.6f;  // seconds, with some margin

struct PopupRewardTest : OnlineTest {
  PopupRewardTest() {
    logIn();
    canvas->add<Canvas>();
    create("SoundManager")->add<SoundManager>();
  }
  ~PopupRewardTest() override { EXPECT_EQ(log.all(), ""); }

  Ref<PopupReward> open(std::vector<std::pair<Thing, int>> things, bool isAuto = false, bool canGoOn = true) {
    PopupReward::Rewards cards;
    for (const auto& [type, value] : things) cards.push_back(PopupRewardItem::GET_REWARD(type, value));
    const PopupReward::Action again = [this] { ++reOpened; };
    return PopupReward::OPEN(
        {}, PopupReward::OpenType::ball, isAuto, "12", cards, [this] { ++results; }, canGoOn ? again : nullptr);
  }
  static Lines captions() {
    Lines lines;
    for (const Ref<PopupRewardItem>& card : findAll<PopupRewardItem>()) lines.push_back(card->Value->text());
    return lines;
  }

  const GameObject canvas = create("PopCanvas");
  int results = 0, reOpened = 0;
};

TEST_F(PopupRewardTest, RareCardsAreGoldenAndSlow) {
  const auto sprays = SprayScript::GET_LIST();
  const int legendarySpray = (*std::ranges::find(sprays, UIDefine::LEGENDARY, &SprayScript::Rank))->ID;
  const std::tuple<Thing, int, bool, bool> cases[] = {{Thing::Mod, rareMod, false, false},
                                                      {Thing::Mod, legendaryMod, true, false},
                                                      {Thing::Mod, superMod, true, true},
                                                      {Thing::Item, legendaryItem, true, true},
                                                      {Thing::Spray, legendarySpray, true, false},
                                                      {Thing::Hero, maren, true, true},
                                                      {Thing::Hero, 0, false, false},
                                                      {Thing::Gold, superMod, false, false}};
  for (const auto& [type, value, isGolden, isSlow] : cases) {
    EXPECT_EQ(PopupReward::isSpecialCheck(type, value), isGolden) << value;
    EXPECT_EQ(PopupReward::isSpecialDirectionCheck(type, value), isSlow) << value;
  }
}

TEST_F(PopupRewardTest, SecretCardsOpenInTurn) {
  const Ref<PopupReward> popup = open({{Thing::Hero, maren}, {Thing::Gold, 1200}, {Thing::Mod, superMod}});
  app->runFor(dealingTime);
  EXPECT_EQ(captions(), (Lines{"?", "1,200", "?"}));
  app->runFor(secretTime);
  EXPECT_EQ(captions(), (Lines{"Maren", "1,200", "?"}));
  EXPECT_NE(press("ReOpen"), "");
  popup->OnClick();
  EXPECT_FALSE(popup->getIsDone());
  app->runFor(secretTime);
  EXPECT_EQ(captions().back(), ModScript::GET(superMod)->GetNameWithColor());
  EXPECT_EQ(faultsInSight(), Lines());

  ASSERT_EQ(press("ReOpen"), "");
  popup->OnClickReOpen();
  app->runFor(1);
  EXPECT_EQ(reOpened, 1);
  EXPECT_EQ(open({{Thing::Chip, 7}}), popup);
  app->runFor(dealingTime);
  EXPECT_EQ(captions(), Lines{"7"}) << "the three cards are put away";

  ASSERT_EQ(press("Leave"), "");
  EXPECT_EQ(results, 1);
  const Ref<PopupReward> next = open({{Thing::Chip, 8}}, false, false);
  app->runFor(dealingTime);
  EXPECT_FALSE(popup);
  EXPECT_FALSE(next->openTypeImage->object().active()) << "no ball is spent";
  ASSERT_EQ(press("ReOpen"), "");
  next->OnClick();
  EXPECT_EQ(results, 2);
}

TEST_F(PopupRewardTest, EnterClosesButOpensNoBall) {
  const auto pressEnter = [this] {
    input().feedKeyDown(Key::Enter);
    input().feedKeyUp(Key::Enter);
    app->runFor(1);
  };
  open({{Thing::Gold, 1}});
  app->runFor(dealingTime);
  pressEnter();
  EXPECT_EQ(reOpened, 0);
  open({{Thing::Gold, 2}}, false, false);
  app->runFor(dealingTime);
  pressEnter();
  EXPECT_EQ(results, 1);
}

TEST_F(PopupRewardTest, LeavingIsPossibleWhenCardsAreLate) {
  open({{Thing::Gold, 1}});
  app->runFor(dealingTime);
  ASSERT_EQ(press("ReOpen"), "");
  app->runFor(5);
  EXPECT_NE(press("Leave"), "");
  app->runFor(6);
  ASSERT_EQ(press("Leave"), "");
  EXPECT_EQ(results, 1);
}

TEST_F(PopupRewardTest, BackKeyStopsAutomaticOpening) {
  open({{Thing::Gold, 1}}, true);
  app->runFor(dealingTime + 0.5f);
  EXPECT_EQ(reOpened, 1);
  const Ref<PopupReward> popup = open({{Thing::Gold, 2}}, true);
  PopupManager::Instance()->ClosePopup();
  app->runFor(3);
  EXPECT_EQ(reOpened, 1);
  EXPECT_EQ(results, 0);
  PopupManager::Instance()->ClosePopup();
  EXPECT_EQ(results, 1);
  EXPECT_TRUE(popup->getIsDone());
}

TEST_F(PopupRewardTest, InvalidCardCountEndsPopup) {
  const Ref<PopupReward> popup = open({{Thing::Gold, 1}});
  EXPECT_FALSE(open({{Thing::Gold, 1}, {Thing::Chip, 1}}));
  EXPECT_FALSE(popup);
  EXPECT_EQ(results, 1);
}

TEST_F(PopupRewardTest, HistorySumsRunAndListsByRank) {
  const Ref<RewardHistory> history = copy(Resources::Load<SceneObject>("RewardHistory"), canvas)->get<RewardHistory>();
  history->AddResource(AddResourceData().AddGold(1'234'000).AddMod(plainMod).AddHero(maren));
  history->AddResource(AddResourceData().AddGold(567).AddMod({rareMod, plainMod}).AddHero(maren));
  history->Show(RelayStationView::BallKind::Super, [this] { ++results; });
  app->frames(2);
  EXPECT_EQ((Lines{history->OpenCount->text(), history->GoldCount->text(), history->ModCount[0]->text(),
                   history->HeroCount->text()}),
            (Lines{"-2", "1,234,567", "2", "2"}));
  EXPECT_EQ(faultsInSight(), Lines());

  EXPECT_FALSE(history->Button->interactable());
  const auto listOf = [&](const char* tile) {
    Lines names;
    EXPECT_EQ(press(tile), "");
    EXPECT_EQ(press("Buttons/Button"), "");
    app->frames(2);
    for (const Ref<RewardHistoryRow>& row : findAll<RewardHistoryRow>()) names.push_back(row->Name->text());
    EXPECT_EQ(press("Buttons/Button"), "");
    return names;
  };
  EXPECT_EQ(listOf("HistoryAllPanel/Mod"), (Lines{ModScript::GET(rareMod)->GetNameWithColor() + " x 1",
                                                  ModScript::GET(plainMod)->GetNameWithColor() + " x 2"}));
  EXPECT_EQ(listOf("HistoryAllPanel/ETC"), (Lines{"Maren", "Maren"}));
  EXPECT_EQ(press("HistoryAllPanel/Item"), "");
  EXPECT_FALSE(history->Button->interactable());

  ASSERT_EQ(press("Buttons/Close"), "");
  app->runFor(0.6f);
  EXPECT_EQ(results, 1);
  EXPECT_EQ(history->addCount, 0);
  EXPECT_FALSE(history->object().active());
}

}  // namespace
