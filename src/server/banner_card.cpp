#include "server/banner_card.h"

#include "core/base/id_list.h"
#include "rewards/banner_script.h"
#include "rules/raid_bosses.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/game_server.h"

namespace {

// Returns how often the player has beaten the raid boss at the rank that `info` stands for; empty if it stands for
// none. Each boss has ten numbers in the enumeration, of which the first five stand for its ranks D to S.
std::string summonWins(const Account& player, BannerScript::INFO info) {
  if (info < BannerScript::ClearSummon_9400_D || info > BannerScript::ClearSummon_9430_S) return "";
  constexpr int bosses[] = {raidBoss::overdue, raidBoss::rubout, raidBoss::mildew, raidBoss::bookworm,
                            raidBoss::dogear};
  constexpr int rankD = 2;
  const int offset = info - BannerScript::ClearSummon_9400_D;
  const auto wins = player.summonWins.find(joinIds({bosses[offset / 10], rankD + offset % 10}));
  return std::to_string(wins == player.summonWins.end() ? 0 : wins->second);
}

// Returns the figure or the date that the banner shows. For the date of a banner that isn't won yet, returns the
// current time.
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
    case BannerScript::LeagueObtainDate: return player.school_record_info.LeagueObtainDate;
    case BannerScript::TotalConquest: return std::to_string(record.TotalConquest);
    case BannerScript::TotalConquestWin: return std::to_string(record.TotalConquestWin);
    case BannerScript::TotalConquestKill: return std::to_string(record.TotalConquestKill);
    default: return summonWins(player, banner.Info);
  }
}

}  // namespace

std::string bannerCard(const GameServer& game, const Account& player, int banner) {
  const BannerScript* const row = game.tables.banners.find(banner);
  return std::to_string(banner) + ";" + game.clans->nameOf(player.nickname) + ";" + player.nickname + ";" +
         (row ? told(player, *row) : "");
}
