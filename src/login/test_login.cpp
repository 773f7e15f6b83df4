#include "login/test_login.h"

#include <utility>

#include "community/chat/chatting_popup_manager.h"
#include "community/clan/clan_data.h"
#include "core/base/setting_manager.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "engine/app/app.h"
#include "engine/base/utf16.h"
#include "events/event_record.h"
#include "login/log_in_handler.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "rules/errors.h"
#include "rules/text_lengths.h"
#include "tutorial/tutorial_manager.h"

void TestLogin::Request(const std::string& id) { HttpAgent::NEW()->LoginAs(id); }

// The order matters: later calls use data that earlier ones have set.
void TestLogin::Succeed() {
  if (nickname.empty() || engine::utf16Length(nickname) > text_length::longestName)  // the settings store the name
    throw UnreadableReply("a login without a player's name");
  UserData::Instance()->Init(nickname, exp, banner, gold, chip, ball, ball_super, stage_info, skin_list, spray_info,
                             mod_info, item_info);
  UserData::Instance()->SetPurchaseProduct(product);
  ConquestPartyManager::Instance()->onLogin(conquest_address, plays_conquest);
  ChattingPopupManager::Instance()->Init(chat_address);
  ClanData::Instance()->init(clan_name, clan_master_nickname, clan_wait, chat_address);
  UserRecord::Instance()->Init(record_info, exp_info, research_list, fellowship_info, school_list, school_record_info);
  EventRecord::Instance()->Init(event_list, app_review, event_word_completion, event_fools_day);
  HeroData::INIT(hero_info, hero_work_info);
  LineupManager::Instance()->Init(l_formation, l_chain_attack, l_friendly, l_world, l_league, l_defence, l_summon,
                                  l_conquest, l_competition, l_plug);
  UIDataManager::Instance()->fcmRegister();
  UIDataManager::Instance()->SetSuperBallOpenCount(open_ball_super);
  SettingManager::Instance()->settingData.id = nickname;
  SettingManager::Instance()->setPushOption(option);
  TutorialManager::setTutorialInfo(tutorial);
  if (const auto next = std::exchange(succeedCallback, {})) next();
  RecordManager::Instance()->loginComplete();
  SettingManager::Instance()->SaveSetting();
}

void TestLogin::Failed() {
  const bool hasPassword = !LogInHandler::otp.empty() && failCallback;
  if (E == HttpAgent::ERROR_NOT_FOUND_SESSION && hasPassword) return std::exchange(failCallback, {})();
  if (E != codeOf(Error::CannotSave)) return WarnOfError(*this, engine::quit);
  WarnOfError(*this);
  if (hasPassword) failCallback();  // the player can touch the screen again
}
