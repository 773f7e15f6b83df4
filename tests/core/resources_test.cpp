/*
 * Serves small packages from a local web server and checks how Resources finds assets in them. The
 * fixture packs the source folders, installs the list of packages and then opens each package
 * once, so that the asset manager can index its contents. Both steps are needed, since the list
 * alone doesn't make an asset findable. The manager and the server's address are static, so tests
 * replace the manager freely and the destructor clears the address.
 */
#include "core/assets/resources.h"

#include "core/assets/asset_bundle_cdn_manager.h"
#include "core/assets/loading_prefabs.h"
#include "core/ui/ui_define.h"
#include "engine/data/own_packages.h"
#include "engine/data/pack.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "game_test.h"
#include "web_server.h"

using namespace engine;

namespace {

// A patch server with three packages, of which the first one depends on the second. All of them are in the asset
// manager's index.
struct ResourcesTest : GameTest {
  // The leading slash has to go, because joining an absolute path would replace the folder. Files
  // are read anew for each request, so a test can repack or remove them while the server runs.
  WebServer server{[this](const HttpServer::Request& request) -> HttpServer::Response {
    const std::optional<std::string> file = readFile(folder.path / "packed" / request.path.substr(1));
    return {.status = file ? 200 : 404, .body = file.value_or("")};
  }};

  // "b" and "c" both have an icon with different texts, which shows later which package wins. The
  // requests made during the setup are dropped, so a test counts only its own.
  ResourcesTest() {
    const Path source = folder.path / "source";
    writeFile(source / "a" / "units" / "Knight.template", R"({"name": "Knight"})");
    writeFile(source / "a" / "ui" / "hero" / "Motto_01.txt", "of a");
    writeFile(source / "a" / "package.json", R"({"dependsOn": ["b"]})");
    writeFile(source / "b" / "icon.txt", "old");
    writeFile(source / "b" / "UIFlow.scene", R"({"children": [{"name": "Lobby"}]})");
    writeFile(source / "c" / "icon.txt", "new");
    packContent(source, folder.path / "packed");
    UIDefine::PATCH_URL_ASSETBUNDLE = server.address();
    install();
    verify();
    server.takeRequests();
  }
  ~ResourcesTest() override { UIDefine::PATCH_URL_ASSETBUNDLE.clear(); }

  // Starts with a fresh manager that knows the packages but not yet their assets. These come from
  // verify or from a saved index.
  void install() {
    Resources::SetAsssetManager();
    const Ref<Package> list = loadPackage(server.address() + manifestPackage, "");
    registry().setAssetBundleManifest(list->assets().load<PackageManifest>(manifestPackage));
    unload(list, false);
  }
  // Opens every listed package with its expected hash and lets the manager index it. Each one is
  // unloaded again, so the tests start with no package loaded.
  void verify() {
    for (const std::string& name : registry().getAssetBundleNames()) {
      const Ref<Package> package = loadPackage(server.address() + name, registry().GetAssetBundleHash(name));
      registry().Patch(name, package);
      unload(package, true);
    }
  }
  static IAssetManager& registry() { return *Resources::assetManager; }
  static std::vector<std::string> loaded() {
    std::vector<std::string> names;
    for (const Ref<Package>& package : loadedPackages()) names.push_back(package->name());
    return names;
  }
  static std::string text(std::string_view path) {
    const Ref<TextAsset> asset = Resources::Load<TextAsset>(path);
    return asset ? asset->text : "none";
  }
  using Names = std::vector<std::string>;
};

}  // namespace

TEST_F(ResourcesTest, PackagesAreSearchedByNameAndType) {
  EXPECT_TRUE(Resources::IsAsssetMode());
  // The file lies in ui/hero and the path given is shorter, so the folders need not be complete.
  EXPECT_EQ(text("hero/Motto_01"), "of a");
  // Loading from "a" brings in "b" too, because "a" depends on it.
  EXPECT_EQ(loaded(), (Names{"a", "b"}));
  // Of two assets with the same name and type, the one from the later package "c" is used.
  EXPECT_EQ(text("icon"), "new");
  EXPECT_EQ(Resources::Load<SceneObject>("units/Knight")->name, "Knight");
  // The name exists, but only as a text. A request for another type must not return it.
  EXPECT_FALSE(Resources::Load<SceneObject>("motto_01"));
  EXPECT_FALSE(Resources::Load<Sprite>("motto_01"));
  EXPECT_TRUE(Resources::Load<Sprite>("loading_background"));  // this picture is built in
  EXPECT_EQ(text("nothing"), "none");
  EXPECT_TRUE(server.takeRequests().empty());  // all packages came from the cache
}

// This is the case when a scene is opened with --scene.
TEST_F(ResourcesTest, PackagesAreSearchedByPathWithoutIndex) {
  // This manager has no index, so what the fixture has indexed no longer helps, and the icon is
  // missing until a package is added directly.
  Resources::assetManager = std::make_unique<NoAssetBundleManager>();
  EXPECT_EQ(text("icon"), "none");
  addPackage("c", folderSource((folder.path / "source" / "c").string()));
  EXPECT_EQ(text("icon"), "new");
  EXPECT_TRUE(Resources::Load<Sprite>("loading_background"));
}

TEST_F(ResourcesTest, SceneLoadReleasesOtherPackages) {
  const Ref<TextAsset> kept = Resources::Load<TextAsset>("icon");
  // This scene is in none of the packages, and the search for it leaves "c" loaded.
  registry().SearchScene("GameStart");
  EXPECT_EQ(loaded(), Names{"c"});
  // The scene's name is found in spite of the different case. Its package "b" is loaded, while "c"
  // stays until the last scene is cleared.
  registry().SearchScene("UIFLOW");
  EXPECT_TRUE(kept) << "the last scene still stands";
  AssetBundleCDNManager::clearLastScene();
  EXPECT_EQ(loaded(), Names{"b"});
  EXPECT_FALSE(kept);
  EXPECT_TRUE(loadScene("UIFlow"));
  EXPECT_TRUE(findObject("Lobby"));
}

TEST_F(ResourcesTest, IndexIsSavedAndRestored) {
  EXPECT_FALSE(registry().IsAssetsData());
  registry().saveAssetsData();
  install();
  EXPECT_EQ(text("icon"), "none");
  EXPECT_TRUE(registry().readAssetsData());
  EXPECT_EQ(text("icon"), "new");
  {
    // The program's own packages are the same as the server's here and add nothing, so the saved
    // index remains valid.
    const OwnPackages kept(folder.path / "packed");
    install();
    EXPECT_TRUE(registry().readAssetsData()) << "somebody else's server has just what the program has";
  }

  // Changing one text changes its package, so the index saved before no longer fits the new list
  // and must be refused.
  writeFile(folder.path / "source" / "c" / "icon.txt", "newer");
  packContent(folder.path / "source", folder.path / "packed");
  install();
  EXPECT_FALSE(registry().readAssetsData());

  // An empty file, a list instead of an object, and an object with unsuitable contents must all be
  // refused without an exception.
  for (const char* broken : {"", "[]", R"({"gameObjectList": {"a": "a"}, "noGameObjectList": {"b": "a"}})"}) {
    writeFile(folders().data / "assetsdata.json", broken);
    install();
    EXPECT_FALSE(registry().readAssetsData()) << broken;
  }
  registry().removeAssetsData();
  EXPECT_FALSE(registry().IsAssetsData());
}

// The program has an additional template in package "a", and a package "d", which this server lacks. If both have an
// asset of the same name, the server's text and the program's template are used.
TEST_F(ResourcesTest, ThirdPartyContentIsCompletedByOwnPackages) {
  // Saved while the server's packages are the only ones, so that this index is outdated once "d"
  // joins them.
  registry().saveAssetsData();
  const Path own = folder.path / "own";
  writeFile(own / "a" / "Icon.template", R"({"name": "ours"})");
  writeFile(own / "d" / "Knight.template", R"({"name": "Our knight"})");
  writeFile(own / "d" / "icon.txt", "ours");
  writeFile(own / "d" / "Motto_01.txt", "ours");
  writeFile(own / "d" / "Motto_02.txt", "ours");
  writeFile(own / "d" / "Hall.scene", "{}");
  packContent(own, folder.path / "packed own");
  const OwnPackages kept(folder.path / "packed own");
  install();
  EXPECT_EQ(registry().getAssetBundleNames(), (Names{"a", "b", "c", "d"}));
  EXPECT_FALSE(registry().readAssetsData()) << "it was made without the program's own";
  verify();
  EXPECT_EQ(text("motto_01"), "of a");
  EXPECT_EQ(text("motto_02"), "ours");
  EXPECT_EQ(text("icon"), "new");
  // For templates the program's own package wins over the server's, the other way round than for
  // texts.
  EXPECT_EQ(Resources::Load<SceneObject>("units/Knight")->name, "Our knight");
  EXPECT_EQ(Resources::Load<SceneObject>("icon")->name, "ours") << "beside a text of that name";
  registry().SearchScene("Hall");
  EXPECT_TRUE(loadScene("Hall"));
  EXPECT_FALSE(loadScene("UIFlow")) << "a server has none";
}

TEST_F(ResourcesTest, FailedPackageIsRequestedOnce) {
  // With neither a cached copy nor a file on the server, loading must fail, although the index
  // still lists the asset.
  packageCache::clear();
  std::filesystem::remove_all(folder.path / "packed");
  EXPECT_EQ(text("motto_01"), "none");
  EXPECT_EQ(text("motto_01"), "none");
  EXPECT_EQ(server.takeRequests().size(), 1u);  // and none for the package that it depends on
}

TEST_F(ResourcesTest, LoadingPrefabsReloadsDestroyedAssets) {
  const Ref<LoadingPrefabs> prefabs = create("cache")->add<LoadingPrefabs>();
  const GameObject knight = prefabs->getPrefab("units/Knight");
  EXPECT_EQ(prefabs->getPrefab("units/Knight"), knight);
  // Only the last part of the path counts here, so both calls give the same asset.
  EXPECT_EQ(prefabs->getTextAsset("some/icon"), prefabs->getTextAsset("icon"));
  // Destroys the loaded assets while the cache still refers to them. It must notice this and load
  // the template again instead of returning a dead reference.
  registry().ClearScene();
  EXPECT_FALSE(knight);
  EXPECT_TRUE(prefabs->getPrefab("units/Knight"));
  EXPECT_FALSE(prefabs->getSprite("nothing"));

  const Ref<Sprite> shipped = prefabs->spriteSteamings["tip.png"] = makeSprite("tip", {});
  // The cast picks the component and not its object. The sprites entered in its map are destroyed
  // along with it.
  destroy(Ref<Component>(prefabs));
  EXPECT_FALSE(shipped);
}
