// The settings of this device and the last login, in one encrypted file.
//   SettingManager::Instance()->settingData.soundBGMVolume
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "core/tables/lang.h"

struct Option;

class SettingManager : public Singleton<SettingManager> {
  COMPONENT(SettingManager, Singleton<SettingManager>)

  // The contents of the file. Fields that an old file lacks keep these defaults.
  struct SettingData {
    int connectCount = 0;  // how often an existing settings file was loaded
    // Push messages that the player wants, 0 or 1.
    int pushAdvertisement = 0, pushAnnounce = 0, pushMission = 0;
    int graphic = 0;  // 0 low, 1 middle, 2 high
    int frame = 0;    // 1: 60 frames a second, else 30
    float soundBGMVolume = 0, soundEffectVolume = 0;
    int local = 0;   // a Lang::Language
    std::string id;  // the player's name

    // Login data: ids at the sign-in services, and the guest account.
    std::string googleId, GuestID, facebookId, token, ExpirationTime;
    std::string InstallTime;
    std::string server;  // the game code of the chosen server
    std::string pushRegistrationId;

    // Unused: weights of the battle switches, for older versions of the game.
    std::vector<int> qualityPoint{1, 1, 1, 1, 3, 3, 15, 10};
    std::deque<bool> battleSettings;  // by BattleSwitches::SETTING_TYPE; missing ones get their default
    // By popup id: the UTC day on which the player chose "not again today", in ticks.
    engine::OrderedMap<std::string, std::int64_t> popupToday;
    std::int64_t reviewPopupDay = 0;  // last request for a review, in ticks of local time
    int chainSkill = 0;
    bool chattingAlram = false;
    FIELDS(connectCount, pushAdvertisement, pushAnnounce, pushMission, graphic, frame, soundBGMVolume,
           soundEffectVolume, local, id, googleId, GuestID, facebookId, token, ExpirationTime, InstallTime, server,
           pushRegistrationId, qualityPoint, battleSettings, popupToday, reviewPopupDay, chainSkill, chattingAlram)
  };

  SettingData settingData;
  bool IsSettingData = true;  // false on the first run on this device
  static constexpr const char* fileName = "SettingData.json";

  void SaveSetting();
  void setFps() const;
  // Sets all battle switches to the defaults of a graphics class.
  void setGraphic(int graphic);
  bool GetBattleSettings(int type) const { return settingData.battleSettings.at(std::size_t(type)); }
  void setPushOption(const Option& option);
  void setPopupToday(const std::string& popupId);

  Lang::Language getLocal() const { return Lang::Language(settingData.local); }
  std::string getLocalString() const;       // code of the language: "eng"
  std::string getLocalStringSound() const;  // "kor" or "eng": heroes speak no other language
  bool isWrapLang() const { return getLocal() != Lang::chi; }
  // The recommended graphics class for this device: 0 or 2.
  static int checkDeviceLow();

  void onCreated() override;

 private:
  engine::JsonError readSetting(const std::string& file);
  void makeSetting();
};
