/*
 * Checks how CSV text becomes typed table rows, and what happens to faulty text. Three small
 * tables are declared here, fed through content->add and parsed by INIT, while other tests pass
 * the shipped tables through ScriptManager and UIDataManager. Rows, the checksum and the error log
 * are static and outlive a single load, so tests that depend on them clear or restore them.
 */
#include <sstream>

#include "app/script_manager.h"
#include "core/base/mathfx.h"
#include "core/tables/lang.h"
#include "core/tables/table.h"
#include "data/player/ui_data_manager.h"
#include "data/tables/mission_script.h"
#include "data/tables/tutorial_script.h"
#include "engine/data/own_packages.h"
#include "engine/data/pack.h"
#include "game_test.h"

using namespace engine;

namespace {

// The fixed underlying type allows values without an enumerator, such as the 1 in a row below.
enum Colour : int { RED = 0, BLUE = 7 };

// A table with one field for each kind of cell. Its read calls follow the columns A to F, so their
// order is the file format and can't be changed alone.
struct PaintScript : Table<PaintScript> {
  int id = 0;
  std::string name;
  Colour colour = RED;
  float size = 0;
  std::string note = "blank";
  // The default must vanish once a cell is read: "3;5" gives {3, 5}, not {9, 3, 5}.
  std::vector<int> heroes{9};
  static inline int total = 0;  // sum of all ids

  void read(Cells& row) {
    // The limits here and below lead to a report for authors, but don't reject the row: 100 is
    // still stored as an id.
    row.read(id, 0, 99);
    // Looks up a language text by table, word and id, such as test_spray_name_7. The cell's own
    // content doesn't end up in the name.
    row.text(name, "name");
    row.read(colour);
    row.read(size, 0, 9);
    row.read(note, 5);
    // Column F is read before the end is checked, so it can't be left out, and further cells are
    // read into heroes too.
    do row.read(heroes);
    while (!row.atEnd());
    if (note == "hidden") row.leaveOut();
  }
  // Runs after the rows are read and sees just those that were kept. The sum starts at 0 because
  // it is static and would otherwise grow with each reload. Throwing a TableError rejects the
  // whole table.
  static void rowsRead() {
    total = 0;
    for (const auto& row : GET_LIST()) total += row->id;
    if (total == 13) throw TableError("13 brings no luck");
  }
};
const TableFile<PaintScript> spray("test_spray", {.checksum = true});

// Rows are found by code instead of id, so an id may occur twice but a code may not.
struct CodeScript : Table<CodeScript, std::string> {
  int id = 0;
  std::string code;
  std::string key() const { return code; }
  void read(Cells& row) {
    row.read(id);
    row.read(code);
  }
};
const TableFile<CodeScript> codes("test_codes");

// Leaves its cells unread, which is no fault, and allows the same id more than once.
struct WaveScript : Table<WaveScript> {
  void read(Cells&) {}
};
const TableFile<WaveScript> waves("test_waves", {.repeatedIds = true});

struct TableTest : GameTest {
  // Replaces the table's text and parses it anew; false means that the table was rejected.
  bool load(const std::string& text) {
    content->add("test_spray", text);
    return PaintScript::INIT();
  }

  static std::string tableFolder() { return (folders().content / "packages" / "tables").string(); }
  // Whether the login's tables can be loaded after `changed` was applied to each line of a shipped table.
  bool loadsWith(const std::string& file, const std::function<std::string(const std::string& line)>& changed) {
    const std::string table = file.substr(0, file.find('.')), whole = *folderSource(tableFolder())->read(file);
    std::istringstream lines(whole);
    std::string text;
    // getline drops the line break, so it is added again to keep the rows apart.
    for (std::string line; std::getline(lines, line);) text += changed(line) + "\n";
    content->add(table, text);
    const bool isEnough = ScriptManager::LoadAllScripts();
    // Puts the shipped text back, so that the next call changes one table and not two.
    content->add(table, whole);
    return isEnough;
  }
};

}  // namespace

TEST_F(TableTest, RowsAreReadFromCells) {
  content->add("desc", "\"test_spray_name_7\",\"빨강\",\"red\",\"rojo\",\"红\"");
  Lang::Instance()->init();
  // Blank lines and both kinds of line ends are skipped, and the spaces around 12 are dropped. The
  // row with id 3 leaves itself out, so two rows remain and the ids add up to 7 + 12 = 19.
  ASSERT_TRUE(load("7,x,7,1.25,a note,3;5\r\n\r\n\n 12 ,,0,-0.5,,1\n3,,1,12345678.5,hidden,1\n"));
  EXPECT_EQ(PaintScript::GET_SCRIPT_NAME(), "test_spray");
  ASSERT_EQ(PaintScript::GET_LIST().size(), 2u);
  const TableRow<PaintScript> row = PaintScript::GET(7);
  EXPECT_EQ(row->name, "red");
  EXPECT_EQ(row->colour, BLUE);
  EXPECT_EQ(row->size, 1.25f);
  EXPECT_EQ(row->note, "a note");
  EXPECT_EQ(row->heroes, (std::vector{3, 5}));
  EXPECT_EQ(PaintScript::GET_LIST()[1]->id, 12);
  EXPECT_EQ(PaintScript::GET(12)->size, -0.5f);
  EXPECT_FALSE(PaintScript::GET(3));
  EXPECT_EQ(PaintScript::total, 19);
}

TEST_F(TableTest, TutorialButtonsComeFromOwnPackages) {
  // Builds a tutorial row in which just the id and the button to press vary.
  const auto step = [](int id, TutorialScript::SELECT press) {
    return std::to_string(id) + ",0,1,1,6,0,0,0,0,0,0,0,1,1,0," + std::to_string(int(press)) +
           ",0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0\n";
  };
  using enum TutorialScript::SELECT;
  writeFile(folder.path / "own" / "tables" / "tutorial.csv", step(1, ITEM) + step(2, HERO) + step(3, BOOK));
  packContent(folder.path / "own", folder.path / "packed");
  const OwnPackages kept(folder.path / "packed");
  // The result keeps the rows of this table, 1, 3 and 4, but takes the button from the own package
  // where the id exists there. So step 1 changes to ITEM, and step 2 of the package is not added.
  content->add("tutorial", step(1, UPGRADE_SELECT_UPGRADE) + step(3, BOOK) + step(4, UPGRADE_SELECT_UPGRADE));
  ASSERT_TRUE(TutorialScript::INIT()) << log.all();
  ASSERT_EQ(TutorialScript::GET_LIST().size(), 3u);
  EXPECT_EQ(TutorialScript::GET(1)->select, ITEM);
  EXPECT_EQ(TutorialScript::GET(3)->select, BOOK);
}

TEST_F(TableTest, FaultyTableIsRejectedAndLogged) {
  const std::pair<const char*, const char*> cases[] = {
      {"1,,0,1,,1\n\n2,,x,1,,1", "test_spray, line 3: column C: \"x\" is no whole number"},
      {"1,,0,1e5,,1", "line 1: column D: \"1e5\" is no number"},
      {"1,,0,.,,1", "line 1: column D: \".\" is no number"},
      {"1,,0,1,,1\n1,,0,1,,1", "line 2: its key is there already"},
      {"1,,0,1,,1;", "line 1: column F: \"\" is no whole number"},
      {"1,,7", "line 1: column D is missing"},
      {"13,,0,1,,1", "test_spray: 13 brings no luck"},
  };
  for (const auto& [text, fault] : cases) {
    // A good table is loaded first, to show that a failed load also discards the rows from before.
    ASSERT_TRUE(load("5,,0,1,,1"));
    EXPECT_FALSE(load(text)) << text;
    EXPECT_FALSE(PaintScript::IS_INIT());
    EXPECT_FALSE(PaintScript::GET(5));
    EXPECT_EQ(log.count(fault), 1) << fault << "\n" << log.all();
  }
  EXPECT_FALSE(CodeScript::INIT());
  EXPECT_EQ(log.count("test_codes: there is no such file"), 1);
}

TEST_F(TableTest, LoginFailsWithEmptyTablesOrWithoutIds) {
  for (const char* name : {"buff.csv", "item.csv", "mod.csv", "stage_data.csv", "unit.csv"}) {
    // Cuts off the first cell with its comma, so the second column slides into the place of the
    // id.
    EXPECT_FALSE(loadsWith(name, [](const std::string& line) { return line.substr(line.find(',') + 1); })) << name;
    EXPECT_FALSE(loadsWith(name, [](const std::string&) { return ""; })) << name;
  }
}

TEST_F(TableTest, FloatsAreParsedExactly) {
  // The result must equal that of strtof to the last bit. 16777217 is 2^24 + 1, which a float
  // can't hold, so it has to round the same way. Several numbers lie outside the range of size and
  // load all the same.
  for (const char* number : {"0.1", "3.3333", "12345.6", "0.00001", "99999.9", "16777217", "+7.5", "5.", ".25"}) {
    ASSERT_TRUE(load("1,,0," + std::string(number) + ",,1")) << number;
    EXPECT_EQ(PaintScript::GET(1)->size, std::strtof(number, nullptr)) << number;
  }
}

TEST_F(TableTest, RowSurvivesReload) {
  load("1,,0,1,old,1");
  // The row handle has to keep its row alive, since the second load replaces the table's contents.
  const TableRow<PaintScript> old = PaintScript::GET(1);
  load("1,,0,1,new,1");
  EXPECT_EQ(old->note, "old");
  EXPECT_EQ(PaintScript::GET(1)->note, "new");
}

TEST_F(TableTest, TextKeysAndRepeatedIds) {
  content->add("test_codes", "1,KR\n1,US\r\n");
  ASSERT_TRUE(CodeScript::INIT());
  EXPECT_TRUE(CodeScript::GET("US"));
  EXPECT_FALSE(CodeScript::GET("1"));
  content->add("test_codes", "1,KR\n2,KR");
  EXPECT_FALSE(CodeScript::INIT());
  content->add("test_waves", "1\n1\n");
  ASSERT_TRUE(WaveScript::INIT());
  EXPECT_EQ(WaveScript::GET_LIST().size(), 2u);
}

TEST_F(TableTest, FaultsAreReportedToAuthors) {
  load("100,,0,10,too long,1");
  // Unless isFiling is set, faults of this kind leave nothing but the heading in the error log.
  EXPECT_EQ(ScriptManager::errorLog, "FILE NAME,RAW,COLUMN,VALUE,ERROR\n");
  ScriptManager::isFiling = true;
  const std::string before = std::exchange(ScriptManager::errorLog, "");
  load("1,0,0,1,,1\n\n100,name,0,10,too long,1");
  // The second field counts rows without blank lines: the faulty row is the second one, though it
  // stands on the third line of the text.
  EXPECT_EQ(ScriptManager::errorLog,
            "test_spray,2,A,100,OUT OF RANGE,\ntest_spray,2,B,name,NO TEXT,\n"
            "test_spray,2,D,10,OUT OF RANGE,\ntest_spray,2,E,too long,TOO LONG,\n");
  ScriptManager::errorLog = before;
  ScriptManager::isFiling = false;
  EXPECT_EQ(PaintScript::GET(100)->size, 10);
}

TEST_F(TableTest, ChecksumCoversEachTableOnce) {
  Mathfx::DATA_CRC.clear();
  load("1,,0,1,,1");
  load("1,,0,1,가,1");  // counts as "?" in the checksum
  const std::string both = Mathfx::DATA_CRC;
  Mathfx::DATA_CRC.clear();
  load("1,,0,1,,1");
  load("1,,0,1,?,1");
  EXPECT_EQ(Mathfx::DATA_CRC, both);
  // A full load has to rebuild the checksum; if it merely appended, the part from the two loads
  // above would still be in there.
  ScriptManager::LoadAllScripts();
  EXPECT_EQ(Mathfx::DATA_CRC.find(both), std::string::npos);
}

TEST_F(TableTest, MissionTableRules) {
  content->add("mission", "2,0,100,10");
  EXPECT_FALSE(MissionScript::INIT());
  content->add("mission", "1,0,99,10");
  EXPECT_FALSE(MissionScript::INIT());
  // The two rejected tables differ from this first row in one cell each: the id 2 instead of 1,
  // and 99 instead of 100.
  content->add("mission", "1,0,100,10\n7,31,2,10");
  EXPECT_TRUE(MissionScript::INIT());
  EXPECT_EQ(MissionScript::GET(7)->GetPlace(), 3);
  EXPECT_TRUE(MissionScript::GET(1)->IsTrade());
}

TEST_F(TableTest, LoginNeedsTextsAndTables) {
  const Ref<UIDataManager> data = UIDataManager::Instance();
  EXPECT_FALSE(data->CheckInitSuccess());
  data->Init();
  EXPECT_TRUE(data->CheckInitSuccess()) << log.all();
  EXPECT_EQ(MissionScript::GET(1)->GetTitle(), "A Fair Swap");
  // Takes the packages away after a successful start. The next Init must then report failure and
  // not keep the earlier success.
  Resources::assetManager = std::make_unique<NoAssetBundleManager>();
  data->Init();
  EXPECT_FALSE(data->CheckInitSuccess());
}
