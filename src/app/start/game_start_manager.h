// The first scene: checks the version with the patch server, downloads missing content packages, and starts the login.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "login/version_file.h"

class GameLoadingUI;
class PatchScenePrefab;
class PermissionCheck;

class GameStartManager : public engine::Component {
  COMPONENT(GameStartManager, engine::Component)

  using Version = VersionFile;
  Version patchVersion;

  std::vector<engine::Ref<engine::Sprite>> bimgs;  // backgrounds; one is shown
  engine::Ref<engine::Image> bimg;
  engine::Ref<GameLoadingUI> loadingUI;
  engine::Ref<engine::Image> bi;  // covers the patch screen when it is finished
  GameObject mainPanel;
  GameObject Logo;
  GameObject loginManager;
  GameObject popupUI;
  GameObject popupExitUI;  // shown if the application is too old
  GameObject popupError;
  GameObject popupLang;
  GameObject GuestLoginText;
  engine::Ref<PatchScenePrefab> patchScenePrefab;
  engine::Ref<PermissionCheck> permissionCheck;
  GameObject GameEndPrefab;
  GameObject PatchAndStartButton;
  engine::Ref<engine::Text> VersionText;
  GameObject patchText;  // asks whether to download
  engine::Ref<engine::Text> patchTextLabel;
  FIELDS(bimgs, bimg, loadingUI, bi, mainPanel, Logo, loginManager, popupUI, popupExitUI, popupError, popupLang,
         GuestLoginText, patchScenePrefab, permissionCheck, GameEndPrefab, PatchAndStartButton, VersionText, patchText,
         patchTextLabel)

  void ClickLangOk() { selectLang = true; }
  void clickLeft();
  void clickRight();
  void OpenPopup();
  void OnClickGoPlayStore();
  void OnClickRetry();  // after an error: restarts the game
  void ClickPatch();
  void ClickPatchNo();
  // Sets whether the player wants to stay on the patch screen, for its quiz, when the download is over.
  void ClickToggle(bool stay) { IsPatchContinueHero = stay; }
  void NextScene();
  OPERATIONS(ClickLangOk, clickLeft, clickRight, OpenPopup, OnClickGoPlayStore, OnClickRetry, ClickPatch, ClickPatchNo,
             ClickToggle, NextScene)

  // Set if the accounts of the client's own server were damaged: the date of the backup that replaces them; empty if
  // there was none.
  static inline std::optional<std::string> restoredCopy;

  void ShowPopupError();
  // Whether the server is run by another player, who can help with problems.
  static bool isThirdPartyServer();
  // Reports that packages or tables are damaged or too large. Names the server if another player runs it.
  void showUnusableContent();
  void showGusetMsg();

  // Converts a version to a number that can be compared: "1.2.3" is 1002003. nullopt if a part isn't a number.
  static std::optional<std::int64_t> getVersion(const std::string& text);

  void onCreated() override;
  void onFrame() override;

 private:
  // The steps to the login. Each ends by starting the next, or with a popup.
  engine::Sequence startUp();
  engine::Sequence chooseLanguage();
  engine::Sequence tellOfDamagedAccounts();
  engine::Sequence checkVersion();
  engine::Sequence checkContent();
  engine::Sequence askForDownload(std::uint64_t bytes);
  void DoPatch();
  engine::Sequence downloadPackages();
  engine::Sequence Verify();  // opens all packages, and saves an index of their files

  template <class Request>
  engine::Sequence awaitReply(Request request);
  void showProblem(const std::string& text);
  bool readVersion(const std::string& file);
  void showVersion(const std::string& version) const;
  void openPatchScreen();
  void leaveLogo();
  void showBackground(int index);
  static bool isCached(const std::string& package);
  engine::Sequence downloadPackage(std::string name);
  engine::Sequence watchDownload();

  int spriteIndex = 0;  // index of the background
  bool selectLang = false;
  bool IsPatchContinueHero = false;

  static constexpr int PatchThreadNumber = 5;  // parallel downloads
  std::vector<std::string> assetBundleNames;
  int PatchCount = 0;     // packages that are missing on this device
  int patchingCount = 0;  // packages that were downloaded
  int downloads = 0;      // running downloads
  int errorCount = 0;
  float nowProgress = 0;  // progress of one of the running downloads; watchDownload only checks whether it changes
};
