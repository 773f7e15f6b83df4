#include "tour/account_differences.h"

#include <map>

#include "battle/loading/map_setting_manager.h"
#include "core/base/id_list.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/data/json.h"
#include "server/account.h"
#include "server/game_server.h"

using namespace engine;

namespace {

// Records of conquests. The server updates them when a conquest ends for the player. The client gets them over the
// conquest's socket, sometimes only when it connects again.
constexpr std::string_view toldLater[] = {"t_q", "t_q_w", "t_q_r", "t_q_k", "t_q_d", "q_p_f_e"};

using Lines = std::vector<std::string>;

void compare(Lines& found, const std::string& what, int shown, int kept) {
  if (shown != kept) found.push_back(format("the client has {0} {1} more than the server", shown - kept, what));
}

template <class Record>
void compareRecords(Lines& found, const Record& shown, const Record& kept) {
  for (const Field& field : typeOf<Record>().fields()) {
    if (std::ranges::count(toldLater, field.name) > 0) continue;
    const auto told = [&field](const Record& record) {
      return toJson(field.type(), field.at(const_cast<Record*>(&record)));
    };
    if (told(shown) != told(kept))
      found.push_back(
          format("the client knows {0} as {1}, the server as {2}", std::string(field.name), told(shown), told(kept)));
  }
}

void compareOwned(Lines& found, const std::string& what, const UserData::Counts& shown,
                  const std::vector<OwnedInfo>& kept) {
  std::map<int, int> counts;
  for (const auto& [id, count] : shown) counts[id] += count;
  for (const OwnedInfo& owned : kept) counts[owned.i] -= owned.c;
  for (const auto& [id, more] : counts)
    if (more != 0) found.push_back(format("the client has {0} of {1} {2} more than the server", more, what, id));
}

}  // namespace

std::vector<std::string> accountDifferences(GameServer& game) {
  Lines found;
  const UserData& user = *UserData::Instance();
  const Account& account = game.accounts.all().at(user.Nickname);
  compare(found, "gold", user.Gold, account.gold);
  compare(found, "chips", user.Chip, account.chip);
  compare(found, "balls", user.Ball, account.ball);
  compare(found, "super balls", user.BallSuper, account.ball_super);
  compare(found, "experience", user.Exp, account.exp);

  const UserRecord& record = *UserRecord::Instance();
  compareRecords<RecordInfo>(found, record, account.record_info);
  compareRecords<ExpInfo>(found, record, account.exp_info);
  compareRecords<SchoolInfo>(found, record, account.school_record_info);
  compareOwned(found, "mod", user.GetAllMods(), account.mod_info);
  compareOwned(found, "item", user.GetAllItems(), account.item_info);
  compareOwned(found, "spray", user.GetAllSprays(), account.spray_info);
  for (const HeroInfo& kept : account.hero_info)
    compareRecords(found, MapSettingManager::GetHeroInfos({HeroData::GET(kept.id)}).at(0), kept);
  for (const StageInfo& kept : account.stage_info)
    compare(found, format("parts of stage {0}", kept.id), user.GetStageNow(kept.id), kept.stage_now);
  const LineupManager& lineups = *LineupManager::Instance();
  for (int number = 0; number <= LineupManager::CONQUEST; ++number) {
    const auto kind = LineupManager::KIND(number);
    LineupManager::Ids shown;
    for (const auto& hero : lineups.GetLineup(kind, false)) shown.push_back(hero ? hero->ID() : 0);
    const lineup::Kind used = account.lineupInUse(kind);
    if (shown != account.lineup(used))
      found.push_back(format("the client knows line-up {0} as {1}, the server as {2}", number, joinIds(shown),
                             joinIds(account.lineup(used))));
    compare(found, format("formation of line-up {0}", number), lineups.GetFormation(kind),
            account.l_formation.at(used));
    const std::string& chain = account.l_chain_attack.at(used);
    if (!chain.empty() && chain != lineups.GetChainAttack(kind))
      found.push_back(format("the client knows chain attack {0} as {1}, the server as {2}", number,
                             lineups.GetChainAttack(kind), chain));
  }
  return found;
}
