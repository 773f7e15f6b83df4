#include "lobby/options/setting_option.h"
#include "community/clan/clan_data.h"
#include "core/base/file_in_output.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "core/ui/popup.h"
#include "core/ui/popup_message.h"
#include "core/ui/widgets/hold_to_repeat.h"
#include "core/ui/widgets/image_toggle_btn.h"
#include "data/player/user_data.h"
#include "data/records/record_data.h"
#include "engine/data/json.h"
#include "engine/data/packages.h"
#include "engine/data/template.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "game_test.h"
#include "lobby/options/account_page.h"
#include "lobby/options/language_page.h"
#include "lobby/options/push_page.h"
#include "lobby/options/sound_page.h"
#include "login/account_requests.h"
#include "login/login_handlers.h"
#include "net/credentials.h"
#include "net/phone_services.h"
#include "web_server.h"

using namespace engine;

namespace {

struct SettingOptionTest : GameTest {
  SettingOptionTest() {
    addContentFolders();
    settings().local = Lang::eng;
    Lang::Instance()->init();
    create("SoundManager")->add<SoundManager>();
    pop->add<Canvas>();
    UIDefine::URL_GAME = UIDefine::GAME_SERVER_URL = Credentials::ownServer = server.address();
  }
  ~SettingOptionTest() override {
    UIDefine::URL_GAME.clear();
    UIDefine::GAME_SERVER_URL.clear();
  }

  // Returns the paths requested since the last call.
  std::string asked() {
    std::string paths;
    for (const HttpServer::Request& request : server.takeRequests()) paths += request.path;
    return paths;
  }

  static SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }
  // Reads the settings from their file.
  static SettingManager::SettingData& savedSettings() {
    destroy(SettingManager::Instance()->object());
    return settings();
  }

  void open() {
    if (!option) option = copy(findTemplate("SettingOption"), pop)->get<SettingOption>();
    option->object().setActive(true);
    app->runFor(0.6f);
  }
  void click(const char* path) {
    EXPECT_EQ(press(path), "");
    app->runFor(0.4f);
  }
  template <class Page>
  Page& page() const {
    return *option->object().getInChildren<Page>();
  }
  Ref<ImageToggleBtn> row(const char* path) const { return option->object().findByName(path)->get<ImageToggleBtn>(); }
  // Returns the text of the topmost message box; empty if there is none.
  static std::string takeBoxText() {
    const std::vector<Ref<PopupMessage>> boxes = findAll<PopupMessage>();
    return boxes.empty() ? "" : boxes.back()->Desc->text();
  }

  const GameObject pop = create("PopCanvas", create("UI"));
  Ref<SettingOption> option;
  std::string answer = "{}";
  WebServer server{[this](const HttpServer::Request&) { return HttpServer::Response{.body = answer}; }};
};

}  // namespace

TEST_F(SettingOptionTest, ChangesApplyAtOnceAndAreSaved) {
  open();
  click("Tabs/Graphic");
  click("qualitys/High");
  click("Frame/frame");
  EXPECT_EQ(targetFrameRate(), 60);
  EXPECT_TRUE(settings().battleSettings[4]);
  EXPECT_EQ(savedSettings().graphic, 2);
  EXPECT_EQ(settings().frame, 1);

  click("Tabs/Sound");
  page<SoundPage>().effectVolume->setValue(0.2f);
  EXPECT_EQ(press(page<SoundPage>().bgmVolume->object()), "");  // pressed in the middle: half volume
  EXPECT_FLOAT_EQ(SoundManager::instance()->object().get<AudioSource>()->volume(), 0.25f);
  const SettingManager::SettingData& saved = savedSettings();
  EXPECT_FLOAT_EQ(saved.soundBGMVolume, 0.5f);
  EXPECT_FLOAT_EQ(saved.soundEffectVolume, 0.2f);

  EXPECT_TRUE(PopupManager::Instance()->ClosePopup());
  app->runFor(0.4f);
  EXPECT_TRUE(option->object().active());
  app->runFor(0.2f);
  EXPECT_FALSE(option->object().active());
  open();
  EXPECT_TRUE(page<AccountPage>().object().active());
  EXPECT_FALSE(page<SoundPage>().object().active());
}

TEST_F(SettingOptionTest, ClosingWhileOpeningDoesNotFlash) {
  open();
  option->object().setActive(false);
  option->object().setActive(true);
  app->runFor(0.1f);
  const float reached = option->object().get<CanvasGroup>()->alpha;
  EXPECT_TRUE(PopupManager::Instance()->ClosePopup());
  app->frames(2);
  EXPECT_LE(option->object().get<CanvasGroup>()->alpha, reached);
  app->runFor(0.6f);
  EXPECT_FALSE(option->object().active());
}

TEST_F(SettingOptionTest, ServerDecidesPushMessages) {
  PushChange reply;
  reply.advertising = "off";
  reply.notice = "on";
  PushPage::storePush(reply, {});
  EXPECT_EQ(settings().pushAdvertisement, 0);
  reply.E = "6";
  reply.notice = "off";
  PushPage::storePush(reply, {});
  const SettingManager::SettingData& saved = savedSettings();
  EXPECT_EQ(saved.pushAdvertisement, 0);
  EXPECT_EQ(saved.pushAnnounce, 1);
  EXPECT_EQ(saved.pushMission, 1);

  open();
  click("Tabs/Push");
  EXPECT_FALSE(row("advertisement")->IsOn());
  EXPECT_TRUE(row("question")->IsOn());
  const Ref<ImageToggleBtn> announce = row("announce");
  EXPECT_TRUE(announce->IsOn());
  answer = R"({"E": "6"})";
  click("Switches/announce");
  EXPECT_EQ(asked(), "/PushChange");
  EXPECT_TRUE(announce->IsOn());
}

TEST_F(SettingOptionTest, LanguageChangeAsksFirst) {
  open();
  click("Tabs/Language");
  EXPECT_EQ(page<LanguagePage>().languageList.size(), Lang::langValues.size());
  click("languageList/eng");
  EXPECT_EQ(takeBoxText(), "");
  click("languageList/spa");
  EXPECT_NE(takeBoxText().find("English → Español"), std::string::npos);
  click("Buttons/NoButton");
  EXPECT_TRUE(page<LanguagePage>().languageList[Lang::eng]->isOn());
  EXPECT_EQ(settings().local, Lang::eng);

  click("languageList/spa");
  click("Buttons/YesButton");
  EXPECT_EQ(settings().local, Lang::spa);
}

TEST_F(SettingOptionTest, LinkedAccountIsShownBeforeGuest) {
  settings().GuestID = "guest-7";
  settings().googleId = "player-9";
  open();
  EXPECT_EQ(page<AccountPage>().Account->text(), "player-9");
  EXPECT_TRUE(page<AccountPage>().accountImageGoogle->active());
  EXPECT_FALSE(page<AccountPage>().ChangePaenl->active());
  LogInHandler::otp = "once";
  click("LogoutPanel/Logout");
  EXPECT_EQ(settings().GuestID + settings().googleId + LogInHandler::otp, "");
}

TEST_F(SettingOptionTest, LinkingOffersExistingGame) {
  settings().GuestID = "guest-7";
  UserData::Instance()->Nickname = "Rowan";
  const PhoneServices phone;
  open();
  answer = R"({"E": "2"})";
  click("Buttons/Google");
  click("Buttons/OkButton");
  EXPECT_FALSE(phone.games.signedIn);
  const std::string there = R"({"last_login": "2026-03-01 12:00:00", "nickname": "Maren", "exp": 4000, "count": 2})";
  answer = R"({"E": "1003", "D": )" + toJson(there) + "}";
  click("Buttons/Google");
  EXPECT_TRUE(GoogleLoginHandler::changeFailCallback.empty());
  EXPECT_FALSE(page<AccountPage>().AccountPanel->active());
  EXPECT_EQ(page<AccountPage>().MoveNickname->text(), "Maren");
  EXPECT_EQ(page<AccountPage>().MoveLastLogin->text(), "2026.03.01");
  EXPECT_EQ(page<AccountPage>().MoveSync->text(), "80%");
  EXPECT_EQ(page<AccountPage>().MovePurchase->text(), "O");
  EXPECT_EQ(page<AccountPage>().NowNickname->text(), "Rowan");
  EXPECT_EQ(page<AccountPage>().NowPurchase->text(), "X");
  click("MoveAccountPanel/Buttons/Ok");
  click("Buttons/YesButton");
  EXPECT_EQ(asked(), "/GuestToGoogle/GuestToGoogle/GuestToMoveGoogle");
  click("Buttons/OkButton");
  click("MoveAccountPanel/Buttons/Cancel");
  EXPECT_TRUE(page<AccountPage>().AccountPanel->active());
  page<AccountPage>().OnClickChangeAccountOk();
  EXPECT_EQ(takeBoxText(), "");

  // The offer to switch to the existing game stays while another page of the options is open. It is dropped when the
  // options close.
  answer = R"({"E": "1003", "D": )" + toJson(there) + "}";
  click("Buttons/Google");
  click("Tabs/Sound");
  click("Tabs/Account");
  EXPECT_FALSE(page<AccountPage>().AccountPanel->active());
  click("Tabs/Sound");
  option->close();
  app->runFor(0.6f);
  open();
  EXPECT_TRUE(page<AccountPage>().AccountPanel->active());

  answer = R"({"E": "1003", "D": "no record"})";
  click("Buttons/Facebook");
  EXPECT_TRUE(page<AccountPage>().AccountPanel->active());
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(1003));
}

TEST_F(SettingOptionTest, ResetRequiresTypedWord) {
  settings().GuestID = "guest-7";
  open();
  const auto reset = [this](const char* word) {
    click("More/ResetButton");
    click("Buttons/YesButton");
    EXPECT_EQ(typeText("InputField", word), "");
    click("Buttons/YesButton");
  };
  reset("reset");
  EXPECT_EQ(takeBoxText(), Lang::MSG("ACCOUNT_RESET_INPUT_FAIL"));
  click("Buttons/OkButton");
  ClanData::Instance()->state = ClanData::JoinWait;
  reset("Reset");
  EXPECT_EQ(takeBoxText(), Lang::MSG("ACCOUNT_RESET_FAIL"));
  click("Buttons/OkButton");
  EXPECT_EQ(asked(), "");
  ClanData::Instance()->state = ClanData::None;
  const std::string stories = RecordData::getFileName(2, RecordData::Event);
  FileInOutput::writeStringToFile("[3,1]", stories);
  reset("Reset");
  EXPECT_EQ(asked(), "/InitAccount");
  EXPECT_EQ(savedSettings().GuestID, "");
  EXPECT_FALSE(FileInOutput::readStringFromFile(stories)) << "who begins anew has seen no story";
}

TEST_F(SettingOptionTest, ResetNeedsAccount) {
  open();
  EXPECT_TRUE(page<AccountPage>().accountImageNone->active());
  EXPECT_FALSE(page<AccountPage>().ResetButton->active());
}

TEST_F(SettingOptionTest, MovingSwitchTakesOneTap) {
  const Ref<ImageToggleBtn> toggle = copy(findTemplate("ImageToggleBtn"), pop)->get<ImageToggleBtn>();
  toggle->Switch();
  toggle->Switch();
  EXPECT_TRUE(toggle->IsOn());
  app->frames(2);
  toggle->object().setActive(false);  // while the knob moves
  toggle->object().setActive(true);
  const Ref<Rectangle> knob(toggle->toggleBtn->rectangle());
  EXPECT_EQ(knob->anchoredPosition(), Vec2(24, 0));
  toggle->Switch();
  app->runFor(0.3f);
  EXPECT_FALSE(toggle->IsOn());
  EXPECT_EQ(knob->anchoredPosition(), Vec2(0));
  toggle->Switch();
  app->frames(2);
  toggle->noMoveEffectSwitch();  // while the knob moves
  app->runFor(0.3f);
  EXPECT_EQ(knob->anchoredPosition(), Vec2(0));
}

TEST_F(SettingOptionTest, HeldButtonRepeats) {
  int count = 0;
  const SequenceHandle counting =
      SoundManager::instance()->start(PressSettingCountButton::TouchStart([&count] { ++count; }));
  EXPECT_EQ(count, 1);
  app->runFor(0.45f);
  EXPECT_EQ(count, 1);
  app->runFor(0.4f);
  EXPECT_EQ(count, 5);
  counting.stop();
  app->runFor(1);
  EXPECT_EQ(count, 5);
}
