// Fights random battles of every mode against the real server, one after the other in one process: each must end, pass
// the checks of watch.h, and be accepted by the server. The arguments are the number of battles and the first seed.
// With EXTREMES set, the strongest and the weakest heroes fight. With DIARY set, prints each battle's end and a hash of
// its battle log: a change that shouldn't affect battles must leave all of them the same. A story's text is typed
// letter by letter, so a text of another length changes its battle, and some that follow.
#include <filesystem>
#include <map>

#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/command_manager.h"
#include "battle/commands/helper_command.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/hud/setting_panel.h"
#include "battle/numbers/stage_unit_status.h"
#include "bench.h"
#include "data/player/user_record.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/summon_script.h"
#include "fighter.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/defence/defence_play_controller.h"
#include "server/account.h"
#include "watch.h"

using namespace engine;
using namespace battle;

namespace {

constexpr float patience = 900;  // seconds; more than the time limit, as slow motion and cut-scenes take longer
constexpr int highestRank = 40, farthestRank = 80, challenges = 6, formations = 6, lastRankOfRaids = 6,
              bestDefence = 20;
constexpr int mostRounds = 4;  // rounds of a defence before it is given up
constexpr int leaguePoints = 3000;
constexpr int casesTold = 20;  // findings of each kind that are printed

template <class List>
const auto& anyOf(const List& list) {
  return list[std::size_t(randomInt(0, int(std::size(list))))];
}

// Returns heroes as strong as can be, or as weak.
Preparation extremeTeam() {
  if (randomInt(0, 2) == 0) return bench::drawnParty(1, 1);
  return bench::drawnParty(farthestRank, farthestRank) + [](Account& account, const GameTables& tables) {
    std::vector<int> mods;
    for (const ModScript& mod : tables.mods)
      if (mod.Rank >= thing::LEGENDARY) mods.push_back(mod.ID);
    for (HeroInfo& hero : account.hero_info) {
      for (auto slot : {&HeroInfo::m0, &HeroInfo::m1, &HeroInfo::m2, &HeroInfo::m3, &HeroInfo::m4})
        hero.*slot = anyOf(mods);
      for (const ItemScript& item : tables.items)
        if (item.Rank == thing::LEGENDARY && ItemKindScript::GET(item.KindID)->IsLinkedUnit(hero.id)) hero.i = item.ID;
    }
  };
}

Preparation drawnTeam(int rank) {
  if (std::getenv("EXTREMES")) return extremeTeam();
  return bench::drawnParty(rank, randomInt(0, rank + 1)) + [](Account& account, const GameTables& tables) {
    account.l_formation.assign(LineupManager::MAX, randomInt(0, formations));
    for (HeroInfo& hero : account.hero_info) {
      hero.s = randomInt(0, 2);
      for (auto slot : {&HeroInfo::m0, &HeroInfo::m1, &HeroInfo::m2}) hero.*slot = anyOf(tables.mods).ID;
    }
  };
}

// How a battle ended: the frame of the last command, and the hit points that the heroes had left.
struct Course {
  int end = 0;
  std::vector<int> health;

  std::string text() const {
    std::string all = std::to_string(end) + ":";
    for (const int each : health) all += " " + std::to_string(each);
    return all;
  }
};

class Trial {
 public:
  explicit Trial(bench::BattleDriver& arena) : fighter(arena) {}

  // Returns false if the battle has no end or no result, or if the server refuses the report.
  bool run(int seed) {
    seedRandom(std::uint64_t(seed));
    fighter.server().dice = Dice(std::uint64_t(seed));
    SettingManager::SettingData& settings = SettingManager::Instance()->settingData;
    settings.chainSkill = randomInt(0, 2);
    settings.battleSettings[SettingPanel::CHAIN_AUTO_USE] = true;
    log.clear();
    begin();
    bench::Watch watch;
    const std::optional<Course> recorded = playOut([&watch] { watch.look(); });
    watch.read(log);
    for (const bench::Watch::Finding& each : watch.findings) report(seed, each);
    if (!recorded) return report(seed, "has no end");
    if (std::getenv("DIARY")) report(seed, format("{0}, log {1}", recorded->text(), std::hash<std::string>()(log)));
    if (!fighter.app().runUntil(bench::showsResult, patience)) return report(seed, "has no result");
    if (isRefused()) return report(seed, "is none that the server believes");

    return true;
  }

  std::map<std::string, int> modes;  // how often each was played
  int chainAttacks = 0;
  std::map<bench::Watch::Kind, int> findings;

 private:
  static GameMaster& master() { return *GameMaster::Instance(); }

  bool report(int seed, const std::string& fault) const {
    std::fprintf(stderr, "seed %d, %s: %s\n", seed, mode.c_str(), fault.c_str());
    return false;
  }

  void report(int seed, const bench::Watch::Finding& finding) {
    if (++findings[finding.kind] <= casesTold)
      report(seed, format("{0} s: {1}", finding.frame / CommandManager::COMMAND_FRAMERATE, finding.text));
  }

  // The server closes a battle when it accepts the report, except after the rounds of a defence that goes on.
  bool isRefused() const {
    const std::optional<RunningBattle>& open = fighter.server().accounts.find(UserData::Instance()->Nickname)->battle;
    return DefenceManager::Instance()->isRefused || (open && open->kind != lineup::DEFENCE);
  }

  void begin() {
    const int rank = randomInt(1, highestRank + 1), draw = randomInt(0, 100);
    const Preparation team = drawnTeam(rank);
    if (draw < 40)
      beginStage(team);
    else if (draw < 58)
      enter(
          "league", team + [points = randomInt(0, leaguePoints)](Account& all) { all.league.points = points; },
          [] { master().SceneToLeague(true); });
    else if (draw < 76)
      beginFriendly(team, rank);
    else if (draw < 86)
      beginRaid(team);
    else if (draw < 92)
      enter(
          "defence",
          team + [best = randomInt(0, bestDefence)](Account& all) { all.record_info.TotalDefenceRound = best; },
          [] { master().SceneToDefence(true); });
    else
      beginConquest(team);
  }

  void enter(const std::string& name, const Preparation& preparation, const std::function<void()>& start) {
    mode = name;
    ++modes[name];
    fighter.server().accounts.erase(UserData::Instance()->Nickname);  // keeps the rankings short
    fighter.logInWithNewAccount(preparation);
    LineupManager::Instance()->CheckAllChainAttack();
    start();
    fighter.awaitBattle();
  }

  void beginStage(const Preparation& team) {
    const StageDataScript& stage = *StageDataScript::GET_LIST()[std::size_t(randomInt(0, 15))];
    const int challenge = randomInt(0, 3) == 0 ? randomInt(1, challenges + 1) : 0;
    const int progress = challenge > 0 ? stage.progressAt(challenge) : randomInt(1, stage.SubStageCount + 1);
    enter(
        format("stage {0}-{1}", stage.ID, progress),
        team + prepared::stagesCompleted(stage.ID - 1) +
            [=, id = stage.ID](Account& all) { all.stage(id).stage_now = progress; },
        [&] {
          master().SelectedStageID = stage.ID;
          master().SceneToWorld(true);
        });
  }
  void beginFriendly(const Preparation& team, int rank) {
    drawnTeam(rank).applyAt(fighter.server(), "Ada");
    enter("friendly", team, [] {
      master().friendlyEnemyName = "Ada";
      master().SceneToFriendly(true);
    });
  }
  void beginRaid(const Preparation& team) {
    const int boss = anyOf(SummonScript::GET_KEY_ALL()), grade = randomInt(1, lastRankOfRaids + 1);
    enter(
        format("raid {0}", boss),
        team +
            [=](Account& all) {
              all.record_info.SummonID = boss;
              all.record_info.SummonRank = grade;  // or the login would bring the day's boss
              all.record_info.SummondRankList[boss] = grade - 1;
            },
        [=] { SummonInit::Request(grade, [](const SummonInit&) { master().SceneToSummon(true); }); });
  }
  void beginConquest(const Preparation& team) {
    const int stage = anyOf(ConquestScript::GET_LIST())->id;
    enter(format("conquest {0}", stage), team, [=] {
      ConquestPartyManager::Instance()->rank = randomInt(0, 6);
      ConquestGameManager::Instance()->ConquestStart();
      ConquestGameManager::Instance()->SelectStageId = stage;
      master().SceneToConquest();
    });
  }

  // Runs the battle up to its last command. Returns nullopt if it never ends.
  std::optional<Course> playOut(const std::function<void()>& eachFrame = {}) {
    bool wasChaining = false, isChoosing = false;
    const std::string* const latest = &UIDataManager::Instance()->battleLog;
    std::string heard = *latest;
    const bool hasEnded = fighter.app().runUntil(
        [&] {
          if (eachFrame) eachFrame();
          const bool isChaining = hub()->chainAttackManager && hub()->chainAttackManager->isPlayingChainAttack;
          if (isChaining && !wasChaining) ++chainAttacks;
          wasChaining = isChaining;
          if (*latest != heard) gather(heard = *latest);
          if (as<DefencePlayController>(battle::play())) defend(isChoosing);
          return CommandManager::Instance()->commandMode == CommandManager::CLIENT;
        },
        patience * mostRounds);
    if (!hasEnded) return {};
    if (*latest != heard) gather(*latest);
    Course course{CommandManager::Instance()->getNowFrameCount()};
    for (const GameObject& hero : battle::heroes()->heros)
      course.health.push_back(hero ? std::max(0, hero->get<StageUnitStatus>()->curHp) : 0);
    return course;
  }

  // Adds a report to `log`. A defence sends one for each round, each with the teams and the opening (frame 0), of which
  // only the first report's are kept.
  void gather(const std::string& report) {
    if (log.empty() || master().LoadedScene != GameMaster::WARISLAND_DEFENCE) {
      log = report;
      return;
    }
    for (const std::string_view line : HelperCommand::linesOf(report))
      if (HelperCommand::buildCommandPacket(line)->frameCount > 0) log += std::string(line) + ":";
  }

  static void defend(bool& isChoosing) {
    DefenceManager& run = *DefenceManager::Instance();
    const bool isAsked = run.isRoundSetting && run.isMonsterLoadingComplete;
    if (isAsked && !isChoosing) {
      if (run.round - run.startRound >= mostRounds)
        run.defenceAbort();
      else
        run.warDefenceBuffSelect->StartSelectRandomCard();
    }
    isChoosing = isAsked;
  }

  bench::BattleDriver& fighter;
  std::string mode, log;
};

}  // namespace

int main(int count, char** arguments) {
  const int battles = count > 1 ? std::atoi(arguments[1]) : 200, first = count > 2 ? std::atoi(arguments[2]) : 1;
  const Path folder = std::filesystem::temp_directory_path() / ("bench-replays-" + std::to_string(getpid()));
  folders().data = folder;
  setWallClock([] { return Date(2026, 6, 11, 18); });  // computer players and bosses depend on the day
  int faults = 0;
  std::map<bench::Watch::Kind, int> findings;
  {
    bench::BattleDriver fighter(RunMode::Headless, folder);
    Trial trial(fighter);
    for (int seed = first; seed < first + battles; ++seed) faults += !trial.run(seed);
    std::map<std::string, int> modes;
    for (const auto& [mode, times] : trial.modes) modes[mode.substr(0, mode.find(' '))] += times;
    for (const auto& [mode, times] : modes) std::fprintf(stderr, "%d of %s\n", times, mode.c_str());
    bench::figure("battle.chain_attacks", trial.chainAttacks, "in all", (">=" + std::to_string(battles / 15)).c_str());
    findings = trial.findings;
  }
  bench::figure("battle.standing_still", findings[bench::Watch::Idler], "times", "<=0");
  bench::figure("battle.damage_miscounted", findings[bench::Watch::Miscount], "sums", "<=0");
  bench::figure("battle.deeds_of_the_fallen", findings[bench::Watch::Deed], "in all", "<=0");
  bench::figure("battle.out_of_the_picture", findings[bench::Watch::Unseen], "times", "<=0");
  bench::figure("battle.without_end", faults, "battles", "<=0");
  std::filesystem::remove_all(folder);
}
