// Entrances, speech bubbles, falling columns, and effects that run by themselves.
#include "battle/fx/actor_node.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/mob_dialog.h"
#include "battle/fx/self_running_effects.h"
#include "battle/hud/bubble_talk_handler.h"
#include "battle/loading/map_json_manager.h"
#include "battle/loading/placement_manager.h"
#include "battle/terrain/destruction_object_handler.h"
#include "battle/units/skill_message.h"
#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "data/tables/dialog_script.h"
#include "engine/audio/audio_source.h"
#include "engine/base/split.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "engine/view/renderer.h"
#include "fight_test.h"

using namespace engine;

namespace {

struct FieldEffectsTest : FightTest {
  static GameObject make(const std::string& name, Vec3 position) {
    return copy(Resources::Load<SceneObject>(name), Place{position});
  }
  static GameObject bubble() { return findObject("talk_02(Clone)"); }
};

TEST_F(FieldEffectsTest, VineEntranceSlidesMonsterDown) {
  place(marenId, BLUE, {9, 0, 8}, NO_AI);
  const auto put = [](const PlacementUnitData& data) {
    return hub().placementmanager->InitMobObject(data, 0, nullptr);
  };
  const GameObject vine = put({.ID = 9303, .S = 1, .PX = 15, .PZ = 8, .RY = 270});
  const GameObject dangler = put({.ID = 308, .S = 1, .PX = 15, .PZ = 8, .RY = 270, .DK = int(EntranceKind::VINE)});
  app->runFor(0.5f);
  EXPECT_FALSE(vine->active());
  StageAIHandler::MoveMobs();
  app->runFor(1.9f);
  EXPECT_TRUE(vine->active());
  EXPECT_GT(dangler->position().y, 10);
  app->runFor(1.1f);
  picture("vine");
  EXPECT_NEAR(dangler->position().y, 4.8f, 0.5f);
  EXPECT_EQ(state(dangler), ActorState::COME);
  ASSERT_TRUE(playUntil([&] { return ai(dangler).isStart(); }, 0.7f));
  EXPECT_NEAR(distance(dangler->position(), Vec3(15, 0, 8)), 0, 0.1f);
  EXPECT_TRUE(playUntil([&] { return dangler->position().x < 12; }, 5)) << "he goes for Maren";
  EXPECT_TRUE(vine->active());
}

TEST_F(FieldEffectsTest, SpeechBubbleFollowsSpeaker) {
  const GameObject blot = dummy({14, 0, 7});
  MobDialog& dialog = *blot->getOrAdd<MobDialog>();
  dialog.SetData(DialogScript::GET(1));
  dialog.rate = 100;
  dialog.StartMobDialog();
  app->runFor(dialog.term - 0.1f);
  EXPECT_FALSE(bubble());
  app->runFor(0.5f);
  picture("bubble");
  ASSERT_TRUE(bubble());
  const float before = bubble()->position().x;
  blot->setPosition({17, 0, 7});
  app->frames(2);
  EXPECT_GT(bubble()->position().x, before + 20);
  app->runFor(1.3f);
  EXPECT_FALSE(bubble());

  dialog.Talk();
  dialog.Talk();
  blot->setActive(false);
  EXPECT_FALSE(bubble());
  blot->setActive(true);
  status(blot).SetHP(0);
  dialog.Talk();
  status(blot).SetHP(10);
  dialog.texts.clear();
  dialog.Talk();
  EXPECT_FALSE(bubble()) << "the dead and the speechless";
}

TEST_F(FieldEffectsTest, SpeechBubbleIsWholeUntilSpeakerLeaves) {
  const GameObject blot = dummy({14, 0, 7});
  const auto seenAt = [&] { return factory().CameraManager->getUICameraPos(blot->position()).x; };
  const auto standAt = [&](float x) {
    while (seenAt() < x) blot->setPosition(blot->position() + Vec3(0.1f, 0, 0));
    app->frames(2);
  };
  MobDialog& dialog = *blot->getOrAdd<MobDialog>();
  dialog.texts = {"This page is ours now and so is the next"};
  dialog.Talk();
  app->runFor(0.5f);  // the bubble's opening animation
  const float edge = canvasSize().x / 2;
  standAt(edge - 20);
  picture("bubble_at_the_edge");
  EXPECT_LE(bubble()->rectangle()->corners()[2].x, edge);
  EXPECT_NEAR(bubble()->find("Tail")->position().x, seenAt(), 25) << "the tail still points at him";
  standAt(edge + 200);
  EXPECT_GT(bubble()->rectangle()->corners()[0].x, edge);
}

TEST_F(FieldEffectsTest, SpeechBubbleStandsOverBossHead) {
  const GameObject boss = dummy({14, 0, 7}, RED, 100);
  const float crown = ActorNode::headHeightOf(*boss);
  ASSERT_GT(crown, 2);
  MobDialog& dialog = *boss->getOrAdd<MobDialog>();
  dialog.texts = {"That word is wrong"};
  dialog.Talk();
  app->frames(2);
  picture("bubble_of_a_boss");
  const Vec3 head = boss->position() + axis::up * crown;
  EXPECT_NEAR(bubble()->position().y, factory().CameraManager->getUICameraPos(head).y, 20);
}

TEST_F(FieldEffectsTest, SkillNameLeavesSpeechLegible) {
  const GameObject maren = dummy({9, 0, 7}, BLUE, marenId);
  hub().skillmessage->makeMsg(maren, "Hammer and Tongs");
  MobDialog& dialog = *maren->getOrAdd<MobDialog>();
  dialog.texts = {"This page is ours now and so is the next"};
  dialog.Talk();
  app->runFor(0.5f);
  picture("skill_name_over_bubble");
  const GameObject banner = hub().getEffect2dSkillParent(true)->child(0)->find("Card");
  EXPECT_GE(banner->rectangle()->corners()[0].y, bubble()->rectangle()->corners()[2].y);
}

TEST_F(FieldEffectsTest, SpeechBubbleWrapsText) {
  BubbleTalkHandler& talk = *make("talk_02", Vec3(0))->get<BubbleTalkHandler>();
  talk.InitBubble(false);
  const auto shown = [&](const std::string& speech, bool isAbbreviation) {
    talk.SetBubbleText(speech, isAbbreviation);
    EXPECT_LE(talk.bubbleText->preferredWidth(), 120) << speech;
    return talk.bubbleText->text();
  };
  EXPECT_EQ(shown("Ink!", true), "Ink!");
  const std::string english = "This page is ours now and so is the next one",
                    chinese = "这一页现在是我们的了下一页也是我们的";
  std::string words = shown(english, false), signs = shown(chinese, false);
  EXPECT_GE(std::ranges::count(words, '\n'), 2);
  std::ranges::replace(words, '\n', ' ');
  EXPECT_EQ(words, english) << "words stay whole";
  EXPECT_GE(std::erase(signs, '\n'), 2u);
  EXPECT_EQ(signs, chinese);
  EXPECT_EQ(shown("句子要短，决斗更短。", true), "句子要短，决斗\n更短。") << "no sign stands alone";
  const std::string cut = shown(english, true);
  EXPECT_EQ(std::ranges::count(cut, '\n'), 1);
  EXPECT_TRUE(cut.ends_with("...")) << cut;
}

TEST_F(FieldEffectsTest, HeroSpeechesFitBubbleInAllLanguages) {
  BubbleTalkHandler& talk = *make("talk_02", Vec3(0))->get<BubbleTalkHandler>();
  talk.InitBubble(false);
  for (const int language : Lang::langValues) {
    SettingManager::Instance()->settingData.local = language;
    for (const auto& hero : HeroData::GET_HERO_DATAS())
      for (const std::string& line : split<std::string>(Lang::SCRIPT_MSG("unit", "hero_speech", hero->ID()), ';')) {
        talk.SetBubbleText(line, true);
        EXPECT_FALSE(talk.bubbleText->text().ends_with("...")) << talk.bubbleText->text();
      }
  }
}

TEST_F(FieldEffectsTest, ColumnFallsForMonstersNotHeroes) {
  SettingManager::Instance()->settingData.soundEffectVolume = 0.5f;
  const GameObject column = make("RuinColumn", {12, 0, 7});
  const GameObject maren = dummy({9, 0, 7}, BLUE, marenId), blot = dummy({15, 0, 7});
  maren->setPosition({11.5f, 0, 7});
  app->runFor(0.3f);
  EXPECT_TRUE(column->get<Collider>()->isEnabled());

  blot->setPosition({12.5f, 0, 7});
  app->runFor(0.3f);
  column->get<DestructionObjectHandler>()->PlayDeath();
  EXPECT_FALSE(column->get<Collider>()->isEnabled() || column->get<NavObstacle>()->isEnabled());
  EXPECT_EQ(column->getAllInChildren<ExplosionObject>().size(), 1u) << "it falls once";
  EXPECT_FALSE(column->findByName("Crack")->active());
  const GameObject sound = findObject("EffectSound/rubble");
  ASSERT_TRUE(sound);
  EXPECT_EQ(sound->get<AudioSource>()->volume(), 0.25f) << "at the player's volume";
  ASSERT_TRUE(findObject("rubble(Clone)"));
  EXPECT_NE(findObject("rubble(Clone)")->get<Body>()->velocity.x, 0);
  app->runFor(0.15f);
  picture("column");
  app->runFor(1.3f);
  EXPECT_FALSE(column || findObject("rubble(Clone)"));
}

TEST_F(FieldEffectsTest, PooledArrowShowerStartsEmpty) {
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  const GameObject model = buildObjects(R"({"name": "shower", "active": false, "RandomCreaeter": {
      "arrow": "crystal_shard", "createCount": 4, "maxOnceCount": 2, "createTime": 1, "totalTime": 2}})",
                                        "shower", *create("holder"));
  for (int use = 0; use < 2; ++use) {
    const GameObject shower = pool->doInstantiate(model);
    EXPECT_EQ(shower->childCount(), 0);
    app->runFor(1.5f);
    EXPECT_EQ(shower->childCount(), 4);
    app->runFor(0.7f);
    EXPECT_FALSE(shower->activeInTree());
  }
}

TEST_F(FieldEffectsTest, AlphaFaderFollowsSteps) {
  const GameObject stain = make("crystal_portal_001_buff00", {12, 0, 7})->find("Stain");
  for (const auto& [seconds, alpha] : {std::pair{0.18f, 0.3f}, {0.8f, 0.6f}, {1.07f, 0.3f}, {0.52f, 0.f}}) {
    app->runFor(seconds);
    EXPECT_NEAR(stain->get<Renderer>()->material().colors["_TintColor"].a, alpha, 0.1f);
  }
}

}  // namespace
