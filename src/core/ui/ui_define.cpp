#include "core/ui/ui_define.h"

#include <algorithm>
#include <array>

#include "core/base/deployment.h"
#include "core/tables/lang.h"
#include "core/tables/text_numbers.h"
#include "core/tables/written.h"
#include "engine/base/format.h"
#include "engine/net/address.h"
#include "engine/ui/theme.h"
#include "rules/battles.h"

using namespace engine;

namespace {

constexpr std::array rankColors{"plain", "rare", "legendary", "super"};  // names in the theme

Color colorOf(int rank) {
  const bool known = rank >= 0 && rank < int(rankColors.size());
  return themeColor(known ? rankColors[std::size_t(rank)] : rankColors.back());
}

}  // namespace

const float UIDefine::BATTLE_TIME_LIMIT = battleTimeLimit;

std::string UIDefine::PATCH_URL() { return deployment().patchServer + "/ZQ/Android/"; }
std::string UIDefine::GOOGLE_PLAY_URL() { return deployment().storePage; }

bool UIDefine::IS_GAME_SERVER(const std::string& url) {
  // Names of requests are appended to the address, and must not become part of its host or query.
  const std::optional<http::Address> address = http::Address::read(url);
  if (!address || !address->query.empty() || !url.ends_with('/')) return false;
  if (address->isThisMachine()) return address->scheme == "http" || address->scheme == "https";
  return address->scheme == "https" && std::ranges::count(deployment().gameHosts, address->host) > 0;
}

void UIDefine::SET_SERVER_URL(const std::string&) {
  URL_TEST_LOGIN = GAME_SERVER_URL + "TestLogin";
  URL_AUTH = GAME_SERVER_URL + "Auth/";
  URL_GAME = GAME_SERVER_URL + "Game/";
}

std::string UIDefine::GET_RANK_COLOR_STRING(int rank) { return writeText(colorOf(rank)); }
Color UIDefine::GET_RANK_COLOR(int rank, float alpha) { return colorOf(rank).withAlpha(alpha); }

std::string UIDefine::POINT_WITH_K(int point) {
  return point < 1'000'000 ? written(point) : written(point / 1000) + "K";
}

std::string UIDefine::TEXT_WITH_COUNT(const std::string& text, int count) {
  return text + format(Lang::MSG("OBJECT_COUNT"), written(count));
}

std::string UIDefine::TEXT_WITH_GOAL(const std::string& text, int count, int count_goal) {
  if (count >= count_goal) return TEXT_WITH_COUNT(text, count_goal);
  return text + " x <color=red>" + written(count_goal) + "</color>";
}

std::string UIDefine::TIME_STRING(int year, int month, int day, int h, int m) {
  return withRowNumbers(Lang::MSG("TIME_FULL"), {year, month, day, h, m});
}

std::string UIDefine::COUNTDOWN_STRING(double sec, bool add_text, bool only_day) {
  constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;
  const auto time = [&]() -> std::string {
    const std::int64_t s = std::int64_t(sec);
    if (sec >= day && only_day) return withRowNumbers(Lang::MSG("TIME_D_ONLY"), {int(s / day)});
    if (sec >= day) return format(Lang::MSG("TIME_D"), s / day, s % day / hour);
    if (sec >= hour) return format(Lang::MSG("TIME_H"), s / hour, s % hour / minute);
    if (sec >= minute) return format(Lang::MSG("TIME_M"), s / minute);
    return format(Lang::MSG("TIME_S"), s % minute);
  };
  return add_text ? format(Lang::MSG("TIME_COUNTDOWN"), time()) : time();
}
