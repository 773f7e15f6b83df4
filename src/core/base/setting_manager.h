// The settings of this device and who logged in last, in one enciphered file.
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

  // As it stands in the file; what an old file lacks has the value given here.
  struct SettingData {
    int connectCount = 0;  // starts that found a file
    // Push messages that the player wants, 0 or 1.
    int pushAdvertisement = 0, pushAnnounce = 0, pushMission = 0;
    int graphic = 0;  // 0 low, 1 middle, 2 high
    int frame = 0;    // 1: 60 frames a second, else 30
    float soundBGMVolume = 0, soundEffectVolume = 0;
    int local = 0;   // a Lang::Language
    std::string id;  // the player's name

    // Accounts.
    std::string googleId, GuestID, facebookId, token, ExpirationTime;
    std::string InstallTime;
    std::string server;  // the game code of the chosen one
    std::string pushRegistrationId;

    std::vector<int> qualityPoint{1, 1, 1, 1, 3, 3, 15, 10};  // older versions read their weights here
    std::deque<bool> battleSettings;  // by SettingPanel::SETTING_TYPE; battle_switches.h has what is missing
    engine::OrderedMap<std::string, std::int64_t> popupToday;  // the UTC day on which each was silenced, in ticks
    std::int64_t reviewPopupDay = 0;                           // local ticks
    int chainSkill = 0;
    bool chattingAlram = false;
    bool isLanguageChosen = false, isAgreed = false;  // until then the next start asks again
    FIELDS(connectCount, pushAdvertisement, pushAnnounce, pushMission, graphic, frame, soundBGMVolume,
           soundEffectVolume, local, id, googleId, GuestID, facebookId, token, ExpirationTime, InstallTime, server,
           pushRegistrationId, qualityPoint, battleSettings, popupToday, reviewPopupDay, chainSkill, chattingAlram,
           isLanguageChosen, isAgreed)
  };

  SettingData settingData;
  bool IsSettingData = true;  // false on the first run on this device
  static constexpr const char* fileName = "SettingData.json";

  void SaveSetting();
  void setFps() const;
  // All battle switches for a graphics class.
  void setGraphic(int graphic);
  bool GetBattleSettings(int type) const { return settingData.battleSettings.at(std::size_t(type)); }
  void setPushOption(const Option& option);
  void setPopupToday(const std::string& popupId);

  Lang::Language getLocal() const { return Lang::Language(settingData.local); }
  std::string getLocalString() const;       // "eng"
  std::string getLocalStringSound() const;  // heroes speak only "kor" and "eng"
  bool isWrapLang() const { return getLocal() != Lang::chi; }
  // The graphics class that the device can bear: 0 or 2.
  static int checkDeviceLow();

  void onCreated() override;

 private:
  bool readSetting();
  void makeSetting();
};
