// Checks the shipped content for faults that no other test would find.
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "app/script_manager.h"
#include "battle/loading/map_json_manager.h"
#include "community/book/review_macro_script.h"
#include "community/support/faq_script.h"
#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/tables/text_numbers.h"
#include "data/player/ui_data_manager.h"
#include "data/tables/buff_kind.h"
#include "data/tables/buff_string.h"
#include "data/tables/defence_buff_script.h"
#include "data/tables/dialog_script.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "data/tables/mission_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/pattern_script.h"
#include "data/tables/product_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_dec_group_string.h"
#include "data/tables/stage_event_script.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "data/tables/tutorial_script.h"
#include "data/tables/world_mission.h"
#include "engine/base/files.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/scene/scene_object.h"
#include "game_test.h"
#include "heroes/hero/hero_upgrade_script.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "research/research_script.h"
#include "rewards/banner_script.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "server/account.h"
#include "server/game_tables.h"
#include "server/letters.h"
#include "tutorial/click_school_script.h"

using namespace engine;

namespace {

using ContentTest = GameTest;

// Splits a line of a table of texts: "KEY","Korean","English","Spanish","Chinese".
std::vector<std::string> fieldsOf(const std::string& line) {
  // A line that isn't enclosed in quotes gives a single empty field, which the caller's check of
  // the field count then rejects.
  std::vector<std::string> fields(1);
  if (line.size() < 2 || line.front() != '"' || line.back() != '"') return fields;
  for (std::size_t i = 1; i + 1 < line.size(); ++i) {
    // Only the full sequence `","` separates fields, so a text may contain commas and single
    // quotes. Two separators in a row give an empty field, which keeps the later languages in
    // their places.
    if (line.compare(i, 3, "\",\"") == 0) {
      fields.emplace_back();
      i += 2;
    } else {
      fields.back() += line[i];
    }
  }
  return fields;
}

// Placeholders and remaining words of a text like "Win {0} of {stagesToMaster:word} battles".
struct Pattern {
  std::set<std::string> places;  // "0", "stagesToMaster"; not {=1}, which is part of the words
  std::string words;

  explicit Pattern(std::string_view text) {
    while (true) {
      // Without a brace, `open` becomes the size of the text: all of it goes to the words, and the
      // missing `close` ends the loop.
      const std::size_t open = std::min(text.find('{'), text.size()), close = text.find('}', open);
      words += text.substr(0, open);
      if (close == text.npos) return;
      // The name ends at the colon or the closing brace, so {stagesToMaster:word} gives
      // "stagesToMaster".
      const std::string place(text.substr(open + 1, text.find_first_of(":}", open) - open - 1));
      // {=1} goes neither to the places nor to the words, so its digit doesn't count as a bare
      // number later.
      if (!place.starts_with('=')) places.insert(place);
      text.remove_prefix(close + 1);
    }
  }
};

// Expects that a text has placeholders in place of the game's numbers. Each number is defined in one place: in rules/,
// in a table, or by the code that shows the text.
void expectNumbersByName(const std::string& text) {
  const Pattern pattern(text);
  // Digits inside a tag are allowed: in "<size=30>" a > follows with no < before it. In "30 <b>"
  // the < comes first, so the 30 is reported.
  EXPECT_FALSE(std::regex_search(pattern.words, std::regex("[0-9](?![^<]*>)")))
      << text
      << "\nA number of the game goes by its name: see core/tables/text_numbers.h. One that is part of the words, "
      << "and that nobody decides, stands as {=1}.";
  // Places that begin with a digit are numbered arguments. Any other name must be known to
  // TextNumber.
  for (const std::string& place : pattern.places)
    EXPECT_TRUE(std::isdigit(place[0]) || TextNumber::isKnown(place)) << text << ": nobody knows {" << place << "}";
}

// Table row that refers to other rows, pictures or texts, which must exist.
class Owner {
 public:
  // Keeps only a label made of the table's name and the row's id, so that a failure tells which
  // row to correct.
  template <class Script>
  explicit Owner(const Script& row) : name_(Script::GET_SCRIPT_NAME() + " " + std::to_string(idOf(row))) {}

  // The table has to be named by the caller, as in needs<BuffScript>(id); only the type of the key
  // is deduced. A failure doesn't end the test, so one run reports all broken references of a
  // table.
  template <class Script, class Key>
  void needs(const Key& key) const {
    EXPECT_TRUE(Script::GET(key)) << name_ << " needs " << Script::GET_SCRIPT_NAME() << " " << key;
  }
  template <class Script>
  void mayNeed(int id) const {  // 0: no reference
    if (id != 0) needs<Script>(id);
  }
  // Loads the picture by its name; the overload below is for rows that hand out a picture they
  // have already looked up.
  void shows(const std::string& picture) const {
    EXPECT_TRUE(Resources::Load<Sprite>(picture)) << name_ << " needs the picture " << picture;
  }
  void shows(const Ref<Sprite>& picture) const { EXPECT_TRUE(picture) << name_ << " needs its picture"; }
  // Only checks that the file exists. Loading a face needs the picture that it is a part of, which is only found if
  // its package is loaded.
  void hasFace(const std::string& model) const {
    const Path face = Path("face") / ("f_" + model + ".crop");
    bool found = false;
    // One of these folders is enough.
    for (const char* place : {"builtin", "packages/heroes", "packages/monsters", "packages/scenery"})
      found |= std::filesystem::exists(folders().content / place / face);
    EXPECT_TRUE(found) << name_ << " needs " << face;
  }
  void says(const std::string& key) const { EXPECT_NE(Lang::MSG(key), "") << name_ << " needs the text " << key; }

 private:
  // Tables name their id differently. The choice is made at compile time, since a row type doesn't
  // have all of these fields.
  static int idOf(const auto& row) {
    if constexpr (requires { row.ID; })
      return row.ID;
    else if constexpr (requires { row.tutorial_Id; })
      return row.tutorial_Id;
    else
      return row.id;
  }

  std::string name_;
};

// Each table has its own overload of check, which checkTables picks by the type of the row. A new
// table needs an overload here and a place in the list of TableReferencesExist.
void check(const BuffScript& buff, const Owner& owner) {
  owner.needs<BuffString>(int(buff.Kind));
  // For this kind, Timer holds the id of another buff instead of a time.
  if (buff.Kind == Unit::BUFF_KIND::BUFF_HP_UNDER_GET) owner.needs<BuffScript>(int(buff.Timer));
  // "0" stands for no effect.
  for (const std::string& effect : {buff.Effect1, buff.Effect2})
    EXPECT_TRUE(effect == "0" || Resources::Load<SceneObject>(effect))
        << "buff " << buff.ID << " needs the effect " << effect;
}

void check(const PatternScript& pattern, const Owner& owner) {
  owner.shows(pattern.GetImage());
  // Keys put together from parts like these escape the search for literal keys in ContentKeysTest,
  // so they are checked per row here.
  owner.says("PATTERN_NAME_" + std::to_string(pattern.id));
  owner.says("PATTERN_DESC_" + std::to_string(pattern.id));
}

void check(const StageUnitScript& unit, const Owner& owner) {
  owner.shows(unit.GetHeroImage(0));
  owner.mayNeed<ItemScript>(unit.default_item);
  owner.mayNeed<DialogScript>(unit.hero_dec_group);
  if (unit.IsHaveDropBuff()) owner.needs<BuffScript>(unit.drop_buff);
  owner.mayNeed<BuffScript>(unit.solo_drop_buff);
  // Other kinds of units need no face.
  if (unit.kind == Unit::KIND::HERO || Unit::isMobKind(unit.kind)) owner.hasFace(unit.prefab);
  if (unit.kind != Unit::KIND::HERO) return;
  // A missing description comes back as this fixed text, so comparing with an empty one would not
  // find it.
  for (int skill = 3; skill <= 7; ++skill)
    EXPECT_NE(unit.GetSkill(skill).GetSkillDesc(1), "[Not found Desc.]") << unit.prefab << ", skill " << skill;
}

void check(const DialogScript& group, const Owner& owner) {
  for (const int line : group.dialogs) owner.needs<StageDecGroupString>(line);
}

void check(const StageDataScript& stage, const Owner& owner) {
  // These three are required, so a 0 is looked up like any other id. The linked unit below may be
  // 0.
  for (const int unit : {stage.BossName, stage.Hero, stage.HeroID}) owner.needs<StageUnitScript>(unit);
  owner.mayNeed<StageUnitScript>(stage.LinkUnit);
  // For stage 1 this is 0, which counts as no reference. From there on, a gap in the ids fails.
  owner.mayNeed<StageDataScript>(stage.ID - 1);  // the stage that unlocks this one
  owner.shows(stage.GetEnvImage());
  // A linked unit takes the place of the boss in the stage's picture.
  const int shown = stage.LinkUnit > 0 ? stage.LinkUnit : stage.BossName;
  EXPECT_EQ(stage.GetHeroImage(), StageUnitScript::GET(shown)->GetHeroImage(0)) << "stage " << stage.ID;
  // The enemies' level is near the hero level that the stage recommends.
  for (const int enemy : {stage.BossName, stage.HeroID})
    EXPECT_NEAR(StageUnitScript::GET(enemy)->hero_level, std::stoi(stage.ChallengeValue[0]), 9) << "stage " << stage.ID;
}

// Whether the event's moment can occur in its section of the map.
bool isTold(const StageEventScript& event) {
  using Moment = StageEventScript::SECTION_KIND;
  // For example "map/2-5" for sub-stage 5 of stage 2. An event without such a map can't occur.
  const std::string name = "map/" + std::to_string(event.MAIN_STAGE) + "-" + std::to_string(event.SUB_STAGE);
  const Ref<TextAsset> file = Resources::Load<TextAsset>(name);
  if (!file) return false;
  const MapJsonManager::SaveFileClass map = MapJsonManager::GetSaveJsonToObject(file->text);
  const bool isWaves = StageDataScript::GET(event.MAIN_STAGE)->Kind == StageDataScript::SURVIVAL;
  const auto isThere = [&](const PlacementUnitData& unit) {
    // Survival maps are divided by waves, which count from 0 while the event's sections count from
    // 1: wave 0 is section 1. Other maps give the section directly.
    if ((isWaves ? unit.WN + 1 : unit.S) != event.SECTION) return false;
    // Moments of a boss need a boss among the units of that section; for others any unit will do.
    const bool isBosses = event.section_kind == Moment::LOW_HP_BOSS || event.section_kind == Moment::DIE_BOSS;
    return !isBosses || StageUnitScript::GET(unit.ID)->kind == Unit::KIND::BOSS;
  };
  // The moment of the first hero's start belongs to section 1 only.
  return std::ranges::any_of(map.P, isThere) && (event.section_kind != Moment::START_FIRST_HERO || event.SECTION == 1);
}

void check(const StageEventScript& event, const Owner& owner) {
  // Only events of the world refer to a map, so others aren't looked up in one.
  if (event.sort == StageEventScript::SORT::WORLD) EXPECT_TRUE(isTold(event)) << "story row " << event.ID;
  // Text that is no number becomes -1 rather than 0, so that it is looked up and not passed over
  // as "no reference".
  for (const std::string& actor : event.screen_direction_value)
    owner.mayNeed<StageUnitScript>(parseInt(actor).value_or(-1));
  owner.mayNeed<StageDataScript>(event.MAIN_STAGE);
  for (const std::string& speaker : {event.character_left, event.character_right})
    if (speaker.size() > 1) owner.shows("hero/" + speaker);  // other speakers have no portrait
}

void check(const ItemKindScript& kind, const Owner& owner) {
  for (const int hero : kind.LinkedHeroes) owner.needs<StageUnitScript>(hero);
}

void check(const ItemScript& item, const Owner& owner) {
  owner.needs<ItemKindScript>(item.KindID);
  owner.shows(item.GetImage());
}

void check(const SprayScript& spray, const Owner& owner) { owner.shows(spray.GetRankIcon()); }

void check(const ModScript& mod, const Owner& owner) {
  for (const int buff : mod.buff) owner.mayNeed<BuffScript>(buff);
  owner.shows(mod.GetImage());
}

void check(const SkinScript& skin, const Owner& owner) {
  owner.needs<StageUnitScript>(skin.HeroID);
  // A skin needs two separate files under the same name: the portrait here and the face below.
  owner.shows("hero/" + skin.GetFace());
  owner.hasFace(skin.GetFace());
}

void check(const MissionScript& mission, const Owner& owner) {
  // The keys use the kind and not the id, so missions of one kind share their texts.
  owner.says("MISSION_TITLE_" + std::to_string(mission.Kind));
  owner.says("MISSION_DESC_" + std::to_string(mission.Kind));
}

void check(const WorldMissionScript& mission, const Owner& owner) {
  owner.says(nameOf(mission.npc) + "_NAME");
  // Only for this type is the value the id of a unit. It must then be a number, since stoi throws
  // otherwise.
  if (mission.type == WorldMissionScript::UnitKill) owner.needs<StageUnitScript>(std::stoi(mission.type_value));
}

void check(const ResearchScript& goal, const Owner& owner) {
  owner.mayNeed<StageDataScript>(goal.ClearWorld);
  owner.mayNeed<StageUnitScript>(goal.ClearSummonID);
  owner.mayNeed<SprayScript>(goal.SprayID);
  for (const int mod : {goal.Mod1, goal.Mod2, goal.Mod3}) owner.mayNeed<ModScript>(mod);
  for (const int item : {goal.Item1, goal.Item2, goal.Item3}) owner.mayNeed<ItemScript>(item);
  // The kind decides which table the reward's id belongs to. ETC has no row to look up.
  switch (goal.Kind) {
    case ResearchScript::MOD: return owner.needs<ModScript>(goal.Reward);
    case ResearchScript::ITEM: return owner.needs<ItemScript>(goal.Reward);
    case ResearchScript::HERO: return owner.needs<StageUnitScript>(goal.Reward);
    case ResearchScript::SKIN: return owner.needs<SkinScript>(goal.Reward);
    case ResearchScript::BANNER: return owner.needs<BannerScript>(goal.Reward);
    case ResearchScript::ETC: return;
  }
}

void check(const ProductScript& product, const Owner& owner) {
  // These columns are text. "0" means that the product has no such part, while an empty cell makes
  // stoi throw.
  owner.mayNeed<StageUnitScript>(std::stoi(product.hero));
  owner.mayNeed<SkinScript>(std::stoi(product.skin));
  owner.mayNeed<ModScript>(std::stoi(product.mod));
  owner.mayNeed<ItemScript>(std::stoi(product.item));
  EXPECT_NE(product.GetPriceString(), "") << product.code;
}

void check(const SummonScript& boss, const Owner& owner) {
  // A boss has the same id here as in the table of units. Its parts are units as well, but may be
  // 0.
  owner.needs<StageUnitScript>(boss.id);
  for (const SummonPartInfo& part : boss.partsInfos) owner.mayNeed<StageUnitScript>(part.partId);
  owner.shows(boss.GetImage());
}

void check(const DefenceWaveScript& wave, const Owner& owner) {
  for (const int unit : wave.unit) owner.needs<StageUnitScript>(unit);
  owner.mayNeed<StageEventScript>(wave.stage_event_id);
}

void check(const ConquestScript& stage, const Owner& owner) {
  for (const int unit : stage.map_face) owner.mayNeed<StageUnitScript>(unit);
  owner.mayNeed<BuffScript>(stage.buff);
  // A map name that is no number becomes 0. The kind is only checked if a stage with that id
  // exists.
  if (const auto map = StageDataScript::GET(parseInt(stage.map_name).value_or(0)))
    EXPECT_EQ(map->Kind, StageDataScript::ADVENTURE) << "its waves would come all at once in conquest " << stage.id;
}

void check(const BannerScript& banner, const Owner& owner) {
  // File names are composed of a prefix and an id. The first two pictures are required; the other
  // two are left out when their id is 0.
  owner.shows("banner/b_i_" + std::to_string(banner.ID));
  owner.shows("banner/b_p_" + std::to_string(banner.b_p_id));
  if (banner.b_p_c_id != 0) owner.shows("banner/b_p_c_" + std::to_string(banner.b_p_c_id));
  if (banner.b_i_p_id != 0) owner.shows("banner/b_i_p_" + std::to_string(banner.b_i_p_id));
}

void check(const TutorialScript& step, const Owner& owner) {
  // The number of the sort doubles as the id of a step, so the two must stay in line when a
  // tutorial is added.
  owner.needs<TutorialScript>(int(step.sort));  // the first step of its tutorial
  owner.mayNeed<TutorialScript>(step.next_Id);
  for (const int hero : {step.left_hero, step.right_hero}) owner.mayNeed<StageUnitScript>(hero);
  for (const std::string& speaker : {step.character_left, step.character_right})
    if (speaker.size() > 1) owner.shows("hero/" + speaker);  // other speakers have no portrait
}

void check(const ClickSchoolScript& lesson, const Owner& owner) {
  for (const int next : lesson.nextIDs) owner.mayNeed<ClickSchoolScript>(next);
  owner.mayNeed<StageDataScript>(lesson.clearWorld);
  owner.mayNeed<StageUnitScript>(lesson.clearSummonID);
  // Only lessons of this type start a tutorial, so tutorialSort isn't looked at for others.
  if (lesson.IsGuideTutorialType()) owner.needs<TutorialScript>(int(lesson.tutorialSort));
}

template <class... Scripts>
void checkTables() {
  // Goes through the tables in the order of the template arguments. The tables must have been
  // loaded before, as an empty list would pass without checking anything.
  const auto checkRows = [](const auto& rows) {
    for (const auto& row : rows) check(*row, Owner(*row));
  };
  (checkRows(Scripts::GET_LIST()), ...);
}

}  // namespace

TEST_F(ContentTest, TextsAreUniqueAndTranslated) {
  const Path shipped = folders().shipped, texts = folders().content / "packages/texts";
  // The patch and the UI texts share one set, so a key may not be in both. The texts of tables
  // have their own set and may repeat a key of the screens.
  std::set<std::string> screens, tables;
  for (const auto& [file, keys] :
       {std::pair(shipped / "desc_patch.csv", &screens), std::pair(texts / "desc_ui.csv", &screens),
        std::pair(texts / "desc.csv", &tables)}) {
    std::istringstream lines(readText(file).value());
    for (std::string line; std::getline(lines, line);) {
      const std::vector<std::string> fields = fieldsOf(line);
      // One field for the key and one per language. This must stop the test, because the lines
      // below rely on the fields being there.
      ASSERT_EQ(fields.size(), 1 + Lang::langValues.size()) << file << ": " << line;
      EXPECT_TRUE(keys->insert(fields[0]).second) << fields[0] << " is there twice";
      if (fields[0].starts_with("TAG")) continue;  // for Korean only
      for (const std::string& text : fields) EXPECT_NE(text, "") << line;
      for (std::size_t i = 1; i < fields.size(); ++i) {
        expectNumbersByName(fields[i]);
        // Each language must have the same placeholders as the first. They are compared as sets,
        // so a translation may reorder or repeat them.
        EXPECT_EQ(Pattern(fields[i]).places, Pattern(fields[1]).places) << line;
      }
    }
  }
}

TEST_F(ContentTest, ServerTextsHaveAllLanguages) {
  const GameTables tables(*folderSource((folders().content / "packages/tables").string()));
  // Gathers texts from different places, each as a list with one entry per language, so that one
  // loop can check them all.
  std::vector<std::vector<std::string>> all{tables.words.answerToInquiry};
  for (const auto& texts : {tables.words.heroReviews, tables.words.lineupReviews, tables.words.clanGreetings})
    all.insert(all.end(), texts.begin(), texts.end());
  std::vector<ServerNotice> letters = tables.notices;
  letters.insert(letters.end(), {tables.firstWeekLetter, tables.words.heroesLeft});
  for (const ServerNotice& letter : letters) all.insert(all.end(), {letter.title, letter.content});
  for (const std::vector<std::string>& texts : all) {
    // The clans' greetings include an empty one, for clans without a greeting.
    EXPECT_TRUE(texts.empty() || texts.size() == Lang::langValues.size()) << texts[0];
    // An empty list passes here too. The message reads texts[0] only on failure, when there is at
    // least one entry.
    EXPECT_EQ(std::ranges::count(texts, ""), 0) << texts[0];
  }
  EXPECT_EQ(tables.words.answersToGreetings.size(), Lang::langValues.size());
  Account newer;  // account of a newer client, which has one more language
  // One past the last known language. Such an account must get the English text instead of an
  // index out of range.
  newer.language = int(Lang::langValues.size());
  EXPECT_EQ(inLanguageOf(newer, letters[0].title), letters[0].title[Lang::eng]);
}

// Packages find assets by their name alone, ignoring case. Templates and scenes have a namespace each; all other kinds
// share one.
TEST_F(ContentTest, PackageFileNamesAreUnique) {
  std::map<std::string, std::string> files;
  for (const std::string& path : folderSource((folders().content / "packages").string())->names()) {
    const std::string file = path.substr(path.rfind('/') + 1), name = file.substr(0, file.rfind('.'));
    // Exempt because packages each have a file of this name.
    if (file == "package.json") continue;
    // The prefix keeps the namespaces apart in one map: "hero.template" and "hero.scene" may
    // coexist, but "Hero.png" and "hero.json" collide.
    const std::string kind = file.ends_with(".template") ? "template " : file.ends_with(".scene") ? "scene " : "";
    // If the name is taken, emplace returns the earlier entry, so the message can name both files.
    const auto [other, first] = files.emplace(kind + lowerCase(name), path);
    EXPECT_TRUE(first) << path << " and " << other->second;
  }
}

TEST_F(ContentTest, AllTablesLoadWithoutErrors) {
  // Must be set before Init, which loads the tables, and is reset right after so that other tests
  // don't inherit it.
  ScriptManager::isFiling = true;
  const std::string header = ScriptManager::errorLog;
  UIDataManager::Instance()->Init();
  ScriptManager::isFiling = false;
  // Anything added to the log during loading is an error. The exchange also restores the former
  // log, so that errors found here don't show up in later tests.
  EXPECT_EQ(std::exchange(ScriptManager::errorLog, header), header);
  EXPECT_EQ(log.all(), "");
  EXPECT_TRUE(ScriptManager::isUnitScriptsLoad());
  // A table that is never loaded causes no error above, so each file is compared with what the
  // manager has loaded.
  for (const std::string& file : listFiles(folders().content / "packages/tables", "*.csv"))
    EXPECT_TRUE(ScriptManager::isLoaded(Path(file).stem().string())) << file << ": missing in script_manager.cpp";
}

// Texts that are read together with a table are checked by AllTablesLoadWithoutErrors instead.
TEST_F(ContentTest, TableReferencesExist) {
  UIDataManager::Instance()->Init();
  checkTables<BuffScript, PatternScript, StageUnitScript, DialogScript, StageDataScript, StageEventScript,
              ItemKindScript, ItemScript, SprayScript, ModScript, SkinScript, MissionScript, WorldMissionScript,
              ResearchScript, ProductScript, SummonScript, DefenceWaveScript, ConquestScript, BannerScript,
              TutorialScript, ClickSchoolScript>();
}

TEST_F(ContentTest, MonstersHaveDialogsAndBossesTheirOwn) {
  UIDataManager::Instance()->Init();
  std::set<int> groupsOfBosses;
  for (const auto& unit : StageUnitScript::GET_LIST()) {
    if (!Unit::isMobKind(unit->kind)) continue;
    EXPECT_TRUE(DialogScript::GET(unit->hero_dec_group)) << unit->name;
    // Plain mobs may share a group of dialogs; units of the other mob kinds may not share one with
    // each other.
    if (unit->kind != Unit::KIND::MOB) EXPECT_TRUE(groupsOfBosses.insert(unit->hero_dec_group).second) << unit->name;
  }
}

TEST_F(ContentTest, WarIslandTablesAreComplete) {
  UIDataManager::Instance()->Init();
  for (const auto& wave : DefenceWaveScript::GET_LIST())
    EXPECT_EQ(wave->unit.empty(), wave->wave_kind > DefenceWaveScript::WAVE3) << "defence_wave " << wave->id;
  for (int round = 1; round <= DefenceWaveScript::GET_LAST_ROUND(); ++round)
    for (int wave = 1; wave <= (round % 10 == 0 ? 1 : 3); ++wave)
      EXPECT_FALSE(DefenceWaveScript::GET_ROUND(round, wave).empty()) << "round " << round << ", wave " << wave;

  // Stops the test if the row is missing, since the next line reads from it.
  ASSERT_TRUE(DefenceBuffScript::GET(0));  // the choice to take no card
  EXPECT_EQ(DefenceBuffScript::GET(0)->point, 0);
  // Relies on the sorts being consecutive numbers from RECOVERY to SPECIAL. Each needs at least
  // one card that can be drawn.
  for (int sort = DefenceBuffScript::RECOVERY; sort <= DefenceBuffScript::SPECIAL; ++sort)
    EXPECT_TRUE(DefenceBuffScript::GET_SORT_RANDOM(sort)) << "no card for place " << sort;

  for (int id = 1; id <= ConquestScript::CONQUEST_STAGE_MAX(); ++id)
    EXPECT_TRUE(ConquestScript::GET(id)) << "conquest stages have a gap at " << id;
}

TEST_F(ContentTest, SuperModsDropInEveryMode) {
  UIDataManager::Instance()->Init();
  // Whether at least one super mod has drop data that meets the condition. Different modes may be
  // served by different mods.
  const auto drops = [](const auto& here) {
    return std::ranges::any_of(ModScript::GET_SUPERS(false), [&](int id) { return here(ModScript::GET(id)->Drop); });
  };
  // TOTAL matches any place, so a single mod with it covers all balls or all bosses.
  const auto isOneOrAll = [](int place, int id) { return place == id || place == DropData::TOTAL; };
  EXPECT_TRUE(drops([&](const DropData& drop) { return isOneOrAll(drop.Ball, 2); })) << "no super ball";
  EXPECT_TRUE(drops([](const DropData& drop) { return drop.League == 1; })) << "no league";
  EXPECT_TRUE(drops([](const DropData& drop) { return drop.Defence > 0; })) << "no defence";
  // Adding a stage or a boss can make this fail until some super mod's drop data includes it.
  for (const auto& stage : StageDataScript::GET_LIST())
    EXPECT_TRUE(drops([&](const DropData& drop) { return drop.IsDropStage(stage->ID); })) << "stage " << stage->ID;
  for (const auto& boss : SummonScript::GET_LIST())
    EXPECT_TRUE(drops([&](const DropData& drop) { return isOneOrAll(drop.SummonID, boss->id); }))
        << "boss " << boss->id;
}

TEST_F(ContentTest, BannersRankingsAndUpgradesAreComplete) {
  UIDataManager::Instance()->Init();
  EXPECT_TRUE(BannerScript::GET(thing::firstBanner));  // the banner that all players start with
  for (int kind = WeeklyRewardScript::GET_FIRST_CONTENT_KIND(); kind <= WeeklyRewardScript::GET_LAST_CONTENT_KIND();
       ++kind)
    EXPECT_NE(WeeklyRewardScript::GET_FIRST_ID(kind), 0) << "no ranking of kind " << kind;
  EXPECT_GT(HeroUpgradeScript::GET_LIST().size(), 50u) << "overclocking begins at level 50";
}

TEST_F(ContentTest, ReviewsAndQuestionsAreComplete) {
  UIDataManager::Instance()->Init();
  using Review = ReviewMacroScript;
  // All four combinations need at least one phrase.
  for (const Review::Kind kind : {Review::Hero, Review::Lineup})
    for (const Review::MacroKind macro : {Review::Good, Review::Bad})
      EXPECT_FALSE(Review::GET_DESC_LIST(kind, macro).empty()) << "no phrase for " << kind << ", " << macro;

  int kinds = 0;
  for (const auto& question : FAQScript::GET_LIST()) {
    // A kind may be at most one above the highest so far: 1, 1, 2 passes, while 1, 3 fails because
    // 3 is more than 2. Going back to an earlier kind is allowed.
    EXPECT_LE(question->kind, kinds + 1) << "kinds of questions are numbered as they come";
    kinds = std::max(kinds, question->kind);
  }
  for (const std::string& name : FAQScript::GET_KIND_NAMES()) EXPECT_NE(name, "");
}
