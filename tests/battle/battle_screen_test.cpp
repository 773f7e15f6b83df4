#include "battle/buffs/ibuff.h"
#include "battle/chain/chain_attack_result_ui.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/death_directing.h"
#include "battle/fx/floating_number.h"
#include "battle/fx/shadow_script.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battle_actor.h"
#include "battle/hud/battle_hero_info.h"
#include "battle/hud/battle_loading_scene_prefab.h"
#include "battle/hud/battle_manager.h"
#include "battle/hud/battle_menu.h"
#include "battle/hud/battle_slot.h"
#include "battle/hud/battle_title.h"
#include "battle/hud/hero_state_manager.h"
#include "battle/hud/hp_bar.h"
#include "battle/hud/setting_panel.h"
#include "battle/hud/skill_panel.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle_test.h"
#include "core/assets/object_pool.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_string.h"
#include "engine/motion/animator.h"
#include "engine/scene/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/inspect.h"
#include "engine/ui/press.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "engine/view/things.h"
#include "heroes/hero_prt.h"
#include "lobby/user_banner.h"
#include "modes/campaign/league/league_loader.h"
#include "rules/battles.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

struct BattleScreenTest : BattleTest {
  static BattleManager& screen() { return *hub().battleManager; }
  static BattleSlot& slot(int index) { return *screen().battleSlot.at(std::size_t(index)); }
  static GameObject hero(int index) { return factory().HeroManager->heros.at(std::size_t(index)); }
  static BattleActor::Hero& actor(int index) { return *hero(index)->get<BattleActor::Hero>(); }

  void startFight() {
    startStage(2, 1);
    app->runFor(2);
  }
  static std::string textsIn(const GameObject& holder) {
    std::string all;
    for (const Ref<Text>& text : holder->getAllInChildren<Text>(SceneObject::Search::ActiveOnly)) all += text->text();
    return all;
  }
  // Returns a buff of this percentage with this remaining time.
  static BuffPtr bonus(float percent, float secondsLeft) {
    auto row = std::make_shared<BuffScript>();
    row->Kind = Unit::BUFF_KIND(std::ranges::find(BuffString::GET_LIST(), "%", &BuffString::type)->get()->id);
    row->Value = percent;
    auto buff = std::make_shared<IBuff>();
    buff->Script = row;
    buff->removeTime = secondsLeft;
    return buff;
  }
};

TEST_F(BattleScreenTest, TitleShowsTimeAndSections) {
  startFight();
  BattleTitle& title = *screen().battleTitle;
  for (const auto& [time, shown] : {std::pair(-3.f, "00:00"), {59.99f, "00:59"}, {125.9f, "02:05"}, {3599, "59:59"}}) {
    screen().UpdateTimer(time);
    EXPECT_EQ(textsIn(title.PVETitle->find("Clock")), shown);
  }
  const auto lit = [&title] {
    std::string marks;
    for (const auto& piece : title.waveUI->children())
      marks += !piece->child(0) ? '-' : piece->child(0)->active() ? 'X' : 'o';
    return marks;
  };
  EXPECT_EQ(lit().substr(0, 3), "X-o");
  screen().UpdateSectionUI(2);
  screen().UpdateSectionUI(99);
  EXPECT_EQ(lit().substr(0, 3), "X-X");
}

TEST_F(BattleScreenTest, BossInfoIsShownBeforeFirstHit) {
  openField();
  const Ref<StageUnitStatus> boss = place(100, RED, {12, 0, 7}, NO_AI)->get<StageUnitStatus>();
  screen().InitMobInfo(boss);
  screen().TurnOnMobInfo();
  app->runFor(0.6f);
  const BattleTitle& title = *screen().battleTitle;
  EXPECT_EQ(title.mobHP->text(), "100%");
  EXPECT_EQ(title.mobImage->alpha() * title.mobImage->color().a, 1);
  boss->updateCurrentHP(boss->GetCurrentHP() - 1);
  EXPECT_EQ(title.mobHP->text(), "1%");
}

TEST_F(BattleScreenTest, EmptySlotsAndLockedSkillsAreSkipped) {
  setLineup({1, 2, 0, 0, 0}, 9);
  startFight();
  EXPECT_EQ(screen().bottomBar->childCount(), 2);
  EXPECT_EQ(slot(1).nameText->text(), "Tobin");
  actor(0).ChangeMaxBattlePoint(4, 4);
  actor(0).ChangeBattlePoint(4, 4);
  EXPECT_TRUE(slot(0).skillPanel[0]->IsReady());
  EXPECT_TRUE(slot(0).skillPanel[1]->Lock->object().active() && !slot(0).skillPanel[1]->IsReady());
  screen().TurnChainButton(-1);
  EXPECT_EQ(log.all(), "");
}

TEST_F(BattleScreenTest, SlotFollowsDeathAndRevival) {
  openField();
  const Ref<StageUnitStatus> status = place(1, BLUE, {8, 0, 7}, NO_AI)->get<StageUnitStatus>();
  status->updateCurrentHP(status->GetBaseHP() / 4);
  EXPECT_NEAR(slot(0).hpBar->lifeImage->fill(), 0.75f, 0.01f);
  EXPECT_EQ(slot(0).hpBar->lifeText->text(), std::to_string(status->GetCurrentHP()));

  const SkillPanel& skill = *slot(0).skillPanel[0];
  actor(0).ChangeMaxBattlePoint(40, 40);
  actor(0).ChangeBattlePoint(30, 0);
  actor(0).ChangeBuffList(true, false);
  EXPECT_TRUE(slot(0).buff->object().active());
  app->runFor(0.6f);
  EXPECT_FLOAT_EQ(skill.BlackPanel->fill(), 0.25f);

  actor(0).PlayDie();
  EXPECT_TRUE(slot(0).heroPRT->FaceImage->material());
  EXPECT_FALSE(slot(0).buff->object().active() || slot(0).debuff_bw->object().active());
  actor(0).playRevival();
  EXPECT_FALSE(slot(0).heroPRT->FaceImage->material());
  EXPECT_TRUE(slot(0).buff->object().active() && slot(0).debuff_bw->object().active());
  EXPECT_TRUE(skill.BlackPanel->object().active());
  EXPECT_FALSE(skill.Effects->active()) << "it is as far from ready as it was";
}

TEST_F(BattleScreenTest, SkillIsReadyWithEnoughPoints) {
  openField();
  place(1, BLUE, {8, 0, 7}, NO_AI);
  SkillPanel& panel = *slot(0).skillPanel[0];
  actor(0).ChangeMaxBattlePoint(6, 6);
  actor(0).ChangeBattlePoint(4, 0);
  EXPECT_FALSE(panel.IsReady());
  actor(0).ChangeMaxBattlePoint(3, 3);
  actor(0).ChangeBattlePoint(4, 0);
  EXPECT_TRUE(panel.IsReady()) << "the cost has dropped below the points";

  HeroSkill passive;
  passive.Sort = HeroSkill::SORT::PASSIVE;
  panel.SetData(passive, true);
  actor(0).ChangeMaxBattlePoint(2, 6);
  actor(0).ChangeBattlePoint(2, 0);
  EXPECT_FALSE(panel.IsReady() || panel.BlackPanel->object().active());
}

TEST_F(BattleScreenTest, HiddenBottomBarClosesHeroInfo) {
  startFight();
  screen().openHeroInfo(0);
  screen().TurnChainButton(1);
  screen().setBottomBarActive(false);
  EXPECT_FALSE(screen().closeInfoButton->object().active());
  screen().TurnChainButton(-1);
  screen().setBottomBarActive(true);
  EXPECT_FALSE(slot(0).battleHeroInfo->object().active() || slot(1).chainButton->object().active());
  EXPECT_EQ(log.all(), "");
}

TEST_F(BattleScreenTest, HeroInfoOpensOneAtATime) {
  startFight();
  const auto open = [] {
    std::string which;
    for (int i = 0; i < 5; ++i) which += slot(i).battleHeroInfo->isActive ? std::to_string(i) : "";
    return which;
  };
  for (const auto& [button, after] : {std::pair("BattleSlot0", "0"),
                                      {"BattleSlot3", "3"},
                                      {"BattleSlot3", ""},
                                      {"BattleSlot0", "0"},
                                      {"CloseInfoButton", ""}}) {
    EXPECT_EQ(press(button), "");
    app->runFor(0.3f);
    EXPECT_EQ(open(), after) << button;
    if (after == std::string("3")) picture("hero-information");
  }
  screen().openHeroInfo(4);
  EXPECT_TRUE(PopupManager::Instance()->ClosePopup()) << "the back key closes it, too";
  EXPECT_EQ(open(), "");
  screen().openHeroInfo(2);
  for (const auto step : {&BattleManager::TurnChainButton, &BattleManager::openHeroInfo}) {
    (screen().*step)(2);
    EXPECT_EQ(open(), "") << "the chain button stands there";
    EXPECT_FALSE(screen().closeInfoButton->object().active()) << "it would swallow the next touch";
  }
}

TEST_F(BattleScreenTest, BuffListAddsUpPercentagesOfAKind) {
  openField();
  place(1, BLUE, {8, 0, 7}, NO_AI);
  BattleHeroInfo& info = *slot(0).battleHeroInfo;
  const BuffPtr ten = bonus(10, 5), fifteen = bonus(15, 3), less = bonus(-40, 2);
  const auto line = [&ten](float value, float timer) {
    return BuffString::GET(int(ten->Script->Kind))->BuffToString(value, timer, 0);
  };
  slot(0).HeroInfo(Buffs{ten});
  actor(0).addBuff(fifteen);
  EXPECT_EQ(textsIn(info.BuffContents), line(25, 3));
  actor(0).removeBuff(fifteen);
  ten->removeTime = 4;
  info.RefreshBuff();
  EXPECT_EQ(textsIn(info.BuffContents), line(10, 4));
  ten->removeTime = battleTimeLimit + 1;
  info.RefreshBuff();
  EXPECT_EQ(textsIn(info.BuffContents), line(10, 0)) << "a card for a round has no time of its own";
  actor(0).removeBuff(ten);
  actor(0).addBuff(less);
  EXPECT_EQ(textsIn(info.BuffContents), "");
  EXPECT_EQ(textsIn(info.DebuffContents), line(-40, 2));
  slot(0).HeroInfo({});
  slot(0).HeroInfo(Buffs{ten, less});
  EXPECT_EQ(textsIn(info.BuffContents), "");
  EXPECT_EQ(textsIn(info.DebuffContents), line(-30, 2)) << "the sum decides which column the line is in";

  const BuffPtr threshold = std::make_shared<IBuff>();
  threshold->Script = BuffScript::GET(1403);
  threshold->removeTime = threshold->Script->Timer;
  actor(0).addBuff(threshold);
  EXPECT_EQ(textsIn(info.BuffContents), threshold->Script->BuffToString()) << "its time is the id of another buff";
}

TEST_F(BattleScreenTest, BuffLineCountsDownByItself) {
  openField();
  const BuffPtr ten = bonus(10, 0.15f);
  BattleHeroInfo::BuffData line{hub().battleManager->battleTitle->syncText, ten, 10, 0, ten->removeTime};
  const auto text = [&ten](float timer) { return BuffString::GET(int(ten->Script->Kind))->BuffToString(10, timer, 0); };
  line.SetText();
  EXPECT_EQ(line.buffText->text(), text(0.15f));
  for (int tick = 0; tick < 2; ++tick) line.RefreshText();
  EXPECT_EQ(line.buffText->text(), text(0));
}

TEST_F(BattleScreenTest, LineupCanBeMadeWithoutBattle) {
  setLineup({1, 0, 3, 0, 0});
  openField();
  const BattleActors::Heroes heroes = screen().battleActors->LoadHeroesForPlayer(BattleLoader::LeagueLoader());
  std::string made;
  for (const auto& hero : heroes) made += hero ? std::to_string(hero->GetHeroData()->ID()) : "-";
  EXPECT_EQ(made, "1-3--");
  EXPECT_EQ(heroes[2]->object().name, "oda(Clone)");
}

TEST_F(BattleScreenTest, PauseIsDelayedAndSkippedAfterBattleEnd) {
  startFight();
  screen().ClickPauseButton();
  EXPECT_TRUE(screen().IsLockPauseButton());
  EXPECT_TRUE(app->runUntil([] { return gameClock().timeScale == 0; }, 0.5f));
  screen().ClickPauseButton();
  EXPECT_EQ(gameClock().timeScale, 1);

  screen().ClickPauseButton();
  controller().isOver = true;
  app->runFor(0.5f);
  EXPECT_EQ(gameClock().timeScale, 1);
  EXPECT_FALSE(screen().IsLockPauseButton());
}

TEST_F(BattleScreenTest, BatterySavingKeepsPause) {
  startFight();
  screen().ClickPauseButton();
  EXPECT_TRUE(app->runUntil([] { return gameClock().timeScale == 0; }, 0.5f));
  TutorialManager::Instance()->isPause = true;
  screen().ClickBatterySavingButton();
  EXPECT_FALSE(BatterySavingManager::Instance()->IsSavingMode());
  TutorialManager::Instance()->isPause = false;
  for (const bool isSaving : {true, false}) {
    screen().ClickBatterySavingButton();
    EXPECT_EQ(BatterySavingManager::Instance()->IsSavingMode(), isSaving);
    app->frames(30);
    EXPECT_EQ(gameClock().timeScale, 0);
    EXPECT_EQ(battle::mapSetting()->settingPanel->object().activeInTree(), !isSaving) << "needed to resume";
  }
}

TEST_F(BattleScreenTest, PauseOpensPanelThatPowerSavingClosed) {
  openField();
  const GameObject panel = battle::mapSetting()->settingPanel->object();
  panel->setActive(true);
  screen().ClickPauseButton();
  for (int press = 0; press < 2; ++press) screen().ClickBatterySavingButton();
  EXPECT_FALSE(panel->active());
  EXPECT_TRUE(app->runUntil([] { return gameClock().timeScale == 0; }, 0.5f));
  EXPECT_TRUE(panel->active());
}

TEST_F(BattleScreenTest, GaugeFollowsItsUnit) {
  openField();
  const GameObject unit = place(1, BLUE, {8, 0, 7}, NO_AI);
  HeroStateManager& state = *unit->get<HeroStateManager>();
  state.InitHpGauge(HeroStateManager::SUMMON);
  const GameObject gauge = state.hpGauge;
  for (const auto& [left, shown] : {std::pair(7.8f, "7"), {1, "1"}, {0.37f, "0.3"}}) {
    state.UpdateTimer(left);
    EXPECT_EQ(textsIn(gauge), shown);
  }
  SettingManager::Instance()->settingData.local = Lang::spa;
  state.UpdateTimer(0.37f);
  EXPECT_EQ(textsIn(gauge), "0,3");

  CameraManager& camera = *factory().CameraManager;
  camera.start(camera.updateMainCameraZoomIn(unit));
  for (int frame = 0; frame < 10; ++frame) {
    app->frame();
    EXPECT_NEAR(gauge->position().x, camera.getUICameraPos(unit->position() + axis::up * 1.8f).x, 1);
  }
  unit->setActive(false);
  EXPECT_FALSE(gauge->active());
  unit->setActive(true);
  EXPECT_TRUE(gauge->active());
  destroy(unit);
  EXPECT_FALSE(gauge);
}

TEST_F(BattleScreenTest, UnitsInLineAreShownSideBySide) {
  openField();
  const Vec3 front(8, 0, 6), back(8, 0, 6.8f);
  const GameObject one = place(1, BLUE, front, NO_AI), other = place(2, BLUE, back, NO_AI);
  app->runFor(2);
  picture("side_by_side");
  const auto shownAt = [](const GameObject& unit) { return unit->position() + unit->get<ShadowScript>()->aside(); };
  EXPECT_GT(std::abs(shownAt(one).x - shownAt(other).x), 0.3f);
  EXPECT_EQ(one->position(), front) << "the fight goes on as it would";
  EXPECT_EQ(other->position(), back);
  const auto gaugeOf = [](const GameObject& unit) { return unit->get<HeroStateManager>()->hpGauge->position(); };
  EXPECT_GE(gaugeOf(other).y - gaugeOf(one).y, 11);

  other->setPosition({8, 0, 12});
  app->runFor(1);
  EXPECT_EQ(shownAt(one), front);
}

TEST_F(BattleScreenTest, PooledNumberIsReset) {
  openField();
  const GameObject unit = place(101, RED, {12, 0, 7}, NO_AI);
  const auto show = [&unit](int damage, bool isChain) {
    const GameObject number = ObjectPool::Instance()->doInstantiate(hub().MobFxNumberCritical);
    number->setParent(hub().getEffect2dDamageParent(true));
    number->get<DamageFontHandler>()->Show(damage, unit, isChain);
    return number->getInChildren<Text>();
  };
  const Ref<Text> zero = show(0, false);
  EXPECT_EQ(zero->color(), (Color{1, 1, 1, 1}));
  EXPECT_FLOAT_EQ(zero->object().localScale().x, 0.7f);
  app->runFor(2.1f);

  setTimeScale(0.001f);
  const Ref<Text> again = show(50, true);
  EXPECT_EQ(again, zero);
  EXPECT_NE(again->color(), (Color{1, 1, 1, 1}));
  EXPECT_EQ(again->object().localScale().x, 1);
  EXPECT_TRUE(app->runUntil([&again] { return !again->object().activeInTree(); }, 2.1f))
      << "a chain attack's number runs on real time";
}

TEST_F(BattleScreenTest, KillBannersFollowInRealTime) {
  openField();
  DeathDirecting& banner = *hub().DeathDirecting;
  const auto maren = std::make_shared<HeroData>(1, 0, 0), tobin = std::make_shared<HeroData>(2, 0, 0);
  const auto shown = [&banner] { return banner.leftHeroImage->sprite()->name + " " + banner.animator->currentState(); };
  banner.init(true, maren, nullptr);
  EXPECT_FALSE(banner.object().active());

  const float slow = 0.05f;
  setTimeScale(slow);
  banner.init(true, maren, tobin);
  banner.init(false, maren, tobin);
  app->runFor(slow);
  EXPECT_EQ(shown(), "f_maren DeathDirectingBlue");
  app->runFor(1.6f * slow);
  picture("kill-banner");
  EXPECT_EQ(shown(), "f_tobin DeathDirectingRed");
  EXPECT_EQ(banner.leftHeroImage->object().localEuler(), Vec3(0)) << "the one who fell before has left no trace";
  app->runFor(slow);
  EXPECT_FALSE(banner.object().active());

  ChainAttackResultUI& cards = *hub().battleManager->chainAttackResultUI;
  cards.SetCount(1);
  cards.SetFace(0, maren, 1170);
  cards.object().setActive(true);
  banner.init(false, maren, tobin);
  app->runFor(slow);
  picture("kill-banner-after-chain");
  EXPECT_LT(banner.object().rectangle()->corners()[1].y, cards.child[0]->object().rectangle()->corners()[0].y)
      << "the blow that ends a boss is often a chain attack's";
}

TEST_F(BattleScreenTest, DuelLoadingPanelShowsBothPlayers) {
  using Loading = BattleLoadingScenePrefab;
  const GameObject panel = copy(Resources::Load<SceneObject>("BattleLoadingScenePrefab"));
  Loading& loading = *panel->get<Loading>();
  Loading::SetInfo(GameMaster::LEAGUE, {.left = {"b3;Night Readers;Rowan;12", {"maren", "tobin", "quill"}},
                                        .right = {"777;;Wren;", {"thessa", "", "bastion"}}});
  panel->setActive(true);
  app->frames(2);
  picture("duel-loading");
  EXPECT_EQ(textsIn(loading.LeftBanner->object()), "RowanNight Readers12");
  EXPECT_EQ(loading.LeftBanner->Icon->sprite()->name, "b_i_3");
  EXPECT_EQ(textsIn(loading.RightBanner->object()), "Wren");
  EXPECT_EQ(loading.RightBanner->Icon->sprite()->name, "b_i_999") << "in place of one that isn't known";
  EXPECT_EQ(loading.RightHeroes.at(2)->sprite()->name, "f_bastion");
  EXPECT_EQ(faultsInSight(), std::vector<std::string>{});

  loading.RightBanner->SetData("1;Clan;Nick");
  EXPECT_EQ(textsIn(loading.RightBanner->object()), "Wren");
  Loading::SetInfo(GameMaster::CONQUEST, {});
  loading.Init();
  EXPECT_EQ(textsIn(loading.LoadingScene), "");
}

TEST_F(BattleScreenTest, ShadowShrinksAsUnitRises) {
  openField();
  const GameObject unit = place(1, BLUE, {8, 0, 7});
  app->runFor(1.5f);
  const Ref<FigureRenderer> figure = unit->getInChildren<FigureRenderer>();
  EXPECT_EQ(figure->shadow, 1);
  const GameObject chest = unit->findByName("ModelChest");
  for (const auto& [height, share] : {std::pair(3.f, 1 / 3.f), {-0.1f, 0}}) {
    chest->setPosition({8, height, 7});
    app->frame();
    EXPECT_NEAR(figure->shadow, share, 0.01f);
  }
}
