// The options of the lobby: account, sound, graphics, messages and language, a page each. What the player changes holds
// at once, and is kept.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "net/login/log_in_handler.h"

class ImageToggleBtn;
struct PushChange;

class SettingOption : public engine::Component {
  COMPONENT(SettingOption, engine::Component)
  using Label = engine::Ref<engine::Text>;

  void OnClickDivisionButton(int tab);
  void close();

  // The switches of these have just changed.
  void setFrame();
  void setAdvertisement() { changePush("advertising", advertisement); }
  void setAnnounce() { changePush("notice", announce); }
  void setMission() { changePush("mission_complete", mission); }
  void setQuestion() { changePush("customer", question); }
  static void storePush(const PushChange& reply, const engine::Ref<ImageToggleBtn>& toggle);

  void clickAccountChnage(int type);  // a LogInHandler::LOGIN_TYPE
  void OnClickChangeAccountOk();
  void OnClickChangeAccountCancel();
  void clickLogout();
  void clickReset();
  void clickTerms();
  void clickQuestion();
  void clickShowAchievement();
  OPERATIONS(OnClickDivisionButton, close, setFrame, setAdvertisement, setAnnounce, setMission, setQuestion,
             clickAccountChnage, OnClickChangeAccountOk, OnClickChangeAccountCancel, clickLogout, clickReset,
             clickTerms, clickQuestion, clickShowAchievement)

  // Pages, and what marks the tab of each.
  std::vector<GameObject> divisionViews, DivisionHighlightImages;

  GameObject AccountPanel;
  Label Account;
  GameObject accountImageNone, accountImageGuest, accountImageGoogle, accountImageFacebook;
  GameObject ChangePaenl;  // guests link their account here
  GameObject LogoutPanel;
  GameObject GooglePlayAchievement;
  GameObject ResetButton;
  // Takes the account's place while the player decides between the game on this device and the one of an account.
  GameObject MoveAccountPanel;
  Label MoveLastLogin, MoveNickname, MoveSync, MovePurchase;
  Label NowLastLogin, NowNickname, NowSync, NowPurchase;

  engine::Ref<engine::Slider> bgmVolume, effectVolume;
  std::vector<engine::Ref<engine::Toggle>> qualitys;  // by graphics class
  engine::Ref<ImageToggleBtn> frame;
  Label fpsText;
  engine::Ref<ImageToggleBtn> advertisement, announce, mission, question;
  std::vector<engine::Ref<engine::Toggle>> languageList;  // by Lang::Language
  FIELDS(divisionViews, DivisionHighlightImages, AccountPanel, Account, accountImageNone, accountImageGuest,
         accountImageGoogle, accountImageFacebook, ChangePaenl, LogoutPanel, GooglePlayAchievement, ResetButton,
         MoveAccountPanel, MoveLastLogin, MoveNickname, MoveSync, MovePurchase, NowLastLogin, NowNickname, NowSync,
         NowPurchase, bgmVolume, effectVolume, qualitys, frame, fpsText, advertisement, announce, mission, question,
         languageList)

  void onEnabled() override;
  void onStarted() override;
  void onFrame() override;
  void onDisabled() override;

 private:
  void setGraphic(int graphic);
  void setBGMVolume(float volume);
  void setEffectVolume(float volume);
  void save();
  void setLocalIndex(int index);
  void showLanguage(int index);
  void changePush(const char* kind, const engine::Ref<ImageToggleBtn>& toggle);
  engine::Sequence fade(bool isIn);

  void showAccount();
  void moveAccountGoogle(const std::string& data, const std::string& token);
  void moveAccountFacebook(const std::string& data, const std::string& token);
  void moveAccount(LogInHandler::LOGIN_TYPE type, const std::string& data, const std::string& token);
  void showMove(bool on);
  void reset(const std::string& typed) const;

  engine::SequenceHandle opening, closing;
  bool isChange = false;  // of a volume, since the last save
  int beforeLanguage = 0;
  int afterLanguage = -1;  // which the player is being asked about
  bool isLock = false;     // the language is being shown, not chosen

  LogInHandler::LOGIN_TYPE loginType = LogInHandler::NONE;
  // The account whose game the player may move to.
  struct AccountChangeData {
    LogInHandler::LOGIN_TYPE changeType = LogInHandler::NONE;
    std::string token;
  } changeData;
};
