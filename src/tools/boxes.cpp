// Developer scene that shows every kind of message box, in every language. Opened with --scene Boxes.
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/popup_message_gm.h"
#include "data/player/message_data.h"
#include "data/player/ui_data_manager.h"
#include "lobby/alarms/popup_alarm.h"
#include "lobby/alarms/popup_panel_alarm.h"
#include "lobby/mail/open_mail.h"

using namespace engine;

namespace {

// Apart from speakNext(), each operation opens one box at once. Nothing is kept here between
// calls, so they can be run in any order. The texts are looked up at each call, which means that a
// box opened after speakNext() asks the newly loaded tables.
struct Boxes : Component {
  LOCAL_COMPONENT(Boxes, Component)

  void onCreated() override { UIDataManager::Instance()->Init(); }

  void speakNext() {
    // A reference, so the next line changes the shared setting itself, and does so before Init()
    // loads the tables again. The remainder wraps round: with 3 languages, 2 becomes (2 + 1) % 3 =
    // 0.
    int& language = SettingManager::Instance()->settingData.local;
    language = (language + 1) % int(Lang::langValues.size());
    UIDataManager::Instance()->Init();  // reloads the tables, which contain names in only one language
  }
  void tell() { PopupMessage::MSG({}, "", words()); }
  void tellMuch() { PopupMessage::MSG({}, "", manyWords()); }
  void ask() { PopupMessage::QUESTION({}, title(), words(), Lang::MSG("GuestLoginPopup")); }
  void askForToday() { PopupMessage::QUESTION_TODAY({}, "Boxes", title(), words(), ""); }
  void askForText() { PopupMessage::MSG_INPUT({}, title(), words(), Lang::MSG("VIEW_hero"), true, {}); }
  void askForGold() { PopupMessage::RESOURCE_GOLD(500, {}, words(), ""); }
  void refuse() { PopupMessage::NOT_ENOUGH_GOLD_CHIP(500, 60); }
  void announce() { PopupMessageGM::SHOW({}, title(), manyWords(), true, {}, true); }
  // Puts gold, chips, balls, mods, items and a spray into one mail, so that a single box has to
  // find room for them together. Each id is set along with a count of its own: 1 for the mods and
  // items, 5 for the spray.
  void bringMail() {
    MessageData mail;
    mail.sender = title();
    mail.contents = words();
    mail.gold = 1000;
    mail.chip = 30;
    mail.ball = mail.ball_super = 2;
    mail.normal_mod_id = 101, mail.rare_mod_id = 201, mail.legendary_mod_id = 301, mail.super_mod_id = 401;
    mail.normal_mod_count = mail.rare_mod_count = mail.legendary_mod_count = mail.super_mod_count = 1;
    mail.normal_item_id = 1, mail.rare_item_id = 101, mail.legendary_item_id = 201;
    mail.normal_item_count = mail.rare_item_count = mail.legendary_item_count = 1;
    mail.spray_id = 13, mail.spray_count = 5;
    openMail(mail, {}, true);
  }
  void notice() { PopupAlarm::SHOW({}, title(), words(), true, {}); }
  void award() { PopupPanelAlarm::SHOW({}, title(), words(), PopupPanelAlarm::KIND::hero, 1, true, 0, {}); }
  OPERATIONS(speakNext, tell, tellMuch, ask, askForToday, askForText, askForGold, refuse, announce, bringMail, notice,
             award)

 private:
  static std::string title() { return Lang::MSG("MISSION_TITLE_11"); }
  static std::string words() { return Lang::MSG("MISSION_DESC_11"); }
  static std::string manyWords() {
    std::string all = words();
    // Adds 30 copies to the one already there, so the text stands 31 times, with a line break
    // before each added copy.
    for (int i = 0; i < 30; ++i) all += "\n" + words();
    return all;
  }
};

}  // namespace
