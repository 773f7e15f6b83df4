// What follows a battle or a week: explained rewards, advice, reward cards, and the rankings.
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "core/assets/resources.h"
#include "data/player/hero_data.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "rewards/history/reward_history.h"
#include "rewards/popup_reward.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "tour/tour_script.h"
#include "tutorial/talk_event.h"

namespace {

using Thing = RecordTypes::Kind;

// Expects that a battle has just been started. The limit can be set only once the fight has begun,
// as the time manager belongs to the battle. With 0.1 seconds left, the battle is lost whatever
// the heroes can do.
void runOutOfTime(TourDriver& player) {
  player.untilLoading().awaitFight(1);
  battle::hub()->gameTimeManager->SetTimeLimit(0.1f);
  player.awaitResult(3);
}

void atTheBoss(PlayerState& account) { account.stage(2).stage_now = 3; }

// Loses a battle so that the advice appears, then lets it equip the heroes and plays again. The
// second battle isn't cut short. The mods and the item have to be in the account, as there would
// be nothing to equip otherwise.
void takeAdvice(TourDriver& player) {
  // atTheBoss comes after stagesCompleted(1), so its place in stage 2 is the one that remains.
  player.arrive(prepared::heroesAt(20, 20) + prepared::stagesCompleted(1) +
                prepared::owning(Goods().AddMod({201, 204, 302}).AddItem(101)) + atTheBoss);
  player.go("Battles/World", 1).go("Stages/Stage2", 1).go("BattleButton", 0);
  runOutOfTime(player);
  player.look("advice").go("AutoEquipButton").look("who").go("Improve0").look("comparison");
  player.go("StartAutoEquipButton", 1.5f).look("equipped");
  player.go("startButton", 0).untilLoading().awaitResult();
  player.go("RewardGold").look("gold").go("DetailPanel/Close").go("RewardSync").look("sync");
}

// Equips a mod that a battle brings. Nearly every second victory does, and a completed stage can be repeated.
void wearAWonMod(TourDriver& player) {
  player.arrive(prepared::heroesAt(20, 20) + prepared::stagesCompleted(1));
  player.go("Battles/World", 1).go("Stages/Stage1", 1).go("BattleButton", 0).untilLoading().awaitResult();
  // With the battle above there are up to 11 victories. At about one mod in two victories, all of
  // them miss only about once in 2000 runs, and then the press on RewardMod below finds nothing.
  for (int tries = 0; tries < 10 && !engine::findShown("RewardMod"); ++tries)
    player.go("startButton", 0).untilLoading().awaitResult();
  // Mod and hero are noted down now, because the result is gone after the new login. The hero is
  // the first in the list and has to be the one that Give0 stands for.
  const int mod = battle::hub()->ResultUIManager->resultUiData->mod_id;
  const int hero = battle::hub()->ResultUIManager->GetHeroDataList().front()->ID();
  player.go("RewardMod").look("offer").go("EquipButton").look("for-whom").go("Give0", 0.4f).look("given").wait(1);
  player.expect(!engine::findShown("RewardMod"), "its slot is gone");
  player.logInAgain();
  // Looks at the first slot only, so the won mod has to go there. The hero comes from heroesAt()
  // and stagesCompleted(), which were given no mods.
  player.expect(HeroData::GET(hero)->ModID.front() == mod, "the hero wears it after a restart");
}

// Shows reward cards made by code, as no ball is certain to contain the rarest ones.
void turnCards(TourDriver& player) {
  player.arrive();
  const auto card = PopupRewardItem::GET_REWARD;
  // Opens the popup with the given cards. The last argument is what ReOpen does, so a deal can
  // bring on the next one.
  const auto deal = [](const PopupReward::Rewards& cards, const PopupReward::Action& again) {
    PopupReward::OPEN({}, PopupReward::OpenType::ball_super, false, "12", cards, {}, again);
  };
  // ReOpen deals the second hand, whose own action is empty, so no third one follows. The lambda
  // refers to local variables, which is possible because ReOpen is pressed before turnCards()
  // ends.
  deal({card(Thing::Gold, 1200), card(Thing::Hero, 4), card(Thing::Mod, 302)},
       [&] { deal({card(Thing::Spray, 3), card(Thing::Item, 103), card(Thing::Skin, 1)}, {}); });
  // The waits follow the animation of the cards. Counted from the start, the pictures come after
  // 0.95, 2.85 and 3.65 seconds, and the first ReOpen after 4.65. If the animation changes, they
  // have to change too.
  player.wait(0.95f).look("turning").wait(1.9f).look("secret").wait(0.8f).look("hero").wait(1);
  player.go("ReOpen", 3.5f).look("three").go("ReOpen", 1.2f);

  // The history is built from its prefab and filled by hand, so no balls have to be opened. It
  // needs the PopCanvas of the current scene as its parent.
  const GameObject panel = copy(Resources::Load<engine::SceneObject>("RewardHistory"), engine::findObject("PopCanvas"));
  RewardHistory& history = *panel->get<RewardHistory>();
  // Mod 101 is in the list twice, so the sums have a duplicate to count. Both batches are added
  // before Show(), which presents them together.
  history.AddResource(AddResourceData().AddGold(1200).AddMod({302, 101, 101, 204}));
  history.AddResource(AddResourceData().AddChip(14).AddSpray(3).AddItem(103).AddSkin(1));
  history.Show(RelayStationView::BallKind::Super, {});
  player.wait(0.6f).look("sums").go("HistoryAllPanel/Mod").look("chosen");
  player.go("Buttons/Button").look("list").go("Buttons/Close");
}

// Waits until Ann is there and has finished her sentence. The first test is needed because there
// is no TalkEvent until she appears. A tap while she is typing wouldn't yet lead on to the reward.
void hearAnn(TourDriver& player) {
  player.until([] { return engine::findFirst<TalkEvent>() && !engine::findFirst<TalkEvent>()->isTyping(); }, 0.6f);
}

void collectAWeek(TourDriver& player) {
  player.arrive().prepareAccount(player.nickname(), [](PlayerState& account) {
    // Adds to the record and doesn't replace it, so what the account had before still counts.
    account.record_info.TotalWorldWin += 400;
    account.exp += 300;
  });
  player.passTime(std::chrono::days(5)).logInAgain();
  closeLoginPopups(player.app());
  // These 2 wins come after the five days and the new login, so they are kept apart from the 400
  // before them.
  player.prepareAccount(player.nickname(), [](PlayerState& account) { account.record_info.TotalWorldWin += 2; });
  player.go("Menu/Missions").back(1.2f).look("toast").wait(6).go("WeeklyReward", 0);
  hearAnn(player);
  player.look("ann").go("talkEvent/Tap").look("reward").go("RewardButton", 0.3f).look("collected").wait(0.5f);
  // Ann speaks again for the next kind, so her text has to be awaited a second time before the
  // tap.
  player.go("NextKind", 0);
  hearAnn(player);
  player.go("talkEvent/Tap").go("MyRank").go("Boards/Help").look("help").go("Sort", 1.5f).look("month");
}

const TourScript advice(TourScript::Rewards, "advice", takeAdvice);
const TourScript wonMod(TourScript::Rewards, "won-mod", wearAWonMod);
const TourScript cards(TourScript::Rewards, "cards", turnCards);
const TourScript rankings(TourScript::Rewards, "rankings", collectAWeek);

}  // namespace
