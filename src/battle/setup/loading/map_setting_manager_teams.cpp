// How the two teams travel: "1,0,0,12,3,0,1,0,0,0,0,0,2,..." holds twelve numbers for each hero.
#include <span>
#include <utility>

#include "battle/hud/battle_manager.h"
#include "battle/setup/commands/command_parameters.h"
#include "battle/setup/loading/factory_manager.h"
#include "battle/setup/loading/map_setting_manager.h"
#include "data/hero_data.h"
#include "data/item_script.h"
#include "engine/base/number.h"

using namespace engine;

namespace {

struct Column {
  int HeroInfo::*member;
  bool isShort = true;  // 16 bits
};
constexpr Column COLUMNS[] = {{&HeroInfo::id, false}, {&HeroInfo::skin, false}, {&HeroInfo::spray},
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

// They come as one text, or already apart.
std::vector<std::string> valuesOf(const CommandParameters& p) {
  std::vector<std::string> values;
  for (int i = 0; i < p.size(); ++i) {
    const std::string text = p.asText(i);
    for (std::size_t from = 0; from < text.size();) {
      const std::size_t end = std::min(text.find(',', from), text.size());
      values.push_back(text.substr(from, end - from));
      from = end + 1;
    }
  }
  return values;
}

std::optional<HeroInfo> readHero(std::span<const std::string> values) {
  if (values.size() < std::size(COLUMNS)) return {};
  HeroInfo info;
  for (std::size_t i = 0; i < std::size(COLUMNS); ++i) {
    const std::optional<int> value = parseInt(values[i]);
    if (!value || (COLUMNS[i].isShort && !std::in_range<std::int16_t>(*value))) return {};
    info.*COLUMNS[i].member = *value;
  }
  return info;
}

}  // namespace

MapSettingManager::HeroInfos MapSettingManager::GetHeroInfos(const std::vector<std::shared_ptr<HeroData>>& lineup) {
  HeroInfos infos;
  for (const std::shared_ptr<HeroData>& hero : lineup)
    if (hero) infos.push_back(infoOf(*hero));
  return infos;
}

std::string MapSettingManager::GetHeroInfoToString(const HeroInfos& infos) {
  std::string text;
  for (const HeroInfo& info : infos) {
    for (const auto& [member, isShort] : COLUMNS) {
      if (!text.empty()) text += ',';
      text += std::to_string(isShort ? std::int16_t(info.*member) : info.*member);
    }
  }
  return text;
}

MapSettingManager::HeroInfos MapSettingManager::GetStringToHeroInfo(const CommandParameters& p) {
  const std::vector<std::string> values = valuesOf(p);
  HeroInfos infos;
  for (std::size_t first = 0; first < values.size(); first += std::size(COLUMNS)) {
    const std::optional<HeroInfo> info = readHero(std::span(values).subspan(first));
    if (!info) {
      logWarning("a team can't be read at its hero " + std::to_string(infos.size() + 1));
      return {};
    }
    infos.push_back(*info);
  }
  return infos;
}

void MapSettingManager::commandBlueInfo(const CommandParameters& p) { blueInfos = GetStringToHeroInfo(p); }

void MapSettingManager::commandRedInfo(const CommandParameters& p) {
  redInfos = GetStringToHeroInfo(p);
  settingManager->SettingRedTeam();
}

void MapSettingManager::commandLeagueInfo(const CommandParameters& p) {
  FactoryManager::Instance()->ResourceManager->battleManager->InitPVPTitle(p.asText(0), p.asText(1));
}
