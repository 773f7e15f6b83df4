#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

std::vector<std::string> diary;

struct Diarist : Component {
  LOCAL_COMPONENT(Diarist, Component)
  std::string title = "d";
  Ref<SceneObject> friendObject;
  std::vector<Ref<Diarist>> peers;
  FIELDS(title, friendObject, peers)

  void note(const char* what) { diary.push_back(title + " " + what); }
  void onCreated() override { note("created"); }
  void onEnabled() override { note("enabled"); }
  void onStarted() override { note("started"); }
  void onFrame() override { note("frame"); }
  void onDisabled() override { note("disabled"); }
  void onDestroyed() override { note("destroyed"); }
  void speak(int n) { diary.push_back(title + " says " + std::to_string(n)); }
  void fail() { throw std::runtime_error("lost for words"); }
  OPERATIONS(speak, fail)
};

// Creates an object when it is disabled, and may load another scene.
struct Lastword : Component {
  LOCAL_COMPONENT(Lastword, Component)
  std::string nextScene;
  void onDisabled() override {
    create("echo")->add<Diarist>();
    if (!nextScene.empty()) loadScene(nextScene);
  }
};

// Destroys its things in its destructor.
struct Owner : Component {
  LOCAL_COMPONENT(Owner, Component)
  std::vector<Ref<SceneObject>> things;
  ~Owner() override {
    for (const Ref<SceneObject>& thing : things) destroy(thing);
  }
};

bool lampIn(const std::string& scene, const Ref<SceneObject>& root) {
  create(scene + " lamp", root);
  return true;
}

struct SceneTest : testing::Test {
  App app;
  SceneTest() { diary.clear(); }
};

}  // namespace

TEST_F(SceneTest, HandlersRunInOrder) {
  const Ref<SceneObject> object = create("a");
  object->add<Diarist>();
  EXPECT_EQ(diary, (std::vector<std::string>{"d created", "d enabled"}));
  app.frame();
  object->setActive(false);
  app.frame();
  object->setActive(true);
  destroy(object);
  EXPECT_FALSE(object);
  app.frame();
  EXPECT_EQ(diary, (std::vector<std::string>{"d created", "d enabled", "d started", "d frame", "d disabled",
                                             "d enabled", "d disabled", "d destroyed"}));
}

TEST_F(SceneTest, CopyRedirectsInnerReferences) {
  const Ref<SceneObject> outside = create("outside");
  const Ref<SceneObject> source = create("source");
  source->setActive(false);
  const Ref<SceneObject> part = create("part", source);
  const Ref<Diarist> first = source->add<Diarist>();
  first->friendObject = part;
  first->peers = {part->add<Diarist>(), outside->add<Diarist>()};
  diary.clear();

  const Ref<SceneObject> made = copy(source);
  EXPECT_EQ(made->name, "source(Clone)");
  EXPECT_FALSE(made->active());
  EXPECT_TRUE(diary.empty());
  const Ref<Diarist> copied = made->get<Diarist>();
  EXPECT_EQ(copied->friendObject, made->child(0));
  EXPECT_EQ(copied->peers[0], made->child(0)->get<Diarist>());
  EXPECT_EQ(copied->peers[1], outside->get<Diarist>());
}

TEST_F(SceneTest, DestructorsMayDestroyOthers) {
  const Ref<SceneObject> object = create("owner");
  const Ref<Owner> owner = object->add<Owner>();
  for (int i = 0; i < 9; ++i) owner->things.push_back(create("thing"));
  const Ref<SceneObject> thing = owner->things.back();
  destroy(object);
  EXPECT_TRUE(thing);
  app.frame();
  EXPECT_FALSE(thing);
}

TEST_F(SceneTest, OperationsAreCalledByName) {
  const Ref<Diarist> d = create("a")->add<Diarist>();
  diary.clear();
  EXPECT_TRUE(d->call("speak", 3));
  EXPECT_TRUE(d->call("speak", std::string("4")));
  EXPECT_FALSE(d->call("sing"));
  EXPECT_EQ(diary, (std::vector<std::string>{"d says 3", "d says 4"}));
  EXPECT_EQ(findClass("Diarist"), &d->info());
}

TEST_F(SceneTest, ScenesCanBeLoadedTogether) {
  setSceneSource(lampIn);
  loadScene("hall");
  const SceneLoad load = loadSceneBeside("attic");
  EXPECT_FALSE(load.done());
  app.frame();
  EXPECT_TRUE(load.done() && !load.failed() && isSceneLoaded("attic"));
  EXPECT_EQ(activeSceneName(), "hall");
  EXPECT_TRUE(setActiveScene("attic"));
  create("chair");
  unloadScene("hall");
  unloadScene("attic");
  app.frame();
  EXPECT_FALSE(isSceneLoaded("hall") || findObject("hall lamp"));
  EXPECT_TRUE(findObject("attic lamp") && findObject("chair")) << "the last one stays";
}

TEST_F(SceneTest, LoadSceneWorksWhileDestroying) {
  setSceneSource(lampIn);
  const Ref<SceneObject> object = create("a");
  object->add<Lastword>()->nextScene = "hall";
  destroy(object);
  EXPECT_FALSE(findObject("hall lamp"));
  app.frame();
  EXPECT_TRUE(findObject("hall lamp"));
  EXPECT_EQ(activeSceneName(), "hall");

  // `onDisabled` can also load a scene while the object's own scene is being unloaded.
  create("b")->add<Lastword>()->nextScene = "cellar";
  EXPECT_TRUE(loadScene("attic"));
  EXPECT_TRUE(findObject("attic lamp"));
  app.frame();
  EXPECT_EQ(activeSceneName(), "cellar");
}

TEST(Scene, ObjectsCreatedAtExitStayInactive) {
  diary.clear();
  {
    App app;
    const Ref<SceneObject> kept = create("a");
    kept->add<Lastword>();
    keepAcrossLoads(kept);
  }
  EXPECT_TRUE(diary.empty());
}
