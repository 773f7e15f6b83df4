#include "engine/data/packages.h"

#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/base/bytes.h"
#include "engine/data/json.h"
#include "engine/data/own_packages.h"
#include "engine/data/pack.h"
#include "engine/data/pictures.h"
#include "engine/data/scene_file.h"
#include "engine/data/template.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip.h"
#include "engine/scene/world.h"
#include "net_fixture.h"
#include "temporary_folder.h"

using namespace engine;

namespace {

struct PackageTest : testing::Test {
  App app;
  TemporaryFolder folder;
  Path source = folder.path / "source";
  Path target = folder.path / "target";

  PackageTest() {
    writeFile(source / "a" / "texts" / "Hello.txt", "hello");
    writeFile(source / "a" / "hello.template", R"({"name": "Hello", "children": [{"name": "below"}]})");
    writeFile(source / "b" / "rooms" / "Hall.scene",
              R"({"children": [{"use": "hello"}, {"name": "Lamp", "Image": {"sprite": "lamp"}}]})");
    writeFile(source / "b" / "package.json", R"({"dependsOn": ["a"]})");
  }

  std::unique_ptr<AssetBank> bank(const std::string& name) const {
    return std::make_unique<AssetBank>(archiveSource(readFile(target / name).value()));
  }
};

}  // namespace

TEST_F(PackageTest, PackContentWritesManifestAndSizes) {
  EXPECT_EQ(packContent(source, target), 3);
  EXPECT_EQ(packContent(source, target), 0);
  const Ref<PackageManifest> manifest = bank(manifestPackage)->load<PackageManifest>("AssetBundles");
  EXPECT_FALSE(manifest);  // destroyed with its bank
  const auto list = bank(manifestPackage);
  const Ref<PackageManifest> kept = list->load<PackageManifest>("AssetBundles");
  ASSERT_EQ(kept->packages.size(), 2u);
  EXPECT_EQ(kept->packages[0].hash.size(), 32u);
  EXPECT_EQ(kept->dependencies("b"), std::vector<std::string>{"a"});
  PackageSizes sizes;
  ASSERT_FALSE(fromJson(readFile(target / "filesize.json").value(), sizes));
  EXPECT_EQ(sizes.fileSizeList[1].id, "b");
  EXPECT_EQ(sizes.TotalSize,
            std::int64_t(std::filesystem::file_size(target / "a") + std::filesystem::file_size(target / "b")));
}

TEST_F(PackageTest, AssetsAreFoundByPathNameAndKind) {
  packContent(source, target);
  const auto assets = bank("a");
  EXPECT_EQ(assets->load<TextAsset>("TEXTS/hello")->text, "hello");
  EXPECT_EQ(assets->load<TextAsset>("hello"), assets->load<TextAsset>("texts/hello"));
  EXPECT_EQ(assets->load<Template>("hello")->object->name, "Hello");
  EXPECT_FALSE(assets->load<Sprite>("hello"));
  EXPECT_FALSE(assets->load<TextAsset>("nothing"));
}

TEST_F(PackageTest, SceneListsItsAssets) {
  packContent(source, target);
  addPackage("b", archiveSource(readFile(target / "b").value()));
  const std::vector<AssetName> assets = assetsOfScene("hall");
  ASSERT_EQ(assets.size(), 2u);
  EXPECT_EQ(assets[0].path, "hello");
  EXPECT_EQ(assets[0].kind, assetKind<Template>());
  EXPECT_EQ(assets[1].path, "lamp");
  EXPECT_EQ(assets[1].kind, assetKind<Sprite>());
  EXPECT_TRUE(assetsOfScene("rooms").empty());
}

TEST_F(PackageTest, TruncatedArchiveIsRejected) {
  packContent(source, target);
  std::string bytes = readFile(target / "a").value();
  bytes.resize(bytes.size() / 2);
  EXPECT_FALSE(archiveSource(bytes));
  EXPECT_FALSE(archiveSource(""));
}

struct PackageRequestTest : NetTest {
  App app;
  TemporaryFolder folder;
  const Path cache = std::exchange(folders().cache, folder.path / "cache");
  std::string archive;
  int served = 0;

  PackageRequestTest() {
    writeFile(folder.path / "source" / "a" / "Hello.txt", "hello");
    packContent(folder.path / "source", folder.path / "target");
    archive = readFile(folder.path / "target" / "a").value();
    handler = [this](const HttpServer::Request&) { return ++served, HttpServer::Response{.body = archive}; };
  }
  ~PackageRequestTest() override { folders().cache = cache; }

  PackageRequest fetch(const std::string& hash, const std::string& name = "a") {
    PackageRequest request(url("/packages/" + name), hash);
    until([&request] { return request.done(); });
    return request;
  }
};

TEST_F(PackageRequestTest, CacheKeepsPackagesByHash) {
  const std::string hash = contentHash(archive);
  const PackageRequest request = fetch(hash);
  const Ref<Package> package = request.load();
  ASSERT_TRUE(package);
  EXPECT_EQ(request.load(), package);
  packageCache::clear();
  EXPECT_FALSE(request.failed());
  EXPECT_FALSE(packageCache::contains(url("/packages/a"), hash)) << "asking again doesn't write again";
  fetch(hash);
  EXPECT_EQ(package->name(), "a");
  EXPECT_EQ(findAsset<TextAsset>("hello")->text, "hello");
  EXPECT_TRUE(packageCache::contains(url("/packages/a"), hash));
  EXPECT_TRUE(packageCache::contains("http://127.0.0.1:1/packages/a", hash)) << "whatever the port";
  EXPECT_EQ(packageCache::totalBytes(), archive.size());

  const Ref<TextAsset> text = findAsset<TextAsset>("hello");
  unload(loadedPackages().front(), false);
  EXPECT_TRUE(text) << "it lives on";
  EXPECT_FALSE(findAsset<TextAsset>("hello"));
  EXPECT_TRUE(loadPackage(url("/packages/a"), hash));
  EXPECT_EQ(served, 2);

  packageCache::clear();
  EXPECT_FALSE(packageCache::contains(url("/packages/a"), hash));
  archive.back() ^= 1;
  EXPECT_EQ(fetch(hash).error(), "the package is damaged");
  archive.resize(archive.size() / 2);
  const PackageRequest cutOff = fetch("");
  EXPECT_FALSE(cutOff.load());
  EXPECT_EQ(cutOff.error(), "no archive, a cut-off one, or one that is too large");
  EXPECT_EQ(packageCache::totalBytes(), 0u);
}

TEST_F(PackageRequestTest, DamagedCacheFileIsFetchedAgain) {
  const std::string hash = contentHash(archive);
  fetch(hash);
  const Path cached = folders().cache / "packages" / listFiles(folders().cache / "packages", "*.zip").at(0);
  std::string flipped = archive;
  flipped[flipped.size() / 2] ^= 1;
  for (const std::string& damaged : {flipped, archive.substr(0, 10), std::string()}) {
    writeFile(cached, damaged);
    served = 0;
    EXPECT_TRUE(fetch(hash).load()) << damaged.size();
    EXPECT_EQ(served, 1) << damaged.size();
    EXPECT_EQ(readFile(cached), archive) << "the next start needs no server";
  }
  std::filesystem::remove(cached);
  std::filesystem::create_symlink("/proc/self/mem", cached);  // reading fails as on a bad disk
  EXPECT_TRUE(fetch(hash).load());
  EXPECT_EQ(readFile(cached), archive);
}

TEST_F(PackageRequestTest, FullDiskIsTolerated) {
  writeFile(folders().cache, "where the folder should be");
  EXPECT_TRUE(fetch(contentHash(archive)).load());
}

// `files` has two contents of each file: in the program's own packages, and in those that the server sends. nullptr:
// the file is missing there.
TEST_F(PackageRequestTest, ServersMaySendOnlyData) {
  const Path own = folder.path / "ours", theirs = folder.path / "theirs";
  const std::pair<const char*, std::pair<const char*, const char*>> files[] = {
      {"a/changed.txt", {"ours", "theirs"}},
      {"a/alike.txt", {"both", "both"}},
      {"a/new.txt", {"ours", nullptr}},
      {"a/old.txt", {nullptr, "theirs"}},
      {"a/panel.template", {R"({"name": "ours"})", R"({"name": "theirs"})"}},
      {"a/trap.template", {nullptr, "{}"}},
      {"a/trap.clip", {nullptr, "{}"}},
      {"a/Trap.scene", {nullptr, "{}"}},
      {"a/Trap.SCENE", {nullptr, "{}"}},
      {"b/trap.animator", {nullptr, "{}"}},
      {"b/other.txt", {nullptr, "theirs"}},
  };
  for (const auto& [name, texts] : files) {
    if (texts.first) writeFile(own / name, texts.first);
    if (texts.second) writeFile(theirs / name, texts.second);
  }
  EXPECT_THROW(OwnPackages(folder.path / "packed"), std::runtime_error);
  packContent(own, folder.path / "packed");
  packContent(theirs, folder.path / "sent");
  const OwnPackages kept(folder.path / "packed");
  std::filesystem::remove_all(folder.path / "packed");  // as a build does when it packs again

  const std::string ownHash = kept.manifest().find("a")->hash;
  EXPECT_TRUE(packageCache::contains(url("/packages/a"), ownHash));
  EXPECT_EQ(fetch(ownHash).load()->assets().load<TextAsset>("changed")->text, "ours");
  EXPECT_EQ(served, 0);
  unloadEverything();

  for (const std::string package : {"a", "b"}) {
    archive = readFile(folder.path / "sent" / package).value();
    ASSERT_TRUE(fetch(contentHash(archive), package).load());
  }
  const std::pair<const char*, const char*> texts[] = {
      {"changed", "theirs"}, {"alike", "both"}, {"new", "ours"}, {"old", "theirs"}, {"other", "theirs"}};
  for (const auto& [name, text] : texts) EXPECT_EQ(findAsset<TextAsset>(name)->text, text);
  EXPECT_EQ(findTemplate("panel")->name, "ours");
  EXPECT_FALSE(findTemplate("trap") || findAsset<Clip>("trap") || findAsset<AnimatorController>("trap"));
  EXPECT_FALSE(findSceneFile("trap"));
  EXPECT_EQ(OwnPackages::text("changed.txt"), "ours");

  for (const char* const name : {"changed.txt", "old.txt"})
    EXPECT_TRUE(loadedPackages().front()->assets().isSent(name)) << name;
  for (const char* const name : {"alike.txt", "new.txt"})
    EXPECT_FALSE(loadedPackages().front()->assets().isSent(name)) << name;
}
