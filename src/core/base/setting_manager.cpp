/*
 * Loads the settings when the component is created, and saves them encrypted. `onCreated` reads
 * the file, makes new settings if there is none or it can't be used, completes the battle
 * switches, applies the frame rate and saves. Later changes are made in `settingData` and reach
 * the file through `SaveSetting`. `setPopupToday` calls it itself, whereas `setGraphic` and
 * `setPushOption` leave that to the caller.
 */
#include "core/base/setting_manager.h"

#include <algorithm>

#include "core/base/battle_switches.h"
#include "core/base/before_saving_settings.h"
#include "core/base/cipher_manager.h"
#include "core/base/deployment.h"
#include "core/base/file_in_output.h"
#include "core/base/option.h"
#include "core/ui/popup_message.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "engine/data/json.h"
#include "engine/device/device.h"
#include "engine/scene/clock.h"

using namespace engine;

REGISTER(SettingManager)

namespace {

Lang::Language deviceLanguage() {
  // The first language whose name begins the device's language wins, so the order of `langValues`
  // matters if several match.
  for (const Lang::Language language : Lang::langValues)
    if (device().facts.language.starts_with(Lang::deviceNames[language])) return language;
  return Lang::eng;
}

bool hasToldOfFullDisk = false;

// Returns false if the file can't be written, e.g. because the disk is full.
bool save(SettingManager::SettingData settings) {
  // The settings were passed by value, so changes made here reach the file but not the manager's
  // `settingData`.
  beforeSavingSettings(settings);
  const std::string text = CipherManager::AESEncrypt256ToBase64(toJson(settings), deployment().settingsPassPhrase);
  return guarded("saving the settings", [&] { FileInOutput::writeStringToFile(text, SettingManager::fileName); });
}

}  // namespace

void SettingManager::onCreated() {
  using enum FileInOutput::Found;
  const FileInOutput::Found found =
      FileInOutput::read(fileName, [this](const auto& file) { return readSetting(file); });
  // A damaged file also counts as existing settings, because the game has run on this device
  // before.
  IsSettingData = found != Nothing;
  if (found != Record) makeSetting();

  // Adds switches that an older file lacks, with their defaults. In files with fewer than 13 switches, those from the
  // tenth on had other meanings, so they are dropped.
  std::deque<bool>& switches = settingData.battleSettings;
  // For example, 11 switches are cut to 9, while 5 stay 5; both are then filled up from the table.
  // The cut must come first, or the old meanings would survive.
  if (switches.size() < 13) switches.resize(std::min<std::size_t>(switches.size(), 9));
  // `GetBattleSettings` uses `at`, which throws for a missing switch.
  while (switches.size() < BattleSwitches::SETTING_COUNT)
    switches.push_back(BattleSwitches::table[switches.size()].isOn);
  setFps();
  // Saves at once, so that the new count of loads, or the newly made settings, are in the file
  // even if nothing else changes.
  save(settingData);
}

JsonError SettingManager::readSetting(const std::string& file) {
  // Trimmed because `writeStringToFile` ends the file with a line break, which isn't part of the
  // Base64 text.
  const std::optional<std::string> json =
      CipherManager::AESDecrypt256ToBase64(trimmed(file), deployment().settingsPassPhrase);
  JsonError error = json ? fromJson(*json, settingData) : JsonError{"can't be deciphered"};
  if (error) return error;
  // With an invalid language no text could be shown, nor could the player choose another language.
  if (std::ranges::count(Lang::langValues, settingData.local) == 0) settingData.local = deviceLanguage();
  // Reached only if the file could be used, so new settings start at 0.
  ++settingData.connectCount;
  return {};
}

void SettingManager::makeSetting() {
  settingData = {};
  settingData.graphic = checkDeviceLow();
  settingData.soundBGMVolume = 0.75f;
  settingData.soundEffectVolume = 1;
  settingData.pushAdvertisement = settingData.pushAnnounce = settingData.pushMission = 1;
  settingData.InstallTime = toText(Date::localNow());
  settingData.chainSkill = 1;
  settingData.local = deviceLanguage();
  // Must come after the reset above, which empties the battle switches.
  setGraphic(settingData.graphic);
}

void SettingManager::SaveSetting() {
  // The flag is set only when a save fails, so the player is told once per program run. A failure
  // in `onCreated` neither shows the message nor sets the flag.
  if (!save(settingData) && !std::exchange(hasToldOfFullDisk, true))
    PopupMessage::MSG_WARNING({}, Lang::MSG("SETTINGS_UNSAVED"));
}

void SettingManager::setFps() const { setTargetFrameRate(settingData.frame == 1 ? 60 : 30); }

void SettingManager::setGraphic(int graphic) {
  // An unknown class counts as low.
  const std::size_t quality = graphic == 1 || graphic == 2 ? std::size_t(graphic) : 0;
  // Discards the player's own choices of switches, too.
  settingData.battleSettings.clear();
  for (const BattleSwitches::Row& row : BattleSwitches::table)
    settingData.battleSettings.push_back(row.byQuality.at(quality));
}

void SettingManager::setPushOption(const Option& option) {
  // Any text other than "on", even an empty one, switches the message off.
  settingData.pushAdvertisement = option.push.advertising == "on";
  settingData.pushAnnounce = option.push.notice == "on";
  settingData.pushMission = option.push.mission_complete == "on";
}

void SettingManager::setPopupToday(const std::string& popupId) {
  // The start of the day is stored, so every choice on the same UTC day gives the same number.
  settingData.popupToday[popupId] = Date::utcNow().startOfDay().ticks();
  SaveSetting();
}

std::string SettingManager::getLocalString() const { return nameOf(getLocal()); }
std::string SettingManager::getLocalStringSound() const { return getLocal() == Lang::kor ? "kor" : "eng"; }

int SettingManager::checkDeviceLow() {
  const DeviceFacts& facts = device().facts;
  // All three limits must be exceeded: a device with exactly 3072 of memory gets 0, however fast
  // it is.
  return facts.graphicsMemory > 1024 && facts.memory > 3072 && facts.megahertz > 1900 ? 2 : 0;
}
