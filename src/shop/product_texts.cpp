/*
 * Composes the texts about the super pass from language texts and the player's remaining time, and
 * reads the withdrawal terms from a file for the current language.
 */
#include "shop/product_texts.h"

#include "core/base/engine_extensions.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"

std::string superPassText() {
  constexpr int secondsOfAWeek = 604'800;
  const std::string text = Lang::MSG("SUPER_PASS_FIRST_BUY_DESC");
  // With 604,799 seconds left only the description is returned; from 604,800 on, the remaining
  // time follows in orange.
  if (UserData::Instance()->GetSuperPassRemainTime() < secondsOfAWeek) return text;
  return text + engine::format(" <color=ORANGE>{0}</color>", superPassTimeLeft(true));
}

std::string superPassTimeLeft(bool asCountdown) {
  return UIDefine::COUNTDOWN_STRING(UserData::Instance()->GetSuperPassRemainTime(), asCountdown, true);
}

std::string withdrawalTerms() {
  return EngineExtensions::readStreamingFile("desc_tow_" + SettingManager::Instance()->getLocalString() + ".txt");
}
