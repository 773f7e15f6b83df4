/*
 * Tests the history of received things, the marks, notices, events and scans, and above all how
 * their files survive restarts, changes of account and damage. The server code and the nickname
 * select an account's files, but enter() only changes these settings; restart() must follow, as
 * its loginComplete() loads the files. File names with 94812 belong to the account of S1 and abc,
 * which the fixture enters before each test.
 */
#include "data/records/record_manager.h"

#include <sys/resource.h>
#include "app/game_end.h"

#include <csignal>

#include "core/base/setting_manager.h"
#include "core/ui/ui_define.h"
#include "data/player/add_resource_data.h"
#include "engine/base/bytes.h"
#include "engine/data/json.h"
#include "player_test.h"

using namespace engine;

namespace {

using Thing = RecordManager::Kind;
using Source = RecordManager::Place;
using Ids = std::vector<int>;

// While an instance exists, files can't grow beyond `bytes`, as on a full disk.
class FullDisk {
 public:
  // The signal is ignored before the limit falls, because before_ is initialised ahead of this
  // body. Otherwise SIGXFSZ would end the process at the first write beyond the limit; now the
  // write fails with an error. Only the soft limit is lowered, since an unprivileged process
  // couldn't raise the hard one again.
  explicit FullDisk(rlim_t bytes = 1) {
    getrlimit(RLIMIT_FSIZE, &limit_);
    const rlimit full{bytes, limit_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &limit_);
    std::signal(SIGXFSZ, before_);
  }

 private:
  rlimit limit_{};
  void (*const before_)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

struct RecordManagerTest : PlayerTest {
  RecordManagerTest() {
    UIDefine::GAME_SERVER_URL.clear();
    enter("S1", "abc");
  }
  ~RecordManagerTest() override {
    UIDefine::GAME_SERVER_URL.clear();
    setWallClock({});
  }

  void enter(const std::string& server, const std::string& nickname) {
    SettingManager::Instance()->settingData.server = server;
    user.Nickname = nickname;
  }
  Path file(const std::string& name) const { return folders().data / name; }
  void receive(int gold) { records.ItemGet(Source::League, AddResourceData().AddGold(gold), ""); }
  int gold(std::size_t entry) { return records.GetAllList().at(entry).itemInfo.at(0).count; }
  // Loads the records again, as at the next start of the program.
  void restart() { records.loginComplete(); }
};

}  // namespace

TEST_F(RecordManagerTest, FileNamesContainAccountCode) {
  EXPECT_EQ(RecordData::getUserCode(), "94812");
  // The name consists of RC, the version 2, the account code 94812 and the kind 0. The old name
  // below contains the server code itself instead.
  EXPECT_EQ(RecordData::getFileName(2, RecordData::GetInfo), "RC2948120");
  EXPECT_EQ(RecordData::getFileNameVer3(4, RecordData::Notice), "RC49481241");
  EXPECT_EQ(RecordData::getOldFileName(RecordData::GetInfo), "RC1S1YWJj0");
  enter("S1", "마렌");
  EXPECT_EQ(RecordData::getUserCode(), "1523066") << "16-bit units count, not bytes";
}

// Equal ids are merged into a count, so mods 5, 5, 7 become 5 twice and 7 once. A reward before
// the login and an empty one leave no entry.
TEST_F(RecordManagerTest, EntryContainsEachThingOnce) {
  AddResourceData reward;
  reward.AddGold(300).AddChip(2).AddMod({5, 5, 7});
  records.ItemGet(Source::World, reward, "");
  EXPECT_EQ(records.GetRecordAllCount(), 0) << "nobody has logged in";
  restart();
  records.ItemGet(Source::World, AddResourceData(), "");
  EXPECT_EQ(records.GetRecordAllCount(), 0) << "nothing was received";
  records.ItemGet(Source::World, reward, "1,2");
  EXPECT_EQ(toJson(records.GetAllList().at(0).itemInfo, {.names = true}),
            R"([{"kind":"Gold","id":0,"count":300},{"kind":"Chip","id":0,"count":2},)"
            R"({"kind":"Mod","id":5,"count":2},{"kind":"Mod","id":7,"count":1}])");
}

TEST_F(RecordManagerTest, HistoryKeepsLatestEntries) {
  restart();
  // Of 1005 entries the oldest 6 are dropped, so 999 remain and the first has gold 7.
  for (int i = 1; i <= 1005; ++i) receive(i);
  restart();
  ASSERT_EQ(records.GetRecordAllCount(), 999);
  EXPECT_EQ(gold(0), 7);
  EXPECT_EQ(gold(998), 1005);
}

TEST_F(RecordManagerTest, UnreadableEntryStaysInFile) {
  // The file is a JSON array of texts, each holding the JSON of one entry, so a single entry can
  // be unreadable without spoiling the array. It isn't counted, but must keep its place when later
  // entries are saved.
  const std::string later = R"({"place":7,"itemInfo":"as another version writes it"})";
  writeFile(file("RC2948120"), toJson(std::vector{later}));
  restart();
  receive(1);
  restart();
  receive(2);
  restart();
  EXPECT_EQ(records.GetRecordAllCount(), 2);
  std::vector<std::string> entries;
  ASSERT_FALSE(fromJson(readFile(file("RC2948120")).value(), entries));
  ASSERT_EQ(entries.size(), 3u);
  EXPECT_EQ(entries[0], later);
}

TEST_F(RecordManagerTest, DamagedFileIsRenamed) {
  restart();
  receive(1);
  enter("S2", "abc");
  restart();
  enter("S1", "abc");
  // Cut at 40 characters the text is no longer valid JSON, while {} is valid but isn't a list.
  // Both files are set aside under another name, and a new history starts.
  writeFile(file("RC2948120"), readFile(file("RC2948120")).value().substr(0, 40));
  writeFile(file("RC2948122"), "{}");
  restart();
  EXPECT_EQ(records.GetRecordAllCount(), 0);
  EXPECT_TRUE(fileExists(file("RC2948120.damaged-1")));
  EXPECT_TRUE(fileExists(file("RC2948122.damaged-1")));
  receive(2);
  restart();
  EXPECT_EQ(gold(0), 2);
}

TEST_F(RecordManagerTest, UnreadableFileDoesNotPreventLogin) {
  // This makes a folder with the name of a record file, which therefore can't be read as a file.
  // The login logs that once and goes on.
  writeFile(file("RC2948123") / "in the way", "");
  restart();
  EXPECT_EQ(log.count("RC2948123"), 1);
  records.PlayEvent(RecordManager::DEFENCE_ROUND_START, 5);
  receive(1);
  restart();
  EXPECT_EQ(records.GetPlayEvent(RecordManager::DEFENCE_ROUND_START), 5);
  EXPECT_EQ(records.GetRecordAllCount(), 1);
}

TEST_F(RecordManagerTest, RecordsAreSeparatePerAccount) {
  restart();
  receive(1);
  records.PlayEvent(RecordManager::DEFENCE_ROUND_START, 5);
  enter("S2", "abc");
  restart();
  EXPECT_EQ(records.GetRecordAllCount(), 0);
  EXPECT_EQ(records.GetPlayEvent(RecordManager::DEFENCE_ROUND_START), 0);
  enter("S1", "abc");
  restart();
  EXPECT_EQ(records.GetRecordAllCount(), 1);
  EXPECT_EQ(records.GetPlayEvent(RecordManager::DEFENCE_ROUND_START), 5);
}

// At a third-party server the settings still contain the code of the client's own game server. So the records of
// players with the same nickname can only be told apart by the third-party server's address or key.
TEST_F(RecordManagerTest, RecordsAreSeparateAtThirdPartyServers) {
  restart();
  receive(1);
  UIDefine::GAME_SERVER_URL = "http://127.0.0.1:1/";
  restart();
  EXPECT_EQ(records.GetRecordAllCount(), 0);
  receive(2);
  restart();
  EXPECT_EQ(gold(0), 2);
  // Deletes the files of the third-party account only; the entry with gold 1 under S1 must still
  // be there.
  RecordData::deleteFilesOfAccount();
  UIDefine::GAME_SERVER_URL.clear();
  restart();
  ASSERT_EQ(records.GetRecordAllCount(), 1);
  EXPECT_EQ(gold(0), 1);

  // Nickname and port both change by one digit; the two changes must not cancel each other in the
  // code.
  enter("", "Bob1");
  UIDefine::GAME_SERVER_URL = "http://127.0.0.1:5000/";
  const std::string first = RecordData::getUserCode();
  enter("", "Bob2");
  UIDefine::GAME_SERVER_URL = "http://127.0.0.1:5001/";
  EXPECT_NE(RecordData::getUserCode(), first);
}

TEST_F(RecordManagerTest, OldFileFormatsAreImported) {
  const std::string entry =
      R"({"dateString":"2019-01-02 03:04:05","place":"Ball","data":null,"itemInfo":[{"kind":"Gold","id":0,"count":%}]})";
  const auto with = [&](const char* count) { return std::string(entry).replace(entry.find('%'), 1, count); };
  // This format keeps all lists in one file. The position in newCheckList is the kind, so [4] at
  // index 6 marks skin 4, and the position in eventRecordList is the event, so the 1 at index 1
  // belongs to DEFENCE_BUFF_SELECT. A list may be null.
  writeFile(file("RC794812"), R"({"getInfoList":[)" + with("70") +
                                  R"(],"newCheckList":[null,null,null,null,null,null,[4]],)"
                                  R"("lockList":[],"eventRecordList":[3,1],"noticeDataList":null})");
  restart();
  EXPECT_EQ(gold(0), 70);
  EXPECT_TRUE(records.IsNewItem(Thing::Skin, 4));
  EXPECT_EQ(records.GetPlayEvent(RecordManager::DEFENCE_BUFF_SELECT), 1);

  const std::string first = toJson(std::vector{with("10")});
  writeFile(file("RC1S1YWJj0"), first);
  restart();
  EXPECT_EQ(gold(0), 10);
  // If the old file were imported afresh at the next start, this entry would not follow the 10 any
  // more.
  receive(20);
  restart();
  EXPECT_EQ(gold(0), 10);
  EXPECT_EQ(gold(1), 20);

  enter("S2", "abc");
  const std::string name = RecordData::getFileName(2, RecordData::GetInfo);
  writeFile(file(name), first);
  // The .newer file starts with the checksum of the main file and then has one entry per line, to
  // be added to those of the main file. Its last line is cut off and ignored, so 10 and 30 remain.
  // The second start shows that neither is doubled or lost.
  writeFile(file(name + ".newer"), std::to_string(crc32(first)) + "\n" + toJson(with("30")) + "\n" + R"("{\"da)");
  for (int start = 0; start < 2; ++start) {
    restart();
    ASSERT_EQ(records.GetRecordAllCount(), 2);
    EXPECT_EQ(gold(1), 30);
  }
}

TEST_F(RecordManagerTest, GetInfoListFindsLastDayWithEntries) {
  restart();
  const auto at = [this](const char* time, int gold) {
    setWallClock([time] { return parseDate(time)->toUtc(); });
    receive(gold);
  };
  at("2026-03-01 23:00:00", 1);
  at("2026-03-01 23:30:00", 2);
  at("2026-03-04 01:00:00", 3);
  // Searching back from March 3 skips the empty March 2 and ends at March 1, whose two entries
  // come back. March 4 is later and isn't considered.
  const auto found = records.GetInfoListReverseDate(*parseDate("2026-03-03 12:00:00"));
  ASSERT_EQ(found.size(), 2u);
  EXPECT_EQ(found[0].itemInfo[0].count, 2) << "the newest first";
  EXPECT_TRUE(records.GetInfoListReverseDate(*parseDate("2026-02-28 12:00:00")).empty());
  EXPECT_EQ(records.GetInfoList(*parseDate("2026-03-01 23:00:00")).size(), 2u);
}

TEST_F(RecordManagerTest, MarksEndWithTheirThings) {
  login();
  enter("S1", "abc");
  restart();
  user.IncResouce(Source::Ball, AddResourceData().AddMod(101).AddItem(1).AddSkin(1), "");
  EXPECT_EQ(records.GetNewItemList(Thing::Mod), Ids{101});
  records.SetLock(Thing::Mod, 101, true);
  restart();
  EXPECT_TRUE(records.IsNewItem(Thing::Item, 1) && records.IsLockItem(Thing::Mod, 101));
  // This removes the only copy of mod 101, and the next save drops its new mark and its lock too.
  user.DecMod(101, 1);
  records.SaveData(RecordData::New);
  EXPECT_FALSE(records.isKindNew(Thing::Mod));
  EXPECT_FALSE(records.IsLockItem(Thing::Mod, 101));
  EXPECT_TRUE(records.isKindNew(Thing::Skin));
  records.ItemCheck(Thing::Skin, 1);
  EXPECT_FALSE(records.isKindNew(Thing::Skin));
}

TEST_F(RecordManagerTest, NoticesKeepReadState) {
  setWallClock([] { return Date(2026, 3, 20); });
  restart();
  // On March 20 notice 1 is 15 days old and isn't kept, while notice 2 with 10 days is. Once
  // known, a notice can be updated even with an older date, March 1, and stays read.
  records.AddNoticeTitle(1, "old", "2026-03-05 00:00:00");
  records.AddNoticeTitle(2, "first", "2026-03-10 00:00:00");
  records.AddNoticeTitle(3, "second", "2026-03-19 00:00:00");
  records.SetNoticeRead(2);
  records.AddNoticeTitle(2, "better", "2026-03-01 00:00:00");
  EXPECT_EQ(records.GetNewestNoticeNumber(), 3);
  EXPECT_EQ(records.GetNoticeDataList().size(), 2u);
  records.SaveData(RecordData::Notice);
  restart();
  EXPECT_TRUE(records.isNoticeRead(2));
  EXPECT_EQ(records.GetNoticeDataList().at(1).title, "better");
  EXPECT_EQ(records.GetNoticeDataList().at(1).date, Date(2026, 3, 1));
  // Notice 3 is named, and 2 stays although it isn't. With 9 alone, which matches neither, the
  // newest number falls to 0.
  records.CheckOldNotice({9, 3});
  EXPECT_EQ(records.GetNoticeDataList().size(), 2u);
  records.CheckOldNotice({9});
  EXPECT_EQ(records.GetNewestNoticeNumber(), 0);
}

TEST_F(RecordManagerTest, AnalysisAndScanInfoAreSaved) {
  restart();
  records.SetAnalysis("Ash", {{.id = 3, .r = 9}});
  std::vector<RecordManager::ScanHeroData> heroes;
  // Five heroes make one scan, found by the set of their ids, and a single hero makes another, so
  // GetScanInfo(9) finds the second although 9 is also among the five. The fifth number of the
  // array is m4.
  for (const int id : {9, 3, 5, 1, 7}) heroes.emplace_back(id, 0, std::array{1, 0, 0, 0, 2});
  records.SetScanInfo("Ash", 7, "Quills", 2, heroes, 4);
  records.SetScanInfo("Rowan", 8, "", 0, heroes[0]);
  restart();
  EXPECT_EQ(records.GetAnalysis("Ash")->hero_info.at(0).r, 9);
  EXPECT_FALSE(records.IsAnalysis("Rowan"));
  ASSERT_TRUE(records.GetScanInfo({1, 3, 5, 7, 9})) << "in whatever order";
  EXPECT_EQ(records.GetScanInfo({1, 3, 5, 7, 9})->ScanHerodata.at(0).m4, 2);
  EXPECT_EQ(records.GetScanInfo(9)->nickname, "Rowan");
  records.RemoveScanInfo(9);
  restart();
  EXPECT_FALSE(records.GetScanInfo(9));
}

// Records stored without a server code pass to S1 only as long as S1 has no files of its own. So
// gold 7 moves, but the later 8 doesn't replace it.
TEST_F(RecordManagerTest, RecordsMoveToNamedServer) {
  enter("", "abc");
  restart();
  receive(7);
  enter("S1", "abc");
  restart();
  ASSERT_EQ(records.GetRecordAllCount(), 1);
  EXPECT_EQ(gold(0), 7);

  enter("", "abc");
  restart();
  receive(8);
  enter("S1", "abc");
  restart();
  EXPECT_EQ(gold(0), 7) << "an account that has files keeps them";
}

TEST_F(RecordManagerTest, HistorySurvivesFailedSaves) {
  restart();
  receive(1);
  {
    // The block lifts the limit before the next entry arrives. The failed save must neither lose
    // the first entry nor prevent the second from being saved.
    const FullDisk disk;
    records.SaveData(RecordData::GetInfo);
  }
  receive(2);
  restart();
  ASSERT_EQ(records.GetRecordAllCount(), 2);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(gold(std::size_t(i)), i + 1);
}
