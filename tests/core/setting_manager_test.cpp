/*
 * Checks what SettingManager makes of a missing, old or damaged settings file, and what it brings
 * back at the next start. The manager reads its file when it is created, so a test first prepares
 * the device and the file and then requests the instance. A restart is simulated by destroying the
 * manager and requesting it again.
 */
#include "core/base/setting_manager.h"

#include "core/base/battle_switches.h"
#include "core/base/cipher_manager.h"
#include "core/base/device_spec.h"
#include "core/base/file_in_output.h"
#include "core/base/option.h"
#include "data/player/user_data.h"
#include "engine/base/date.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "game_test.h"

using namespace engine;
using testing::StartsWith;

namespace {

struct SettingsTest : GameTest {
  ~SettingsTest() override { setWallClock({}); }

  // Reads the settings again, as at the next start.
  static Ref<SettingManager> restart() {
    // There may be no manager yet, as in a test that hasn't asked for one. References to the old
    // one are false afterwards.
    if (const Ref<SettingManager> old = findFirst<SettingManager>()) destroy(old->object());
    return SettingManager::Instance();
  }
  // Encrypts the text as the manager expects it, so that a test can get past the decryption and
  // try the JSON itself.
  static void write(std::string_view json) {
    FileInOutput::writeStringToFile(CipherManager::AESEncrypt256ToBase64(json, "c7d20e5b"), SettingManager::fileName);
  }
  // One digit for each switch, in the order of the list, so a position in the text is the index of
  // a switch.
  static std::string switches(const SettingManager& settings) {
    std::string text;
    for (const bool on : settings.settingData.battleSettings) text += on ? '1' : '0';
    return text;
  }
};

}  // namespace

TEST_F(SettingsTest, DeviceSpecPoints) {
  // A limit has to be exceeded to count. 512, 1600 and 2048 give 0 points together, one more of
  // each gives 4, and that holds up to 1024, 2000 and 3072. One more again gives 8.
  struct {
    int graphicsMemory, megahertz, memory, points;
  } const devices[] = {{512, 1600, 2048, 0}, {513, 1601, 2049, 4}, {1024, 2000, 3072, 4}, {1025, 2001, 3073, 8}};
  for (const auto& [graphicsMemory, megahertz, memory, points] : devices) {
    auto made = std::make_unique<Device>();
    made->facts.graphicsMemory = graphicsMemory;
    made->facts.megahertz = megahertz;
    made->facts.memory = memory;
    setDevice(std::move(made));
    EXPECT_EQ(DeviceSpec::getDeviceSpecPoint(), points);
  }
}

TEST_F(SettingsTest, FirstRunDetectsLanguageAndGraphics) {
  const auto device = [](const char* language, int graphicsMemory) {
    auto made = std::make_unique<Device>();
    made->facts.language = language;
    made->facts.graphicsMemory = graphicsMemory;
    made->facts.memory = 4096;
    made->facts.megahertz = 2000;
    setDevice(std::move(made));
  };
  device("es", 1024);
  const Ref<SettingManager> weak = SettingManager::Instance();
  EXPECT_FALSE(weak->IsSettingData);
  // Only the first thirteen switches are compared, so further ones don't affect this test.
  EXPECT_THAT(switches(*weak), StartsWith("1111000011001"));
  EXPECT_EQ(weak->settingData.chainSkill, 1);
  EXPECT_EQ(weak->settingData.soundBGMVolume, 0.75f);
  EXPECT_EQ(weak->getLocalString(), "spa");
  // Texts and voices are chosen separately: a Spanish device gets Spanish texts with English
  // voices.
  EXPECT_EQ(weak->getLocalStringSound(), "eng");
  EXPECT_TRUE(parseDate(weak->settingData.InstallTime));
  EXPECT_TRUE(FileInOutput::readStringFromFile(SettingManager::fileName));

  // Without this the restart would read the settings of the weak device and detect nothing.
  deleteFile(FileInOutput::pathForDocumentsFile(SettingManager::fileName));
  device("zh-Hans", 2048);
  const Ref<SettingManager> strong = restart();
  EXPECT_THAT(switches(*strong), StartsWith("1111111111111"));
  EXPECT_FALSE(strong->isWrapLang());
}

TEST_F(SettingsTest, SettingsAreRestoredAtNextStart) {
  setWallClock([] { return Date(2026, 3, 1, 23, 30); });
  SettingManager::Instance()->settingData.GuestID = "guest-7";
  SettingManager::Instance()->settingData.frame = 1;
  SettingManager::Instance()->setPushOption(
      {{.advertising = "on", .notice = "off", .mission_complete = "", .warisland = "on"}});
  SettingManager::Instance()->settingData.id = "마렌";
  SettingManager::Instance()->setPopupToday("offer");
  // Entered twice on purpose: the same name must remain a single entry.
  SettingManager::Instance()->setPopupToday("offer");

  const Ref<SettingManager> next = restart();
  EXPECT_TRUE(next->IsSettingData);
  EXPECT_EQ(next->settingData.connectCount, 1);
  EXPECT_EQ(next->settingData.GuestID, "guest-7");
  EXPECT_EQ(next->settingData.id, "마렌");
  EXPECT_EQ(next->settingData.pushAdvertisement, 1);
  EXPECT_EQ(next->settingData.pushAnnounce, 0);
  EXPECT_EQ(next->settingData.popupToday.size(), 1u);
  // The stored time is the start of the day and not 23:30.
  EXPECT_EQ(next->settingData.popupToday.at("offer"), Date(2026, 3, 1).ticks());
  // The frame setting of 1 is applied at the start and not only read.
  EXPECT_EQ(targetFrameRate(), 60);
}

TEST_F(SettingsTest, OldFilesGetNewSwitches) {
  // The file has eleven switches, with the last false at index 9. After loading, this false is at
  // index 10, so a new switch was inserted before it and not just appended. The null for the id
  // must not make the file invalid.
  write(R"({"battleSettings": [false, true, false, true, true, true, true, true, true, false, true], "id": null})");
  const Ref<SettingManager> settings = SettingManager::Instance();
  EXPECT_THAT(switches(*settings), StartsWith("0101111111011"));
  EXPECT_EQ(settings->settingData.chainSkill, 0);
}

TEST_F(SettingsTest, UnknownLanguageFallsBackToDevice) {
  // No language has this number, so the stored value can't be used.
  write(R"({"local": 9})");
  EXPECT_EQ(SettingManager::Instance()->getLocal(), Lang::eng);
}

// Whatever is wrong with the file, it is kept, because it may still contain the id with which a guest logs in.
TEST_F(SettingsTest, DamagedFileIsReplacedByCompleteDefaults) {
  const Path file = folders().data / SettingManager::fileName;
  // In turn: no Base64, data that can't be decrypted, JSON that breaks off, a value of the wrong
  // type, and a folder in place of the file.
  const std::function<void()> damages[] = {
      [&] { writeFile(file, "no Base64"); },
      [&] { writeFile(file, "QUJDREVGR0hJSktMTU5PUA=="); },
      [&] { write(R"({"GuestID": "guest-7", "graphic": )"); },
      [&] { write(R"({"GuestID": "guest-7", "graphic": "much"})"); },
      [&] { writeFile(file / "in the way", ""); },
  };
  for (const auto& damage : damages) {
    // The previous round has left a good file, which must go first. Otherwise the folder of the
    // last case couldn't be made.
    deleteFile(file);
    damage();
    const Ref<SettingManager> settings = restart();
    EXPECT_TRUE(settings->IsSettingData) << "it isn't the first start";
    // Two of the files contain a readable id, but nothing is taken over from a file that fails as
    // a whole.
    EXPECT_EQ(settings->settingData.GuestID, "");
    EXPECT_EQ(settings->settingData.soundBGMVolume, 0.75f);
    EXPECT_EQ(settings->settingData.soundEffectVolume, 1);
    EXPECT_EQ(settings->settingData.battleSettings.size(), std::size_t(BattleSwitches::SETTING_COUNT));
  }
  // The defaults were saved in place of the damaged file, so this start reads them normally and
  // counts as the next one.
  EXPECT_EQ(restart()->settingData.connectCount, 1);
  // Each damaged file gets a number of its own, so a later one doesn't overwrite an earlier one.
  for (std::size_t i = 1; i <= std::size(damages); ++i)
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged-" + std::to_string(i)));
  EXPECT_EQ(log.count("SettingData.json: "), int(std::size(damages)));
}
