// Times for loading tables at the login, looking up texts, and creating pooled instances.
#include <cstdlib>
#include <new>
#include <utility>

#include "allocations.h"
#include "bench.h"
#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/tables/table.h"
#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/data/pictures.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

// The tables, the texts and the data folder of the app all go here, so main() can remove them
// together at the end.
const Path folder = std::filesystem::temp_directory_path() / "bench-core";

// Far more than the shipped tables: one with the columns of the table "unit", and others of 20 columns; 20 MB in all.
constexpr int tableCount = 36, unitRows = 3000, unitColumns = 157, otherRows = 5500, otherColumns = 20;

// The number makes each Row a type of its own, so the 36 tables share no static state. read() has
// to take the cells in the order in which writeTables() writes them: id, name, whole numbers,
// fractions.
template <int number>
struct Row : Table<Row<number>> {
  static constexpr int columns = number == 0 ? unitColumns : otherColumns;
  int id = 0;
  std::string name;
  // The 2 below stands for id and name. 157 columns give 78 whole numbers and 157 - 2 - 78 = 77
  // fractions; 20 columns give 10 and 8.
  std::array<int, columns / 2> whole{};
  std::array<float, columns - 2 - columns / 2> real{};
  void read(Cells& row) {
    row.read(id);
    row.read(name, 32);
    for (int& field : whole) row.read(field, 0, 99'999);
    for (float& field : real) row.read(field, 0, 9999.9f);
  }
};

// Goes through the numbers in ascending order, which writeTables() relies on for its own count.
// type_identity passes the type without making a row.
template <class Each, int... number>
void eachTable(const Each& each, std::integer_sequence<int, number...>) {
  (each(std::type_identity<Row<number>>()), ...);
}
template <class Each>
void eachTable(const Each& each) {
  eachTable(each, std::make_integer_sequence<int, tableCount>());
}

void writeTables() {
  unsigned seed = 1;
  // The fixed seed and wrapping unsigned arithmetic give the same tables in each run. The first
  // call makes 1664525 + 1013904223 = 1015568748, so the first row begins with 1,Name_15568748.
  const auto next = [&seed](unsigned below) { return (seed = seed * 1664525 + 1013904223) % below; };
  int number = 0;
  eachTable([&](auto type) {
    using Script = typename decltype(type)::type;
    std::string text;
    for (int row = 0; row < (number == 0 ? unitRows : otherRows); ++row) {
      text += std::to_string(row + 1) + ",Name_" + std::to_string(next(1'000'000'000));
      for (int column = 2; column < Script::columns; ++column) {
        text += "," + std::to_string(next(column % 3 ? 100 : 100'000));
        // Fractions begin where Row::real does: at column 2 + 10 = 12 of 20, or 2 + 78 = 80 of
        // 157, counted from 0.
        if (column - 2 >= Script::columns / 2) text += "." + std::to_string(next(100));
      }
      text += '\n';
    }
    // The count goes up here, so the checksum test below sees the next number and holds for tables
    // 0, 4, 8 and so on up to 32.
    const std::string name = "table_" + std::to_string(number++);
    writeFile(folder / (name + ".csv"), text);
    static const TableFile<Script> file(name.c_str(), {.checksum = number % 4 == 1});
  });
}

// Reads the files again in each round.
struct Files : IAssetManager {
  std::unique_ptr<AssetBank> bank = std::make_unique<AssetBank>(folderSource(folder.string()));
  Ref<Object> Load(std::string_view path, const AssetKind& type) override { return bank->load(path, type); }
};

template <class Work>
double best(const Work& work) {
  double least = 1e9;
  for (int round = 0; round < 7; ++round) {
    // Replaced before the stopwatch starts, so that neither making the new bank nor freeing the
    // old one is timed.
    Resources::assetManager = std::make_unique<Files>();
    const bench::Stopwatch watch;
    work();
    least = std::min(least, watch.milliseconds());
  }
  return least;
}

void measureTables() {
  writeTables();
  std::size_t cells = 0;
  // Splitting the same files without converting any cell is the yardstick: the ratio to it depends
  // less on the machine than milliseconds do.
  const double split = best([&] {
    std::vector<std::string_view> row;
    for (int number = 0; number < tableCount; ++number) {
      std::string_view text = Resources::Load<TextAsset>("table_" + std::to_string(number))->text;
      while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        // The + 1 skips the line break. It needs one after the last row too, as writeTables()
        // writes it, or it would reach past the end.
        text.remove_prefix(line.size() + 1);
        row.clear();
        // The last cell has no comma: end becomes npos, substr takes the rest, and the loop stops.
        // "a,bc" gives "a" from 0 to 1, then "bc" from 2.
        for (std::size_t begin = 0, end = 0; end != line.npos; begin = end + 1) {
          end = line.find(',', begin);
          row.push_back(line.substr(begin, end - begin));
        }
        cells += row.size();
      }
    }
  });
  bool loaded = true;
  // INIT() stands before &&, so a table that fails doesn't keep the others from being loaded and
  // timed.
  const double load = best([&] { eachTable([&](auto type) { loaded = decltype(type)::type::INIT() && loaded; }); });
  if (!loaded || cells == 0) std::abort();
  bench::figure("core.table_load", load, "ms", "<=150");
  bench::figure("core.table_load_by_split", load / split, "x", "<=2.5");
}

void measureTexts() {
  std::string texts;
  for (int i = 0; i < 20'000; ++i) {
    const std::string text = "\"" + std::to_string(i) + " texts that are as long as most\"";
    texts += "\"KEY_NUMBER_" + std::to_string(i) + "\"," + text + "," + text + "," + text + "," + text + "\n";
  }
  writeFile(folder / "desc_ui.csv", texts);
  writeFile(folder / "desc.csv", "");
  Resources::assetManager = std::make_unique<Files>();
  Lang::Instance()->init();
  std::vector<std::string> keys;
  // 7919 has no factor in common with 20'000, so the 1000 keys differ and lie scattered: 0, 7919,
  // 15838, 3757.
  for (int i = 0; i < 1000; ++i) keys.push_back("KEY_NUMBER_" + std::to_string(i * 7919 % 20'000));
  std::size_t next = 0, length = 0;
  bench::figure("core.text", bench::nanoseconds([&] { length += Lang::MSG(keys[next++ % keys.size()]).size(); }), "ns",
                "<=100");
  if (length == 0) std::abort();
}

void measureInstances(App& app) {
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  const GameObject spark = create("spark", templateRoot());
  create("part", spark);
  std::vector<GameObject> all(1000);
  // Takes all 1000 instances before giving any back, so the pool can't get by with reusing a
  // single one.
  const auto round = [&] {
    for (GameObject& go : all) go = pool->doInstantiate(spark, {1, 0, 0}, noRotation);
    for (const GameObject& go : all) pool->doDestroy(go);
  };
  // Fills the pool first, so that the count below covers reuse and not the making of new
  // instances.
  for (int warm = 0; warm < 2; ++warm) {
    round();
    app.frame();
  }
  const long before = bench::allocations;
  round();
  bench::figure("core.pool_allocations", double(bench::allocations - before), "of 1000", "<=0");
  // One round is 1000 pairs of taking and giving back, so this is the time of one pair.
  bench::figure("core.pool_use", bench::nanoseconds(round) / 1000, "ns", "<=1000");
}

}  // namespace

int main() {
  folders().data = folder / "data";
  App app;
  measureTables();
  measureTexts();
  measureInstances(app);
  std::filesystem::remove_all(folder);
}
