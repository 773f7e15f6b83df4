#include "server/banner_card.h"

#include "server/calendar.h"
#include "server/clans.h"
#include "server/game_server.h"

namespace {

// A banner that isn't won yet is shown as if it were won now.
std::string told(const Account& player, const BannerScript& banner) {
  const RecordInfo& record = player.record_info;
  switch (banner.Info) {
    case BannerScript::DATE: {
      const auto won = player.banners.find(banner.ID);
      return serverTime(won == player.banners.end() ? engine::Date::utcNow() : won->second);
    }
    case BannerScript::SYNC: return std::to_string(player.exp);
    case BannerScript::TotalLeague: return std::to_string(record.TotalLeague);
    case BannerScript::TotalLeagueKill: return std::to_string(record.TotalLeagueKill);
    case BannerScript::LeagueBoxOpen: return std::to_string(player.school_record_info.LeagueBoxOpen);
    case BannerScript::TotalDefence: return std::to_string(record.TotalDefence);
    case BannerScript::TotalDefenceRound: return std::to_string(record.TotalDefenceRound);
    default: return "";  // no banner of the table tells anything else
  }
}

}  // namespace

std::string bannerCard(const GameServer& game, const Account& player, int banner) {
  const BannerScript* const row = game.tables.banners.find(banner);
  return std::to_string(banner) + ";" + game.clans->nameOf(player.nickname) + ";" + player.nickname + ";" +
         (row ? told(player, *row) : "");
}
