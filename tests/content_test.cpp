// The content as it is shipped: what no other test would notice.
#include <map>
#include <set>
#include <sstream>

#include "battle/ai/pattern_script.h"
#include "battle/buffs/buff_string.h"
#include "core/lang.h"
#include "core/script_manager.h"
#include "core/ui_data_manager.h"
#include "data/dialog_script.h"
#include "data/item_kind_script.h"
#include "data/item_script.h"
#include "data/mission_script.h"
#include "data/mod_script.h"
#include "data/skin_script.h"
#include "data/spray_script.h"
#include "data/stage_data_script.h"
#include "data/stage_dec_group_string.h"
#include "data/stage_event_script.h"
#include "data/stage_unit_script.h"
#include "engine/base/files.h"
#include "game_test.h"
#include "heroes/hero_upgrade_script.h"
#include "modes/war_island/conquest_script.h"
#include "modes/war_island/defence_buff_script.h"
#include "modes/war_island/defence_wave_script.h"
#include "modes/war_island/summon_script.h"
#include "rewards/banner_script.h"
#include "rewards/weekly_reward_script.h"

using namespace engine;

namespace {

using ContentTest = GameTest;

// The five fields of a line: "KEY","Korean","English","Spanish","Chinese".
std::vector<std::string> fieldsOf(const std::string& line) {
  std::vector<std::string> fields(1);
  if (line.size() < 2 || line.front() != '"' || line.back() != '"') return fields;
  for (std::size_t i = 1; i + 1 < line.size(); ++i) {
    if (line.compare(i, 3, "\",\"") == 0) {
      fields.emplace_back();
      i += 2;
    } else {
      fields.back() += line[i];
    }
  }
  return fields;
}

// Which values a text takes in: "0" and "1" for "{0} x {1:00}".
std::multiset<char> places(const std::string& text) {
  std::multiset<char> found;
  for (std::size_t i = 0; i + 1 < text.size(); ++i)
    if (text[i] == '{') found.insert(text[i + 1]);
  return found;
}

// Who refers to something, and whether that is there.
class Owner {
 public:
  template <class Script>
  Owner(const Script&, int id) : name_(Script::GET_SCRIPT_NAME() + " " + std::to_string(id)) {}

  template <class Script, class Key>
  void needs(const Key& key) const {
    EXPECT_TRUE(Script::GET(key)) << name_ << " needs " << Script::GET_SCRIPT_NAME() << " " << key;
  }
  template <class Script>
  void mayNeed(int id) const {  // 0 stands for none
    if (id != 0) needs<Script>(id);
  }
  void shows(const std::string& picture) const {
    EXPECT_TRUE(Resources::Load<Sprite>(picture)) << name_ << " needs the picture " << picture;
  }
  void shows(const Ref<Sprite>& picture) const { EXPECT_TRUE(picture) << name_ << " needs its picture"; }
  void says(const std::string& key) const { EXPECT_NE(Lang::MSG(key), "") << name_ << " needs the text " << key; }

 private:
  std::string name_;
};

}  // namespace

TEST_F(ContentTest, EveryTextIsThereOnceInAllLanguages) {
  const Path shipped = folders().shipped, texts = folders().content / "packages/texts";
  std::set<std::string> screens, tables;
  for (const auto& [file, keys] :
       {std::pair(shipped / "desc_patch.csv", &screens), std::pair(texts / "desc_ui.csv", &screens),
        std::pair(texts / "desc.csv", &tables)}) {
    std::istringstream lines(readText(file).value());
    for (std::string line; std::getline(lines, line);) {
      const std::vector<std::string> fields = fieldsOf(line);
      ASSERT_EQ(fields.size(), 5u) << file << ": " << line;
      EXPECT_TRUE(keys->insert(fields[0]).second) << fields[0] << " is there twice";
      if (fields[0].starts_with("TAG")) continue;  // for Korean only
      for (const std::string& text : fields) EXPECT_NE(text, "") << line;
      for (int language = 2; language < 5; ++language)
        EXPECT_EQ(places(fields[std::size_t(language)]), places(fields[1])) << line;
    }
  }
}

// Packages find their assets by name alone, and all kinds but templates share one list.
TEST_F(ContentTest, NoTwoFilesOfThePackagesHaveTheSameName) {
  std::map<std::string, std::string> files;
  for (const std::string& path : folderSource((folders().content / "packages").string())->names()) {
    const std::string file = path.substr(path.rfind('/') + 1), name = file.substr(0, file.rfind('.'));
    if (file == "package.json") continue;
    const std::string kind = file.ends_with(".template") ? "template " : file.ends_with(".scene") ? "scene " : "";
    const auto [other, first] = files.emplace(kind + name, path);
    EXPECT_TRUE(first) << path << " and " << other->second;
  }
}

TEST_F(ContentTest, AllTablesLoadAndKeepTheirRanges) {
  ScriptManager::isFiling = true;
  const std::string header = ScriptManager::errorLog;
  UIDataManager::Instance()->Init();
  ScriptManager::isFiling = false;
  EXPECT_EQ(std::exchange(ScriptManager::errorLog, header), header);
  EXPECT_EQ(log.all(), "");
}

// Texts of rows are checked while they are read: see above.
TEST_F(ContentTest, WhateverATableNamesIsThere) {
  UIDataManager::Instance()->Init();
  for (const auto& buff : BuffScript::GET_LIST()) {
    const Owner owner(*buff, buff->ID);
    owner.needs<BuffString>(int(buff->Kind));
    if (buff->Kind == Unit::BUFF_KIND::BUFF_HP_UNDER_GET) owner.needs<BuffScript>(int(buff->Timer));
  }
  for (const auto& group : DialogScript::GET_LIST())
    for (const int line : group->dialogs) Owner(*group, group->id).needs<StageDecGroupString>(line);
  for (const auto& stage : StageDataScript::GET_LIST()) {
    const Owner owner(*stage, stage->ID);
    owner.shows(stage->GetEnvImage());
    owner.needs<StageDataScript>(stage->ID == 1 ? 1 : stage->ID - 1);  // it opens this one
    for (const int unit : {stage->BossName, stage->Hero, stage->HeroID}) owner.needs<StageUnitScript>(unit);
    // Its enemies are about as strong as the heroes it asks for.
    for (const int enemy : {stage->BossName, stage->HeroID})
      EXPECT_NEAR(StageUnitScript::GET(enemy)->hero_level, std::stoi(stage->ChallengeValue[0]), 9)
          << "stage " << stage->ID;
  }
  for (const auto& unit : StageUnitScript::GET_LIST()) {
    const Owner owner(*unit, unit->id);
    owner.shows(unit->GetHeroImage(0));
    owner.mayNeed<ItemScript>(unit->default_item);
    owner.mayNeed<DialogScript>(unit->hero_dec_group);
    if (unit->IsHaveDropBuff()) owner.needs<BuffScript>(unit->drop_buff);
    owner.mayNeed<BuffScript>(unit->solo_drop_buff);
    if (unit->kind != Unit::KIND::HERO) continue;
    for (int skill = 3; skill <= 6; ++skill)
      EXPECT_NE(unit->GetSkill(skill).GetSkillDesc(1), "[Not found Desc.]") << unit->prefab << ", skill " << skill;
  }
  for (const auto& pattern : PatternScript::GET_LIST()) {
    const Owner owner(*pattern, pattern->id);
    owner.shows(pattern->GetImage());
    owner.says("PATTERN_NAME_" + std::to_string(pattern->id));
    owner.says("PATTERN_DESC_" + std::to_string(pattern->id));
  }
  for (const auto& kind : ItemKindScript::GET_LIST())
    for (const int hero : kind->LinkedHeroes) Owner(*kind, kind->ID).needs<StageUnitScript>(hero);
  for (const auto& skin : SkinScript::GET_LIST()) Owner(*skin, skin->ID).needs<StageUnitScript>(skin->HeroID);
  for (const auto& event : StageEventScript::GET_LIST()) {
    const Owner owner(*event, event->ID);
    for (const std::string& speaker : {event->character_left, event->character_right})
      if (speaker.size() > 1) owner.shows("hero/" + speaker);  // others have no portrait
    if (event->MAIN_STAGE != 0) owner.needs<StageDataScript>(event->MAIN_STAGE);
  }
  for (const auto& item : ItemScript::GET_LIST()) {
    const Owner owner(*item, item->ID);
    owner.needs<ItemKindScript>(item->KindID);
    owner.shows(item->GetImage());
  }
  for (const auto& mod : ModScript::GET_LIST()) {
    const Owner owner(*mod, mod->ID);
    for (const int buff : mod->buff) owner.mayNeed<BuffScript>(buff);
    owner.shows(mod->GetImage());
  }
  for (const auto& spray : SprayScript::GET_LIST()) Owner(*spray, spray->ID).shows(spray->GetRankIcon());
  for (const auto& mission : MissionScript::GET_LIST()) {
    const Owner owner(*mission, mission->ID);
    owner.says("MISSION_TITLE_" + std::to_string(mission->Kind));
    owner.says("MISSION_DESC_" + std::to_string(mission->Kind));
  }
}

TEST_F(ContentTest, TheWarIslandIsComplete) {
  UIDataManager::Instance()->Init();
  for (const auto& boss : SummonScript::GET_LIST()) {
    const Owner owner(*boss, boss->id);
    owner.needs<StageUnitScript>(boss->id);
    for (const SummonPartInfo& part : boss->partsInfos) owner.mayNeed<StageUnitScript>(part.partId);
    owner.shows(boss->GetImage());
  }
  for (const auto& wave : DefenceWaveScript::GET_LIST()) {
    const Owner owner(*wave, wave->id);
    for (const int unit : wave->unit) owner.needs<StageUnitScript>(unit);
    owner.mayNeed<StageEventScript>(wave->stage_event_id);
    EXPECT_EQ(wave->unit.empty(), wave->wave_kind > DefenceWaveScript::WAVE3) << "defence_wave " << wave->id;
  }
  for (int round = 1; round <= DefenceWaveScript::GET_LAST_ROUND(); ++round)
    for (int wave = 1; wave <= (round % 10 == 0 ? 1 : 3); ++wave)
      EXPECT_FALSE(DefenceWaveScript::GET_ROUND(round, wave).empty()) << "round " << round << ", wave " << wave;

  ASSERT_TRUE(DefenceBuffScript::GET(0));  // to take no card
  EXPECT_EQ(DefenceBuffScript::GET(0)->point, 0);
  for (int sort = DefenceBuffScript::RECOVERY; sort <= DefenceBuffScript::SPECIAL; ++sort)
    EXPECT_TRUE(DefenceBuffScript::GET_SORT_RANDOM(sort)) << "no card for place " << sort;

  for (int id = 1; id <= ConquestScript::CONQUEST_STAGE_MAX(); ++id) {
    ASSERT_TRUE(ConquestScript::GET(id)) << "conquest stages have a gap at " << id;
    const Owner owner(*ConquestScript::GET(id), id);
    for (const int unit : ConquestScript::GET(id)->map_face) owner.mayNeed<StageUnitScript>(unit);
    owner.mayNeed<BuffScript>(ConquestScript::GET(id)->buff);
  }
}

TEST_F(ContentTest, BannersRankingsAndUpgradesAreComplete) {
  UIDataManager::Instance()->Init();
  EXPECT_TRUE(BannerScript::GET(999));
  for (const auto& banner : BannerScript::GET_LIST()) {
    const Owner owner(*banner, banner->ID);
    owner.shows("banner/b_i_" + std::to_string(banner->ID));
    owner.shows("banner/b_p_" + std::to_string(banner->b_p_id));
    if (banner->b_p_c_id != 0) owner.shows("banner/b_p_c_" + std::to_string(banner->b_p_c_id));
    if (banner->b_i_p_id != 0) owner.shows("banner/b_i_p_" + std::to_string(banner->b_i_p_id));
  }
  for (int kind = WeeklyRewardScript::GET_FIRST_CONTENT_KIND(); kind <= WeeklyRewardScript::GET_LAST_CONTENT_KIND();
       ++kind)
    EXPECT_NE(WeeklyRewardScript::GET_FIRST_ID(kind), 0) << "no ranking of kind " << kind;
  EXPECT_GT(HeroUpgradeScript::GET_LIST().size(), 50u) << "overclocking begins at level 50";
}
