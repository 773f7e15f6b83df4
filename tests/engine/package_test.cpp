#include "engine/data/packages.h"

#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/data/json.h"
#include "engine/data/pack.h"
#include "engine/data/pictures.h"
#include "engine/data/template.h"
#include "engine/scene/world.h"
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
    writeFile(source / "b" / "rooms" / "Hall.scene", R"({"children": [{"use": "hello"}, {"name": "Lamp"}]})");
    writeFile(source / "b" / "package.json", R"({"dependsOn": ["a"]})");
  }

  std::unique_ptr<AssetBank> bank(const std::string& name) const {
    return std::make_unique<AssetBank>(archiveSource(readFile(target / name).value()));
  }
};

}  // namespace

TEST_F(PackageTest, PacksFoldersWithManifestAndSizes) {
  EXPECT_EQ(packContent(source, target), 3);
  EXPECT_EQ(packContent(source, target), 0);
  const Ref<PackageManifest> manifest = bank(manifestPackage)->load<PackageManifest>("AssetBundles");
  EXPECT_FALSE(manifest);  // it went with its bank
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

TEST_F(PackageTest, ACutOffArchiveIsNone) {
  packContent(source, target);
  std::string bytes = readFile(target / "a").value();
  bytes.resize(bytes.size() / 2);
  EXPECT_FALSE(archiveSource(bytes));
  EXPECT_FALSE(archiveSource(""));
}
