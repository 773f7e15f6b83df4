/*
 * Plays out hero speech and battle sounds without a real battle. The fixture builds the managers
 * by hand, registers them through FactoryManager and keeps the flags of the battle, which the
 * tests switch to hold speech back or let it through. Heroes come from addHero. Speech is observed
 * as the Text below the bubble object, and sounds as the AudioSource components that are playing
 * at that moment. What a test logs counts against it when the fixture is torn down.
 */
#include <algorithm>

#include "../game_test.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/ai/stage_unit_controller.h"
#include "battle/buffs/stage_unit_status.h"
#include "battle/fx/camera_manager.h"
#include "battle/setup/flow/stage_play_controller.h"
#include "battle/setup/loading/factory_manager.h"
#include "core/sound_handler.h"
#include "core/sound_manager.h"
#include "core/stage_sound_manager.h"
#include "data/hero_data.h"
#include "data/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

// Without a slash, rfind gives npos, and adding 1 wraps around to 0, so the whole name is kept.
// "a/b/hit_1_2" gives "hit_1_2".
std::string nameOf(const Ref<SoundClip>& clip) { return clip->name.substr(clip->name.rfind('/') + 1); }

// `hub` and `bubbles` have initialisers in the class, so they exist before the constructor body
// adds components to them.
struct BattleSoundTest : GameTest {
  BattleSoundTest() {
    addContentFolders();
    auto factory = std::make_unique<FactoryManager>();
    factory->PlayController = battle = hub->add<StagePlayController>();
    battle->setEnabled(false);  // only its flags are asked
    factory->ResourceManager = hub->add<StageResourceManager>();
    factory->CameraManager = create("CameraManager", templateRoot())->add<CameraManager>();
    factory->ResourceManager->soundMananger = create("SoundManager")->add<SoundManager>();
    factory->ResourceManager->unitController = units = hub->add<StageUnitController>();
    factory->ResourceManager->BubbleUI = bubbles;
    bubbles->add<Canvas>();
    // The factory is given away here, so its fields have to be filled in before this line.
    FactoryManager::SetFactorMananger(std::move(factory));
    stage = hub->add<StageSoundManager>();
    battle->isStart = battle->isPlay = true;
  }
  ~BattleSoundTest() override {
    // Runs after the body of each test, so a test that leaves something in the log fails even if
    // its own checks passed.
    EXPECT_EQ(log.all(), "");
    // The factory is registered statically and would outlive the fixture, with references to
    // objects of a finished test.
    FactoryManager::SetFactorMananger(nullptr);
  }

  // The unit script holds the model, health and speech, HeroData wraps it, and StageUnitStatus
  // carries that. The hero also has to join `blueTeam`, as the unit controller is the factory's
  // way to the units. The speech names the model, so a test can tell who spoke.
  Ref<SceneObject> addHero(const char* model, int defenceKind = 0) {
    const auto unit = std::make_shared<StageUnitScript>();
    unit->prefab = model;
    unit->hero_hp = 100;
    unit->hero_speech = std::string("I am ") + model;
    unit->defence_kind = Unit::DEFENCE_KIND(defenceKind);
    const auto data = std::make_shared<HeroData>(HeroInfo(), true);
    data->UNIT_SCRIPT = unit;

    const Ref<SceneObject> hero = create(model);
    hero->add<StageUnitStatus>()->herodata = data;
    hero->add<StageAIHandler>();
    hero->add<SoundHandler>();
    units->blueTeam.emplace_back().unit = hero;
    return hero;
  }
  // What is said next; none when nothing is for so long.
  std::string nextSpeech(float atMostSeconds = 200) {
    const auto shown = [this] { return bubbles->getInChildren<Text>(); };
    // Waits for the present bubble to go first, or one speech would be counted twice. This wait
    // may run out unnoticed; the old text is then returned again.
    app->runUntil([&] { return !shown(); }, 20);
    return app->runUntil([&] { return bool(shown()); }, atMostSeconds) ? shown()->text() : "";
  }

  const Ref<SceneObject> hub = create("Manager"), bubbles = create("BubbleUI");
  Ref<StagePlayController> battle;
  Ref<StageUnitController> units;
  Ref<StageSoundManager> stage;
};

}  // namespace

// With three heroes, speeches come in rounds of three: each hero speaks once per round, in random
// order.
TEST_F(BattleSoundTest, HerosSpeakInTurn) {
  seedRandom(7);
  for (const char* model : {"maren", "tobin", "oda"}) addHero(model);
  std::vector<std::string> said;
  for (int i = 0; i < 9; ++i) said.push_back(nextSpeech());
  for (int i = 0; i < 9; i += 3) {
    std::vector<std::string> round(said.begin() + i, said.begin() + i + 3);
    // The order within a round is random, so it is sorted away before comparing.
    std::ranges::sort(round);
    EXPECT_EQ(round, (std::vector<std::string>{"I am maren", "I am oda", "I am tobin"}));
    // The first speaker of a round must not be the last one of the round before: said[3] differs
    // from said[2], and said[6] from said[5].
    EXPECT_TRUE(i == 0 || said[std::size_t(i)] != said[std::size_t(i) - 1]);
  }
}

// Speech is held back during a story event and is dropped if its speaker can't talk any more.
TEST_F(BattleSoundTest, SpeechWaitsForTheStory) {
  const Ref<SceneObject> maren = addHero("maren");
  battle->isEvent = true;
  EXPECT_EQ(nextSpeech(), "");
  battle->isEvent = false;
  // Two frames are enough, because the time until the speech has already passed during the event.
  app->frames(2);
  ASSERT_TRUE(bubbles->getInChildren<Text>());
  // A bubble must vanish together with the hero who speaks.
  maren->setActive(false);
  app->frames(2);
  EXPECT_FALSE(bubbles->getInChildren<Text>());

  battle->isEvent = true;
  maren->setActive(true);
  app->runFor(200);
  // The health drops while the event still holds the speech back, so the speech is due when its
  // hero is already dead.
  maren->get<StageUnitStatus>()->curHp = 0;
  battle->isEvent = false;
  EXPECT_EQ(nextSpeech(), "");
}

TEST_F(BattleSoundTest, StorySoundsFollowTheirChance) {
  seedRandom(7);
  const Ref<AudioSource> source = hub->get<AudioSource>();
  int played = 0;
  // Even a chance of 0 plays about once in a hundred calls: 1000 calls should give 10, and 2 to 18
  // are accepted.
  for (int i = 0; i < 1000; ++i) {
    stage->StartWaveSound("thunder", 0);
    played += source->isPlaying();
    // Without this, a sound that has started would be counted again in the following rounds.
    source->stop();
  }
  EXPECT_NEAR(played, 10, 8);
  stage->StartWaveSound("thunder", 100);
  EXPECT_TRUE(source->isPlaying());
  stage->StartInteractionDestructionSound();
  // After a minute the clip must still be playing, on the same source that had "thunder" before.
  app->runFor(60);
  EXPECT_EQ(nameOf(source->clip()), "destruction_crystal");
  EXPECT_TRUE(source->isPlaying());
  EXPECT_GT(stage->StartBoxSound(), 0);

  // SoundManager sits on an object of its own, yet ending the music must also silence the sources
  // below `hub`, within 1.5 seconds.
  SoundManager::instance()->EndBGM();
  app->runFor(1.5f);
  for (const Ref<AudioSource>& each : hub->getAllInChildren<AudioSource>()) EXPECT_FALSE(each->isPlaying());
}

// A new sound replaces an earlier one of its kind and leaves other kinds playing. Six sounds are
// started on one hero here, and four are still heard at the end.
TEST_F(BattleSoundTest, AUnitHasOneSourceForEachKind) {
  const Ref<SceneObject> maren = addHero("maren"), tobin = addHero("tobin", 2);
  const HeroData& data = *maren->get<StageUnitStatus>()->herodata;
  const Ref<SoundHandler> handler = maren->get<SoundHandler>();
  // Names are listed in the order of the sources, not of their start: "hit_critical" comes before
  // "death_maren" though it started later. Each name is followed by a space, so the expected texts
  // end with one.
  const auto playing = [](const Ref<SceneObject>& unit) {
    std::string names;
    for (const Ref<AudioSource>& source : unit->getAllInChildren<AudioSource>())
      if (source->isPlaying()) names += nameOf(source->clip()) + " ";
    return names;
  };

  for (const int skill : {3, 4, 5}) EXPECT_GT(handler->Skill(data, skill), 0);
  EXPECT_EQ(playing(maren), "casting_maren_4 casting_maren_5 ");
  EXPECT_GT(handler->GetHit(data), 0);
  EXPECT_GT(handler->Death(data), 0);
  handler->PlayHitCriticalSound();
  EXPECT_EQ(playing(maren), "casting_maren_4 casting_maren_5 hit_critical death_maren ");

  // The sound of an attack is played by its target, which is taken from the AI handler. In
  // "hit_1_2", 1 is the argument of Attack and 2 is the target's defence kind.
  maren->get<StageAIHandler>()->target = tobin;
  handler->Attack(1);
  EXPECT_EQ(playing(tobin), "hit_1_2 ");
  // For a target without health the last number is 0 instead of its defence kind.
  tobin->get<StageUnitStatus>()->curHp = 0;
  handler->Attack(3);
  EXPECT_EQ(playing(tobin), "hit_3_0 ");
}

// With no factory registered, the calls must do nothing, return 0 and write nothing to the log.
TEST_F(BattleSoundTest, OutsideOfABattleUnitsAreSilent) {
  FactoryManager::SetFactorMananger(nullptr);
  const Ref<SceneObject> maren = addHero("maren");
  const Ref<SoundHandler> handler = maren->get<SoundHandler>();
  EXPECT_EQ(handler->Come(*maren->get<StageUnitStatus>()->herodata), 0);
  handler->PlayHitSound(1);
  handler->turnOffCheer();
  app->frames(5);
}
