/*
 * Checks which clips SoundManager starts, on which audio source and how loud, and that the sounds
 * named by the unit table and the interface enum can be found. The fixture creates a manager with
 * its music already running and lists its sources by position, so a test calls the manager, lets
 * time pass and reads the sources back. Volumes depend on the shared SettingManager data, which
 * the tests change through a reference.
 */
#include "core/sound/sound_manager.h"

#include <set>

#include "app/game_master.h"
#include "app/script_manager.h"
#include "core/base/setting_manager.h"
#include "core/ui/widgets/hold_to_repeat.h"
#include "data/player/hero_data.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "game_test.h"

using namespace engine;

namespace {

// The order of the members matters: sources are collected from the manager, and music is taken
// from the sources, so the manager has to be initialised before both.
struct SoundManagerTest : GameTest {
  // Fills in nothing but the prefab, from which the names of a unit's sounds are built. The data
  // shares ownership of the script, so it stays valid after the return.
  static HeroData hero(const char* model) {
    const auto unit = std::make_shared<StageUnitScript>();
    unit->prefab = model;
    HeroData data({}, false);
    data.UNIT_SCRIPT = unit;
    return data;
  }
  static Ref<SoundManager> makeManager() {
    const Ref<SoundManager> manager = create("SoundManager")->add<SoundManager>();
    manager->StartBGM();
    return manager;
  }
  // Cuts off the folder, so "EffectSound/thunder" becomes "thunder". Without a slash rfind gives
  // npos, adding 1 wraps it to 0, and the whole name is kept.
  static std::string nameOf(const Ref<SoundClip>& clip) {
    return clip ? clip->name.substr(clip->name.rfind('/') + 1) : "none";
  }
  // A stopped source may still hold its clip, so isPlaying is asked first and silence reads as
  // "none".
  static std::string playing(const Ref<AudioSource>& source) {
    return nameOf(source->isPlaying() ? source->clip() : nullptr);
  }

  SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
  Ref<SoundManager> manager = makeManager();
  // The sources for music, for eight sounds of the interface, a spare one, and the one for loops.
  std::vector<Ref<AudioSource>> sources = manager->object().getAllInChildren<AudioSource>();
  Ref<AudioSource> music = sources.front();
};

}  // namespace

TEST_F(SoundManagerTest, MusicFollowsSettingsAndScene) {
  EXPECT_EQ(SoundManager::instance(), manager);
  EXPECT_EQ(playing(music), "BGM_UI_Stereo");
  // Waiting longer than the clip lasts shows that the music repeats.
  app->runFor(music->clip()->length + 1);
  EXPECT_TRUE(music->isPlaying());

  settings.soundBGMVolume = 0.5f;
  manager->SetBGMVolume(0.5f);
  // The volume is the square of the setting: 0.5 * 0.5 = 0.25.
  EXPECT_FLOAT_EQ(music->volume(), 0.25f);
  manager->BgmForVolumn(true);
  // This is 0.6 of the 0.25 above.
  EXPECT_FLOAT_EQ(music->volume(), 0.15f);
  manager->PlayEventScene();
  // Half of 0.25. The event scene replaces the earlier reduction instead of adding to it, which
  // would give 0.075, and its end leads back to the full 0.25, not to 0.15.
  EXPECT_FLOAT_EQ(music->volume(), 0.125f);
  manager->EndEventScene();
  EXPECT_FLOAT_EQ(music->volume(), 0.25f);

  manager->PlayChainBGM();
  EXPECT_EQ(playing(music), "BGM_Chain");
  manager->PlayBackgoundBGM();
  EXPECT_EQ(playing(music), "BGM_UI_Stereo");
  manager->PlayChainBGM();
  manager->StartBGM();
  EXPECT_EQ(playing(music), "BGM_UI_Stereo") << "the next battle has begun during the chain attack";

  constexpr std::pair<GameMaster::SceneType, const char*> cases[] = {{GameMaster::STAGE, "BGM_War"},
                                                                     {GameMaster::LEAGUE, "BGM_League"},
                                                                     {GameMaster::WARISLAND_SUMMON, "BGM_War"},
                                                                     {GameMaster::WARISLAND_DEFENCE, "BGM_War"},
                                                                     {GameMaster::FRIENDLY, "BGM_League"},
                                                                     {GameMaster::CONQUEST, "BGM_UI_Stereo"}};
  for (const auto& [scene, clip] : cases) {
    // The choice depends on LoadedScene, so setting it by hand is enough and no scene has to be
    // loaded.
    GameMaster::Instance()->LoadedScene = scene;
    EXPECT_EQ(nameOf(manager->GetBackGroundSound()), clip);
  }
}

TEST_F(SoundManagerTest, MusicFadesOutUnlessRestarted) {
  manager->EndBGM();
  app->runFor(0.3f);
  EXPECT_TRUE(music->isPlaying());
  // Restarting during the fade must cancel it; otherwise the music would be silent two seconds
  // later.
  manager->PlayBGM();
  app->runFor(2);
  EXPECT_TRUE(music->isPlaying());
  // The square of 0.75, so the volume has fully recovered from the fade.
  EXPECT_FLOAT_EQ(music->volume(), 0.5625f);

  manager->PlayEventScene();
  manager->EndBGM();
  manager->PlayBGM();
  EXPECT_FLOAT_EQ(music->volume(), 0.5625f) << "the story is over as well";

  manager->EndBGM();
  // A second call during the fade neither stops the music at once nor keeps it from ending: it
  // still plays after 0.4 seconds and is silent after one.
  manager->EndBGM();
  app->runFor(0.4f);
  EXPECT_TRUE(music->isPlaying());
  // Normally this restores the full volume, here 0.5625, but a fade under way has to go on from
  // where it is.
  manager->EndEventScene();
  EXPECT_LT(music->volume(), 0.3f) << "also when a story ends meanwhile";
  app->runFor(0.6f);
  EXPECT_FALSE(music->isPlaying());

  manager->PlayResultUISound(true);
  EXPECT_EQ(playing(sources[1]), "win_bgm");
  app->runFor(10);
  EXPECT_FALSE(music->isPlaying()) << "nothing follows the result's jingle";
}

TEST_F(SoundManagerTest, NinthInterfaceSoundReplacesFirst) {
  settings.soundEffectVolume = 0.5f;
  // Fills the sources 1 to 8. The next sound then wraps around to source 1, while source 8 keeps
  // what it plays.
  for (int i = 0; i < SoundManager::MAX_UISOUND; ++i) manager->PlayUISound(SoundManager::reward_get);
  manager->PlayUISound(SoundManager::notice);
  EXPECT_EQ(playing(sources[1]), "notice");
  EXPECT_EQ(playing(sources[8]), "reward_get");
  EXPECT_FLOAT_EQ(sources[8]->volume(), 0.25f);
  // A new volume also reaches sounds that have already started.
  manager->SetEffectVolume(1);
  EXPECT_FLOAT_EQ(sources[8]->volume(), 1);

  manager->PlayUILoopSound(SoundManager::desc_sound);
  // Ten seconds outlast the single sounds, so what still plays on the last source is the loop.
  app->runFor(10);
  EXPECT_FALSE(sources[1]->isPlaying());
  EXPECT_TRUE(sources.back()->isPlaying());
  manager->EndBGE();
  app->runFor(1.5f);
  EXPECT_FALSE(sources.back()->isPlaying());
}

TEST_F(SoundManagerTest, LoopEndsWithNextSound) {
  const Ref<AudioSource> source = create("Stage")->add<AudioSource>();
  SoundManager::PlayAudioLoopClip(source, manager->GetSound("destruction_crystal", "EffectSound/"), false);
  // The source was set to loop by the call before. Unless this one clears that, the sound would
  // start again and still be playing after its length.
  manager->PlayEffectSound(source, "thunder");
  app->runFor(source->clip()->length + 0.1f);
  EXPECT_FALSE(source->isPlaying());

  source->object().setActive(false);
  // For an inactive object the result is still positive though nothing plays, so it doesn't prove
  // that a sound has started. Without a clip it is 0.
  EXPECT_GT(SoundManager::PlayAudioClip(source, source->clip(), true), 0);
  EXPECT_FALSE(source->isPlaying());
  EXPECT_EQ(SoundManager::PlayAudioClip(source, nullptr, true), 0);
}

TEST_F(SoundManagerTest, SoundsOfUnits) {
  const HeroData maren = hero("maren");
  settings.local = Lang::spa;
  // There is no Spanish choice here: spa leads to the English recording, while kor has its own.
  EXPECT_EQ(nameOf(manager->GetHeroSound(maren)), "speech_maren_eng");
  settings.local = Lang::kor;
  EXPECT_EQ(nameOf(manager->GetHeroSound(maren)), "speech_maren_kor");
  EXPECT_EQ(nameOf(manager->GetSkillSound(maren, 3)), "casting_maren_3");
  EXPECT_EQ(nameOf(manager->GetShoutSound(maren, 1)), "shout_maren_1");
  EXPECT_EQ(nameOf(manager->GetHitSound(1, 2)), "hit_1_2");
  // A model without such a sound gives an empty reference, not a failure.
  EXPECT_FALSE(manager->GetComeSound(hero("nobody")));

  // Passing false is what silences: the hit sound found above is now empty, while interface sounds
  // are still found.
  manager->MuteHero(false);
  EXPECT_FALSE(manager->GetCheerSound(maren));
  EXPECT_FALSE(manager->GetHitSound(1, 2));
  EXPECT_TRUE(manager->GetUISound(SoundManager::notice));
}

TEST_F(SoundManagerTest, AllFightersHaveTheirSounds) {
  // The loop below goes through the loaded units, so with an empty table it would check nothing.
  ScriptManager::LoadAllScripts();
  const auto expectSound = [&](const std::string& folder, const std::string& name) {
    EXPECT_TRUE(manager->GetSound(name, folder + "/")) << folder << '/' << name << " is missing";
  };
  using enum Unit::KIND;
  for (const auto& unit : StageUnitScript::GET_LIST()) {
    // What is expected depends on the kind: a SUPERMONSTER needs just a death sound, the other
    // bosses and mobs a hit sound too, and a HERO the voices and skills as well. Other kinds are
    // skipped.
    if (!std::set{HERO, MOB, MIDDLEBOSS, BOSS, SUPERMONSTER}.contains(unit->kind)) continue;
    const HeroData data = hero(unit->prefab.c_str());
    if (unit->kind != SUPERMONSTER) expectSound("GetHitSound", data.GetGetHitSound());
    expectSound("DeathSound", data.GetDeathSound());
    if (unit->kind != HERO) continue;
    expectSound("ComeSound", data.GetComeSound());
    expectSound("CheerSound", data.GetCheerSound());
    for (const int shout : {1, 2}) expectSound("ShoutSound", data.GetShoutSound(shout));
    for (const int skill : {3, 4, 5, 7}) expectSound("CastingSound", data.GetCastingSound(skill));
    // Names are put together here, as in "speech_maren_eng", because GetHeroSound would give just
    // the one for the current language.
    for (const std::string language : {"eng", "kor"})
      expectSound("SpeechSound_" + language, "speech_" + unit->prefab + "_" + language);
  }
}

TEST_F(SoundManagerTest, AllInterfaceSoundsExist) {
  // The loop ends with superpass_get, so a sound added behind it in the enum is not covered until
  // this bound is moved.
  for (int i = 0; i <= SoundManager::superpass_get; ++i)
    EXPECT_TRUE(manager->GetUISound(SoundManager::UISound(i))) << i;
}

TEST_F(SoundManagerTest, ButtonsPlayClickSound) {
  const Ref<SceneObject> button = create("Button", create("Canvas")->add<Canvas>()->object());
  button->add<Button>();
  EXPECT_EQ(hold("Button"), "");
  // Takes source 1 while the button is held. The click then lands on source 2, which shows that a
  // plain button sounds when it is let go.
  manager->PlayUISound(SoundManager::notice);
  app->frames(2);
  letGo();
  EXPECT_EQ(playing(sources[2]), "button_normal") << "the notice doesn't replace it";

  // With this component the sound comes when the press begins, on source 3, so source 4 must stay
  // silent after the release.
  button->add<HoldToRepeat>();
  app->frames(2);
  EXPECT_EQ(hold("Button"), "");
  EXPECT_EQ(playing(sources[3]), "button_normal");
  app->frames(2);
  letGo();
  EXPECT_EQ(playing(sources[4]), "none") << "the release is no click";
}
