#include "app/start/game_start_manager.h"

#include "app/exception_logger.h"
#include "app/game_end.h"
#include "app/start/game_loading_ui.h"
#include "app/start/patch_scene_prefab.h"
#include "core/assets/resources.h"
#include "core/base/engine_extensions.h"
#include "core/base/mathfx.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup.h"
#include "core/ui/popup_message.h"
#include "core/ui/prefer_no.h"
#include "core/ui/ui_define.h"
#include "core/ui/variable_screen.h"
#include "engine/app/app.h"
#include "engine/base/application.h"
#include "engine/base/budget.h"
#include "engine/base/format.h"
#include "engine/data/packages.h"
#include "engine/device/device.h"
#include "engine/scene/clock.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "login/select_lang_popup.h"
#include "net/credentials.h"
#include "services/firebase_manager.h"
#include "services/google_play_manager.h"
#include "services/permission_check.h"

using namespace engine;

REGISTER(GameStartManager)

namespace {

constexpr float logoTime = 2.5f;
constexpr float pressTime = 0.5f;  // delay of a button's action, so that its sound and animation are noticed

}  // namespace

void GameStartManager::onCreated() {
  Resources::SetAsssetManager();
  device().keepAwake();
  setTargetFrameRate(30);
  PopupManager::Instance();  // handles Enter and Space from now on
  if (packageCache::totalBytes() > budget::packages) packageCache::clear();
  Lang::Instance()->GetPatchMsg();
  permissionCheck->Init();
  start(startUp());
  ExceptionLogger::Instance();
  patchScenePrefab->object().setActive(false);
  GooglePlayManager::Instance()->Initialize();
  FirebaseManager::Instance()->Initialize();
}

void GameStartManager::onFrame() {
  if (EngineUtil::isBackKey() && !PopupManager::Instance()->ClosePopup()) GameEnd::Show(GameEndPrefab);
}

Sequence GameStartManager::startUp() {
  co_await seconds(0.2f);
  showVersion(std::string(applicationVersion));
  if (!SettingManager::Instance()->IsSettingData) co_await chooseLanguage();
  Logo->setActive(true);
  co_await seconds(logoTime);
  Mathfx::Shuffle(bimgs);
  if (restoredCopy) co_await tellOfDamagedAccounts();
  co_await checkVersion();
}

Sequence GameStartManager::chooseLanguage() {
  popupLang->setActive(true);
  co_await until([this] { return selectLang; });
  popupLang->getInChildren<SelectLangPopup>()->Save();
  popupLang->setActive(false);
  showVersion(std::string(applicationVersion));  // now in the chosen language
}

Sequence GameStartManager::tellOfDamagedAccounts() {
  leaveLogo();
  const std::string day = *std::exchange(restoredCopy, {});
  const auto notice = PopupMessage::MSG_TOP_PARENT(
      Lang::MSG("ACCOUNTS_DAMAGED"), format(Lang::MSG(day.empty() ? "ACCOUNTS_LOST" : "ACCOUNTS_FROM_COPY"), day));
  co_await until([notice] { return !notice; });
}

void GameStartManager::showVersion(const std::string& version) const {
  VersionText->setText(format(Lang::MSG("PATCH_VERSION"), version));
}

// Makes room for a message or the download. Otherwise the logo stays until the login opens, so that the background
// picture doesn't flash between them.
void GameStartManager::leaveLogo() {
  if (!Logo->active()) return;
  Logo->setActive(false);
  showBackground(SettingManager::Instance()->settingData.connectCount);
}

void GameStartManager::showBackground(int index) {
  if (bimgs.empty()) return;
  spriteIndex = (index + int(bimgs.size())) % int(bimgs.size());
  bimg->setSprite(bimgs[std::size_t(spriteIndex)]);
}
void GameStartManager::clickLeft() { showBackground(spriteIndex - 1); }
void GameStartManager::clickRight() { showBackground(spriteIndex + 1); }

void GameStartManager::ClickPatch() {
  if (isPending(&GameStartManager::DoPatch)) return;
  SoundManager::instance()->PlayUISound(SoundManager::button_normal);
  patchScenePrefab->IsStart = true;
  after(pressTime, &GameStartManager::DoPatch);
}

void GameStartManager::ClickPatchNo() {
  SoundManager::instance()->PlayUISound(SoundManager::button_normal);
  after(pressTime, quit);
}

// Opens the login, which loads the texts and tables of the content itself.
void GameStartManager::NextScene() {
  cancel(&GameStartManager::openPatchScreen);
  Logo->setActive(false);
  bi->setEnabled(true);
  mainPanel->setActive(false);
  loginManager->setActive(true);
  loadingUI->object().setActive(false);
  if (SettingManager::Instance()->settingData.googleId.empty() && !Credentials().guestId().empty()) showGusetMsg();
}

void GameStartManager::showGusetMsg() { GuestLoginText->setActive(true); }
void GameStartManager::ShowPopupError() { showProblem("PATCH_ERROR"); }
void GameStartManager::OpenPopup() { popupUI->get<VariableScreen>()->Show(); }
void GameStartManager::OnClickRetry() { GameEnd::DestorySingletonAndGameStart(); }

void GameStartManager::OnClickGoPlayStore() {
  device().openAddress(UIDefine::GOOGLE_PLAY_URL() + "&v=" + toText(Mathfx::random()));
}
