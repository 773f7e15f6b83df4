// MapSettingManager: the two teams as text. "1,0,0,12,3,0,1,0,0,0,0,0,2,..." has twelve numbers for each hero.
#include <utility>

#include "battle/commands/battle_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/map_setting_manager.h"
#include "core/base/id_list.h"
#include "data/player/hero_data.h"
#include "data/tables/item_script.h"

using namespace engine;

namespace {

struct Column {
  int HeroInfo::* member;
  bool isShort = true;  // 16 bits
};
constexpr Column columns[] = {{&HeroInfo::id, false}, {&HeroInfo::skin, false}, {&HeroInfo::spray},
                              {&HeroInfo::r, false},  {&HeroInfo::t, false},    {&HeroInfo::s},
                              {&HeroInfo::i, false},  {&HeroInfo::m0},          {&HeroInfo::m1},
                              {&HeroInfo::m2},        {&HeroInfo::m3},          {&HeroInfo::m4}};

HeroInfo infoOf(const HeroData& hero) {
  const auto& mods = hero.ModID;
  return {.id = hero.ID(),
          .skin = hero.GetSkinID(),
          .spray = hero.GetSprayID(),
          .r = hero.Rank,
          .t = hero.Tech,
          .s = hero.AdditionalSkillIndex,
          .i = hero.Item ? hero.Item->ID : 0,
          .m0 = mods[0],
          .m1 = mods[1],
          .m2 = mods[2],
          .m3 = mods[3],
          .m4 = mods[4]};
}

// Reads the values, which come as one text or separately. nullopt if one of them is no number.
std::optional<std::vector<int>> valuesOf(const CommandParameters& p) {
  std::vector<int> values;
  for (int i = 0; i < p.size(); ++i) {
    const std::optional<std::vector<int>> more = splitIds(p.asText(i));
    if (!more) return {};
    values.insert(values.end(), more->begin(), more->end());
  }
  return values;
}

std::optional<MapSettingManager::HeroInfos> readTeam(const CommandParameters& p) {
  const std::optional<std::vector<int>> values = valuesOf(p);
  if (!values || values->size() % std::size(columns) != 0) return {};

  MapSettingManager::HeroInfos team(values->size() / std::size(columns));
  auto value = values->begin();
  for (HeroInfo& info : team) {
    for (const auto& [member, isShort] : columns) {
      if (isShort && !std::in_range<std::int16_t>(*value)) return {};
      info.*member = *value++;
    }
  }
  return team;
}

}  // namespace

MapSettingManager::HeroInfos MapSettingManager::GetHeroInfos(const std::vector<SharedRef<HeroData>>& lineup) {
  HeroInfos infos;
  for (const SharedRef<HeroData>& hero : lineup)
    if (hero) infos.push_back(infoOf(*hero));
  return infos;
}

std::string MapSettingManager::GetHeroInfoToString(const HeroInfos& infos) {
  std::vector<int> values;
  for (const HeroInfo& info : infos)
    for (const auto& [member, isShort] : columns) values.push_back(isShort ? std::int16_t(info.*member) : info.*member);
  return joinIds(values);
}

MapSettingManager::HeroInfos MapSettingManager::GetStringToHeroInfo(const CommandParameters& p) {
  const std::optional<HeroInfos> team = readTeam(p);
  if (!team) logWarning("a team can't be read");
  return team.value_or(HeroInfos());
}

void MapSettingManager::commandBlueInfo(const CommandParameters& p) { blueInfos = GetStringToHeroInfo(p); }

void MapSettingManager::commandRedInfo(const CommandParameters& p) {
  redInfos = GetStringToHeroInfo(p);
  settingManager->SettingRedTeam();
}

void MapSettingManager::commandLeagueInfo(const commands::DuelNames& names) {
  battle::hub()->battleManager->InitPVPTitle(names.blue, names.red);
}
