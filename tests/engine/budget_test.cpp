// Limits for data that comes from servers (engine/base/budget.h). The shipped content must stay far below them.
#include "engine/base/budget.h"

#include <filesystem>

#include "battle/loading/map_json_manager.h"
#include "core/base/compress_util.h"
#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/data/json_value.h"
#include "engine/data/pack.h"
#include "engine/data/packages.h"
#include "input_limits.h"
#include "online_test.h"

using namespace engine;

namespace {

std::string times(int count, std::string_view text) {
  std::string all;
  for (int i = 0; i < count; ++i) all += text;
  return all;
}

// For each limit, the largest share of it that anything uses.
class Shares {
 public:
  void add(const std::string& limit, double used, double most, const std::string& by) {
    Share& share = shares_[limit];
    if (used / most >= share.used) share = {used / most, by};
  }
  // Allows the shipped content a quarter of each limit, so that new content won't exceed it.
  void expectSmall() const {
    for (const auto& [limit, share] : shares_) {
      testing::Test::RecordProperty(limit, std::to_string(int(std::ceil(share.used * 100))) + "%");
      EXPECT_LT(share.used, 0.25) << limit << ", by " << share.by;
      EXPECT_GT(share.used, 0) << limit;
    }
  }

 private:
  struct Share {
    double used = 0;
    std::string by;
  };
  std::map<std::string, Share> shares_;
};

struct JsonExtent {
  int values = 1, depth = 0;
  explicit JsonExtent(const JsonValue& json) {
    if (!json.is_structured()) return;
    for (const JsonValue& entry : json) {
      const JsonExtent below(entry);
      values += below.values;
      depth = std::max(depth, below.depth);
    }
    ++depth;
  }
};

struct BudgetTest : OnlineTest {
  Shares shares;

  void addJson(const std::string& text, const std::string& name) {
    const JsonExtent extent(parseJson(text));
    shares.add("json_values", extent.values, budget::jsonValues, name);
    shares.add("json_depth", extent.depth, budget::jsonDepth, name);
  }

  void addFile(const std::string& name, const std::string& bytes) {
    if (name.ends_with(".csv")) {
      shares.add("table", double(bytes.size()), double(budget::table), name);
    } else if (name.ends_with(".template") || name.ends_with(".scene") || name.ends_with(".json")) {
      addJson(bytes, name);
      if (name.starts_with("map/"))
        shares.add("waves", MapJsonManager::GetSaveJsonToObject(bytes).S.WC, budget::waves, name);
    }
  }
};

}  // namespace

TEST_F(BudgetTest, ShippedContentIsFarBelowLimits) {
  for (const Ref<Package>& package : loadedPackages()) {
    double size = 0;
    for (const std::string& name : package->assets().names()) {
      const std::string bytes = *package->assets().bytes(name);
      size += double(bytes.size());
      addFile(name, bytes);
    }
    shares.add("package", size, double(budget::package), package->name());
  }

  // A very large account, as the server stores it.
  logIn("Rowan", prepared::allHeroes() + prepared::stagesCompleted(1000) + prepared::stocked(20));
  const std::string account = storedText();
  shares.add("reply", double(account.size()), double(budget::reply), "an account");
  addJson(account, "an account");
  shares.expectSmall();
}

TEST_F(BudgetTest, LimitsApplyToCompressedData) {
  const std::string lists = "[" + times(5'000'000, "[],") + "[]]";
  const InputLimits limit(lists);
  EXPECT_FALSE(CompressUtil::Decompression(CompressUtil::Compression(times(6'000'000, "[],"))));
  std::vector<int> numbers;
  EXPECT_EQ(fromJson(lists, numbers).text, "no JSON: too many values");

  writeFile(folder.path / "source" / "a" / "long.csv", std::string(budget::table + 1, '0'));
  packContent(folder.path / "source", folder.path / "target");
  AssetBank bank(archiveSource(*readFile(folder.path / "target" / "a")));
  EXPECT_FALSE(bank.load<TextAsset>("long"));
}
