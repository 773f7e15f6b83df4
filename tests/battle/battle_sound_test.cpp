#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/battle_test.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/sound_handler.h"
#include "battle/sound/stage_sound_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "core/sound/sound_manager.h"
#include "data/player/hero_data.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/base/split.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

std::string nameOf(const Ref<SoundClip>& clip) { return clip->name.substr(clip->name.rfind('/') + 1); }

enum { marenId = 1, tobinId = 2, odaId = 3, CORVIN = 4 };

std::string playing(const GameObject& unit) {
  std::string names;
  for (const Ref<AudioSource>& source : unit->getAllInChildren<AudioSource>())
    if (source->isPlaying()) names += nameOf(source->clip()) + " ";
  return names;
}

struct BattleSoundTest : BattleTest {
  BattleSoundTest() {
    openField();
    battle = controller();
    bubbles = hub().BubbleUI;
    stage = hub().object().get<StageSoundManager>();
  }
  ~BattleSoundTest() override { EXPECT_EQ(log.all(), ""); }

  GameObject addHero(int id, Team team = BLUE) { return place(id, team, Vec3(8, 0, 2 * id), NO_AI); }
  // Returns what is said next; empty if nothing is said within this time.
  std::string nextSpeech(float atMostSeconds = 200) {
    const auto shown = [this] { return bubbles->getInChildren<Text>(); };
    app->runUntil([&] { return !shown(); }, 20);
    return app->runUntil([&] { return bool(shown()); }, atMostSeconds) ? shown()->text() : "";
  }

  GameObject bubbles;
  Ref<StagePlayController> battle;
  Ref<StageSoundManager> stage;
};

}  // namespace

TEST_F(BattleSoundTest, HeroesSpeakInTurnWithNewLines) {
  seedRandom(7);
  // Length that is compared, because the bubble breaks the text and cuts the rest.
  constexpr std::size_t beginning = 10;
  std::vector<std::string> speeches[2];
  for (const int id : {marenId, tobinId, odaId}) {
    addHero(id);
    const auto lines = split<std::string>(StageUnitScript::GET(id)->hero_speech, ';');
    ASSERT_EQ(lines.size(), 2u);
    for (const int line : {0, 1}) speeches[line].push_back(lines[std::size_t(line)].substr(0, beginning));
  }
  for (std::vector<std::string>& lines : speeches) std::ranges::sort(lines);
  std::vector<std::string> said;
  for (int i = 0; i < 9; ++i) said.push_back(nextSpeech().substr(0, beginning));
  for (int i = 0; i < 9; i += 3) {
    std::vector<std::string> round(said.begin() + i, said.begin() + i + 3);
    std::ranges::sort(round);
    EXPECT_EQ(round, speeches[i / 3 % 2]);
  }
}

TEST_F(BattleSoundTest, SpeechDoesntBeginWhileSoundsFadeOut) {
  addHero(marenId);
  SoundManager::instance()->EndBGM();
  EXPECT_EQ(nextSpeech(), "");
}

TEST_F(BattleSoundTest, SpeechWaitsForStory) {
  const GameObject maren = addHero(marenId);
  battle->isEvent = true;
  EXPECT_EQ(nextSpeech(), "");
  battle->isEvent = false;
  app->frames(2);
  ASSERT_TRUE(bubbles->getInChildren<Text>());
  maren->setActive(false);
  app->frames(2);
  EXPECT_FALSE(bubbles->getInChildren<Text>());

  battle->isEvent = true;
  maren->setActive(true);
  app->runFor(200);
  maren->get<StageUnitStatus>()->curHp = 0;
  battle->isEvent = false;
  EXPECT_EQ(nextSpeech(), "");
}

TEST_F(BattleSoundTest, StorySoundsFollowTheirChance) {
  seedRandom(7);
  const Ref<AudioSource> source = hub().object().get<AudioSource>();
  int played = 0;
  for (int i = 0; i < 1000; ++i) {
    stage->StartWaveSound("thunder", 0);
    played += source->isPlaying();
    source->stop();
  }
  EXPECT_NEAR(played, 10, 8);
  stage->StartWaveSound("thunder", 100);
  EXPECT_TRUE(source->isPlaying());
  stage->StartInteractionDestructionSound();
  app->runFor(60);
  EXPECT_EQ(nameOf(source->clip()), "destruction_crystal");
  EXPECT_TRUE(source->isPlaying());
  EXPECT_GT(stage->StartBoxSound(), 0);

  SoundManager::instance()->EndBGM();
  app->runFor(1.5f);
  for (const Ref<AudioSource>& each : hub().object().getAllInChildren<AudioSource>()) EXPECT_FALSE(each->isPlaying());
}

TEST_F(BattleSoundTest, UnitSoundsReplaceThoseOfTheirKind) {
  const GameObject maren = addHero(marenId), corvin = addHero(CORVIN, RED);
  const HeroData& data = *maren->get<StageUnitStatus>()->herodata;
  const Ref<SoundHandler> handler = maren->get<SoundHandler>();

  for (const int skill : {3, 4, 5}) EXPECT_GT(handler->Skill(data, skill), 0);
  EXPECT_EQ(playing(maren), "casting_maren_4 casting_maren_5 ");
  EXPECT_GT(handler->GetHit(data), 0);
  EXPECT_GT(handler->Death(data), 0);
  handler->PlayHitCriticalSound();
  EXPECT_EQ(playing(maren), "casting_maren_4 casting_maren_5 hit_critical death_maren ");

  corvin->setPosition(maren->position() + maren->forward());
  maren->get<StageAIHandler>()->target = corvin;
  handler->Attack(1);
  EXPECT_EQ(playing(corvin), "hit_1_2_b ") << "another take than the last hit's";
  corvin->get<StageUnitStatus>()->curHp = 0;
  handler->Attack(3);
  EXPECT_EQ(playing(corvin), "hit_3_0_c ");
}

TEST_F(BattleSoundTest, DeadHeroDoesntCheer) {
  const GameObject maren = addHero(marenId), tobin = addHero(tobinId);
  StageAnimationHandler::sendCommandDoDamageEvent(tobin, {.attacker = tobin, .damage = 9999999});
  battle->SetGameEnd();
  battle->WinBlueTeam();
  app->frames(3);
  EXPECT_NE(playing(maren).find("cheer"), std::string::npos);
  EXPECT_EQ(playing(tobin).find("cheer"), std::string::npos);
}

TEST_F(BattleSoundTest, UnitsAreSilentOutsideBattle) {
  destroy(hub().object().parent());
  FactoryManager::SetFactorMananger(nullptr);
  const Ref<SoundHandler> handler = create("maren")->add<SoundHandler>();
  handler->object().add<StageUnitStatus>()->herodata = HeroData::GET(marenId);
  EXPECT_EQ(handler->Come(*HeroData::GET(marenId)), 0);
  handler->PlayHitSound(1);
  handler->turnOffCheer();
  app->frames(5);
}
