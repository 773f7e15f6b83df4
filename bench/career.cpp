// Simulates sensible players, from a new account to the chapter's last boss: an hour or so on each of some evenings,
// with the client's own requests and real battles. A player who loses a battle tries another formation, and then other
// heroes. bench_career [PLAYERS [FIRST_SEED [HOURS]]]: players who have won the chapter earlier go on with challenges
// until they have played for HOURS, and their progress is printed each evening. With DIARY set, prints what each player
// does.
#include <atomic>
#include <filesystem>
#include <map>
#include <set>
#include <thread>

#include "bench.h"
#include "core/base/id_list.h"
#include "data/player/chain_attack.h"
#include "data/player/hero_requests.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "events/event_record.h"
#include "events/event_requests.h"
#include "fighter.h"
#include "heroes/combine/combine_requests.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero/hero_upgrade_script.h"
#include "lobby/lobby_requests.h"
#include "modes/campaign/league/league_requests.h"
#include "modes/campaign/world/world_requests.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_messages.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "research/research_requests.h"
#include "research/research_script.h"
#include "rewards/weekly/weekly_reward_requests.h"
#include "rules/combining.h"
#include "rules/conquest.h"
#include "rules/levels.h"
#include "rules/missions.h"
#include "server/account.h"
#include "server/calendar.h"
#include "shop/shop_requests.h"
#include "tutorial/click_school_script.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_requests.h"

using namespace engine;

namespace {

// Seconds that things take besides the battles themselves.
constexpr double choosingABattle = 12, lookingAtTheResult = 8, opening = 3, changingAHero = 6, visitingAScreen = 8,
                 aTutorialStep = 8, aLesson = 25;
constexpr double evening = 75 * 60, patience = 15 * 3600;

constexpr int islandOpensAfter = 2;  // stages
constexpr int leagueBattlesADay = 3, raidsADay = 2, defencesADay = 1;
constexpr int feeReserve = 2000;    // gold that upgrades leave, for battles that cost some
constexpr int explorersShare = 3;   // an exploration starts only if the player has so many times its price
constexpr int lossesInARow = 2;     // losses after which the player earns gold before the next try
constexpr int growthAfterThem = 5;  // ranks and techs that all five together must gain before the next try
constexpr int lossesForAnotherHero = 5;
constexpr int mostForNewcomer = 60'000;  // gold for a new hero; for more, the others are upgraded instead
constexpr int usualGap = 3;              // ranks that a new hero in the team may be behind
constexpr int formations = 6;
// `ranksBetweenTries` counts the ranks and techs of all five together.
constexpr int stubbornChallenges = 6, ranksBetweenTries = 10;

UserData& user() { return *UserData::Instance(); }
UserRecord& record() { return *UserRecord::Instance(); }
const Rows<StageDataScript>* stages;

constexpr int earlyStage = 4, never = 99;
constexpr double usualStretch = 20;  // minutes for one part of a stage, including the upgrades for it
struct Life {
  double hours = 0, longestStretch = 0;  // `longestStretch` in minutes
  int days = 1, fights = 0, wins = 0, differences = 0;
  int stageFights = 0, stageLosses = 0, firstLoss = never;  // of the chapter; `firstLoss` is a stage
  int longStretches = 0;                                    // parts of a stage that took longer than `usualStretch`
  int duels = 0, duelsWon = 0, challenges = 0, repeats = 0;
  bool isThrough = false;
  std::set<std::string> done;
};

class Player {
 public:
  Player(bench::BattleDriver& game, int seed) : game(game), nickname("Player" + std::to_string(1000 + seed)) {
    seedRandom(std::uint64_t(seed));
    game.server().dice = Dice(std::uint64_t(seed));
    setWallClock([this] { return Date(2026, 6, 11, 18) + now.load(); });  // a Thursday evening
    begun = gameClock().realTime;
  }
  ~Player() { setWallClock({}); }

  Life live(double hours) {
    goThroughTheTutorial();
    beginTheDay();
    while (!user().IsCompletedStage() && played() < patience) {
      prepare();
      if (lossesSinceGrown >= lossesInARow)
        earn();
      else if (lossesOnPart > 0 || !playOtherModes())
        goOn();
    }
    life.isThrough = user().IsCompletedStage();
    life.hours = played() / 3600;
    say(life.isThrough ? "the chapter is won" : "gives up");
    lossesOnPart = lossesSinceGrown = 0;
    while (life.isThrough && played() < hours * 3600) {
      prepare();
      if (!playOtherModes()) challenge();
    }
    return life;
  }

 private:
  void prepare() {
    if (played() - eveningBegan > evening) sleep();
    collect();
    if (lossesOnPart > 0) regroup();
    grow();
  }

  // ---- Clock

  double played() const { return gameClock().realTime - begun + pauses; }
  void tick() { now = fromSeconds(played() + nights); }
  void spend(double seconds) {
    pauses += seconds;
    tick();
  }
  void sleep() {
    sendExplorers();
    nights += 24 * 3600 - (played() - eveningBegan);
    eveningBegan = played();
    if (life.isThrough) tellEvening();
    ++life.days;
    tick();
    beginTheDay();
  }

  template <class... Values>
  void say(const char* text, const Values&... values) const {
    static const bool isAsked = std::getenv("DIARY");
    if (!isAsked) return;
    int ranks = 0, techs = 0;
    for (const auto& hero : team()) ranks += hero->Rank, techs += hero->Tech;
    std::fprintf(stderr, "%d:%02d day %d, stage %d-%d, rank %.1f, tech %.1f, %d gold, %d chips: %s\n",
                 int(played() / 3600), int(played() / 60) % 60, life.days, nextStage(), user().GetStageNow(nextStage()),
                 ranks / 5.0, techs / 5.0, user().Gold, user().Chip, format(text, values...).c_str());
  }

  void tellEvening() const {
    int ranks = 0, techs = 0;
    for (const auto& hero : team()) ranks += hero->Rank, techs += hero->Tech;
    std::string mastered;
    for (int level = 1; level <= StageDataScript::CHALLENGE_MAX; ++level)
      mastered += (level > 1 ? "/" : "") + std::to_string(user().GetCompleteChallengeLevelCount(level));
    std::fprintf(stderr, "%s, hour %.0f: rank %.0f, tech %.0f, challenges %s, %d repeats, %d chips, duels %d of %d\n",
                 nickname.c_str(), played() / 3600, ranks / 5.0, techs / 5.0, mastered.c_str(), life.repeats,
                 user().Chip, life.duelsWon, life.duels);
  }

  // ---- Requests

  // Sends a request, after which client and server must have the same account.
  void ask(double seconds, const std::function<void()>& send) {
    game.ask(send);
    spend(seconds);
    compare();
  }
  // Returns a callback that reports the request if it was refused, and otherwise calls `then`.
  template <class Reply>
  auto checkedReply(const std::function<void(const Reply&)>& then = {}) {
    return [this, then](const Reply& reply) {
      if (!reply.IsSucceed())
        return disagree(format("{0} is refused: {1}", HttpAgent::NAME<Reply>(), reply.E.value_or("")));
      if (then) then(reply);
    };
  }
  void disagree(const std::string& what) {
    if (++life.differences <= 20)
      std::fprintf(stderr, "%s, %s: %s\n", nickname.c_str(), lastDeed.c_str(), what.c_str());
  }

  void compare() {
    const Account& account = *game.server().accounts.find(nickname);
    const auto same = [this](const char* what, int shown, int kept) {
      if (shown != kept) disagree(format("the client has {0} {1}, the server {2}", shown, what, kept));
    };
    same("gold", user().Gold, account.gold);
    same("chips", user().Chip, account.chip);
    same("balls", user().Ball, account.ball);
    same("super balls", user().BallSuper, account.ball_super);
    same("experience", user().Exp, account.exp);
    const auto sameThings = [&](const char* what, const UserData::Counts& shown, const std::vector<OwnedInfo>& kept) {
      same(what, int(shown.size()), int(kept.size()));
      for (const auto& [id, count] : shown)
        same((what + (" " + std::to_string(id))).c_str(), count, Account::count(kept, id));
    };
    sameThings("mods", user().GetAllMods(), account.mod_info);
    sameThings("items", user().GetAllItems(), account.item_info);
    sameThings("sprays", user().GetAllSprays(), account.spray_info);
    for (const int skin : account.skin_list) same("skins", user().IsOwnSkin(skin), true);
    for (const auto& hero : HeroData::GET_HERO_DATAS()) {
      const HeroInfo* const kept = account.findHero(hero->ID());
      same("heroes", hero->IsOwn, kept != nullptr);
      if (!kept) continue;
      same("ranks", hero->Rank, kept->r);
      same("tech", hero->Tech, kept->t);
      same("worn items", hero->Item->ID, kept->i);
    }
  }

  // ---- Beginning the game and the day

  void goThroughTheTutorial() {
    lastDeed = "the tutorial";
    game.logIn(nickname);
    for (int step = TutorialManager::getActiveTutorialID(); step != 0;) {
      const TableRow<TutorialScript> script = TutorialScript::GET(step);
      const int hero = randomInt(0, 2) == 0 ? script->left_hero : script->right_hero;
      TutorialManager::Instance()->isPause = true;  // or it would show the next step
      int next = 0;
      game.ask([&] { TutorialPlay::Request(step, hero, [&](const TutorialPlay& reply) { next = reply.play_id; }); });
      spend(aTutorialStep);
      step = std::exchange(next, 0);
    }
    game.logIn(nickname);
    say("has chosen {0}", namesOf(team()));
  }

  void beginTheDay() {
    lastDeed = "the day's beginning";
    game.logIn(nickname);
    ask(visitingAScreen, [] { TimeUpdate::Request({}); });
    leagueBattles = raids = defences = 0;
    ask(0, [] { WeeklyRewardTopUser::Request({}, {}); });
    if (user().weekly_reward)
      ask(visitingAScreen, [this] { WeeklyRewardRecv::Request(checkedReply<WeeklyRewardRecv>()); });
    if (user().monthly_reward)
      ask(visitingAScreen, [this] { MonthlyRewardRecv::Request(checkedReply<MonthlyRewardRecv>()); });
    welcomeExplorers();
    say("a new evening");
  }

  // Takes all rewards that are ready, opens balls, researches and combines.
  void collect() {
    lastDeed = "collecting";
    if (!game.server().accounts.find(nickname)->mail.empty())
      ask(visitingAScreen, [this] { MessageRecvAll::Request(checkedReply<MessageRecvAll>()); });
    for (int slot = 0; slot < UserRecord::MISSION_MAX; ++slot)
      if (record().IsMissionReward(slot) && !record().IsCompletedMission(slot))
        ask(opening, [&] { MissionReward::Request(slot, checkedReply<MissionReward>()); });
    for (std::size_t npc = 0; npc < record().WorldMissionList.size(); ++npc) {
      const WorldMission& mission = record().WorldMissionList[npc];
      if (mission.i == 0 || mission.r || mission.c < WorldMissionScript::GET(mission.i)->count) continue;
      ask(opening, [&] { StageWeeklyMissionReward::Request(int(npc) + 1, checkedReply<StageWeeklyMissionReward>()); });
    }
    for (const int stage : mission::giverStages)
      if (user().IsCompletedStage(stage) && !user().IsRewardStageSuperball(stage)) {
        ask(opening, [&] { StageReward::Request(stage, checkedReply<StageReward>()); });
        say("opens the ball of stage {0}", stage);
      }
    takeLessons();
    exchangeWords();
    openBalls();
    research();
    combine();
  }

  void takeLessons() {
    for (const TableRow<ClickSchoolScript>& lesson : ClickSchoolScript::GetIDList())
      if (lesson->IsOpen() && lesson->IsComplete() && !record().IsAlreadyRewardSchool(lesson->id))
        ask(lesson->IsGuideTutorialType() ? aLesson : opening,
            [&] { ClickSchoolReward::Request(lesson->id, checkedReply<ClickSchoolReward>()); });
  }

  // Exchanges event points for gold as long as there are any, and takes the rewards for completed words.
  void exchangeWords() {
    EventRecord& events = *EventRecord::Instance();
    if (!events.CheckEventTime(EventList::WORD)) return;
    while (events.GetTotalPoint() > 0)
      ask(opening, [this] { EventWordExchange::Request(0, checkedReply<EventWordExchange>()); });
    for (int word = 0; word < int(EventWordCompletionInfo::WORD_LETTER_COUNTS.size()); ++word)
      if (events.IsEnableWordReward(word))
        ask(opening, [this, word] { EventWordCompletion::Request(word, checkedReply<EventWordCompletion>()); });
  }

  void openBalls() {
    while (user().Ball > 0) ask(opening, [this] { BallOpen::Request(0, checkedReply<BallOpen>()); });
    while (user().BallSuper > 0) ask(2 * opening, [this] { BallOpen::Request(1, checkedReply<BallOpen>()); });
    while (record().LeagueBox > 0)
      ask(opening, [this] {
        LeagueReward::Request(record().LeagueBox, checkedReply<LeagueReward>([](const LeagueReward& reply) {
                                record().UpdateLeagueBox(reply.l_box);
                              }));
      });
  }

  // Researches the wanted goals that cost at most a third of the player's gold and a third of his chips.
  void research() {
    for (const TableRow<ResearchScript>& goal : ResearchScript::GET_LIST()) {
      if (!goal->isMeetCondition() || goal->Gold > user().Gold / 3 || goal->Chip > user().Chip / 3 || !isWanted(*goal))
        continue;
      ask(visitingAScreen, [&] { ResearchReward::Request(goal->ID, checkedReply<ResearchReward>()); });
      life.done.insert("research");
      say("researches {0}", goal->ID);
    }
  }
  // Whether a goal's reward is wanted. Mods aren't, as there are plenty of plain ones. Items are if they are better
  // than that of a hero in the team, or if they are legendary and still missing for the combination.
  bool isWanted(const ResearchScript& goal) const {
    if (goal.Kind == ResearchScript::MOD) return false;
    if (goal.Kind != ResearchScript::ITEM) return true;
    const TableRow<ItemScript> item = ItemScript::GET(goal.Reward);
    const auto isBetterOn = [&](const auto& hero) {
      return hero->Item->KindID == item->KindID && worthOf(*item) > worthOf(*hero->Item);
    };
    return std::ranges::any_of(team(), isBetterOn) ||
           (item->Rank == UIDefine::LEGENDARY && !hasCombined() && spareLegends().size() < piecesToCombine);
  }

  // ---- The team

  static LineupManager::Heroes team() {
    LineupManager::Heroes heroes = LineupManager::Instance()->GetLineup(LineupManager::WORLD, false);
    std::erase(heroes, nullptr);
    return heroes;
  }
  // Returns the numbers of items and mods by rarity, from plain to super.
  static std::string outfitOf(const LineupManager::Heroes& heroes) {
    std::array<int, 4> items{}, mods{};
    for (const auto& hero : heroes) {
      ++items.at(std::size_t(hero->Item->Rank));
      for (const int mod : hero->ModID)
        if (mod != 0) ++mods.at(std::size_t(ModScript::GET(mod)->Rank));
    }
    const auto listed = [](const std::array<int, 4>& all) {
      return format("{0}/{1}/{2}/{3}", all[0], all[1], all[2], all[3]);
    };
    return format("items {0}, mods {1}", listed(items), listed(mods));
  }
  static std::string namesOf(const LineupManager::Heroes& heroes) {
    std::string names;
    for (const auto& hero : heroes) names += (names.empty() ? "" : ", ") + hero->GetName();
    return names;
  }

  void grow() {
    lastDeed = "growing";
    equip();
    if (wanted != 0) return;
    const int purse = user().Gold - (savesToCombine() ? combinationGold : feeReserve);
    const int ranks = affordable(&HeroData::Rank, HeroUpgradeScript::GOODS_FOR_RANK, purse);
    const int techs = affordable(&HeroData::Tech, HeroUpgradeScript::GOODS_FOR_TECH, user().Chip);
    bool hasGrown = false;
    for (const auto& hero : team())
      hasGrown |= upgrade(*hero, std::max(hero->Rank, ranks), std::max(hero->Tech, techs));
    // After a defeat, heroes are upgraded one by one, without waiting until there is enough gold for all.
    if (lossesOnPart > 0)
      for (const auto& hero : team()) {
        const bool canPay = HeroUpgradeScript::GOODS_FOR_RANK(hero->Rank, hero->Rank + 1) <= user().Gold - feeReserve;
        hasGrown |= upgrade(*hero, hero->Rank + canPay, hero->Tech);
      }
    for (const auto& hero : team()) hasGrown |= overclock(*hero);
    if (!hasGrown) return;
    if (ranksOfTeam() >= ranksAtDefeat + growthAfterThem) lossesSinceGrown = 0;
    equip();
    say("has grown");
  }

  // Overclocks a hero beyond the highest level, step by step: the lower one of rank and tech, or the one that the
  // player can pay. A step may cost a fifth of the player's gold or chips.
  bool overclock(HeroData& hero) {
    const int highest = int(HeroUpgradeScript::GET_LIST().size());
    bool hasGrown = false;
    while (level::isHighest(hero.Rank, hero.Tech)) {
      const bool paysRank = hero.Rank < highest && HeroUpgradeScript::GOODS_FOR_RANK(hero.Rank, hero.Rank + 1) <=
                                                       (user().Gold - feeReserve) / lineup::members;
      const bool paysTech = hero.Tech < highest && HeroUpgradeScript::GOODS_FOR_TECH(hero.Tech, hero.Tech + 1) <=
                                                       user().Chip / lineup::members;
      if (!paysRank && !paysTech) break;
      const bool isRank = paysRank && (!paysTech || hero.Rank <= hero.Tech);
      ask(changingAHero, [&] { hero.RequestOverclock(hero.Rank + isRank, hero.Tech + !isRank, [](bool) {}); });
      hasGrown = true;
    }
    return hasGrown;
  }

  // After a defeat, tries another formation. After `lossesForAnotherHero` defeats, chooses another hero for the team,
  // and saves all gold until that hero can be upgraded nearly as far as the others.
  void regroup() {
    lastDeed = "regrouping";
    if (std::exchange(lossesAnswered, lossesOnPart) != lossesOnPart) {
      changeFormation();
      if (lossesOnPart % lossesForAnotherHero == 0 && wanted == 0) wanted = chooseNewcomer();
    }
    if (wanted == 0) return;
    HeroData& newcomer = *HeroData::GET(wanted);
    const int rank = rankForNewcomer(newcomer);
    if (newcomer.IsWork()) return;
    if (HeroUpgradeScript::GOODS_FOR_RANK(newcomer.Rank, rank) > user().Gold - feeReserve) return;
    const auto leaver = chooseLeaver(newcomer);
    triedOnPart.insert({wanted, leaver->ID()});
    say("takes {0} for {1}", newcomer.GetName(), leaver->GetName());
    upgrade(newcomer, rank, std::min(leaver->Tech, newcomer.Tech + affordableTech(newcomer)));
    replace(leaver->ID(), std::exchange(wanted, 0));
    lossesSinceGrown = 0;
  }
  static int rankForNewcomer(const HeroData& hero) {
    return std::max(hero.Rank, std::ranges::max(team(), {}, &HeroData::Rank)->Rank - usualGap);
  }
  static int affordableTech(const HeroData& hero) {
    int steps = 0;
    while (hero.Tech + steps < level::highest &&
           HeroUpgradeScript::GOODS_FOR_TECH(hero.Tech, hero.Tech + steps + 1) <= user().Chip)
      ++steps;
    return steps;
  }
  void changeFormation() {
    LineupManager& lineups = *LineupManager::Instance();
    const int next = (lineups.GetFormation(LineupManager::WORLD) + 1) % std::min(formations, user().GetSyncIndex() + 1);
    if (next != lineups.GetFormation(LineupManager::WORLD))
      ask(opening, [&] { lineups.SetFormation(LineupManager::WORLD, next, [](bool) {}); });
  }
  static int countInTeam(Unit::FEATURE role) {
    return int(std::ranges::count(team(), role, [](const auto& hero) { return hero->UNIT_SCRIPT->feature; }));
  }
  static bool isMissed(Unit::FEATURE role) { return role == Unit::FEATURE::DEFENCE || role == Unit::FEATURE::RECOVERY; }
  // Returns the hero that the stage's page recommends, or else one with the role that the team has least of, above all
  // a defender or a healer if there is none.
  int chooseNewcomer() const {
    const int recommended = StageDataScript::GET(nextStage())->Hero;
    const auto need = [&](const auto& hero) {
      const Unit::FEATURE role = hero->UNIT_SCRIPT->feature;
      if (hero->ID() == recommended) return -2;
      return countInTeam(role) - (isMissed(role) && countInTeam(role) == 0);
    };
    SharedRef<HeroData> best;
    for (const auto& hero : HeroData::GET_HERO_DATAS()) {
      if (!hero->IsOwn || hero->IsWork() || triedOnPart.contains(hero->ID())) continue;
      if (LineupManager::Instance()->GetLineupIndex(LineupManager::WORLD, hero->ID()) >= 0) continue;
      if (HeroUpgradeScript::GOODS_FOR_RANK(hero->Rank, rankForNewcomer(*hero)) > mostForNewcomer) continue;
      if (!best || need(hero) < need(best)) best = hero;
    }
    return best ? best->ID() : 0;
  }
  // Returns the hero whom `newcomer` replaces: if possible a ranged fighter for a ranged one, a melee fighter for a
  // melee one; among these, one whose role the team has most of.
  SharedRef<HeroData> chooseLeaver(const HeroData& newcomer) const {
    return std::ranges::max(team(), {}, [&](const auto& hero) {
      const Unit::FEATURE role = hero->UNIT_SCRIPT->feature;
      const int count = countInTeam(role), sameRow = hero->UNIT_SCRIPT->IsMelee() == newcomer.UNIT_SCRIPT->IsMelee();
      const int worth = isMissed(role) && count == 1 ? -1 : 2 * count - int(triedOnPart.contains(hero->ID()));
      return 2 * lineup::members * sameRow + worth;
    });
  }
  void replace(int leaver, int newcomer) {
    LineupManager& lineups = *LineupManager::Instance();
    for (const auto kind : {LineupManager::WORLD, LineupManager::LEAGUE, LineupManager::SUMMON, LineupManager::DEFENCE,
                            LineupManager::CONQUEST})
      if (const int slot = lineups.GetLineupIndex(kind, leaver); slot >= 0)
        ask(opening, [&] { lineups.SetLineup(kind, slot, leaver, newcomer, [] {}); });
  }

  bool upgrade(HeroData& hero, int rank, int tech) {
    if (rank == hero.Rank && tech == hero.Tech) return false;
    const bool learnsToChain = hero.Rank < ChainAttack::leastRank && rank >= ChainAttack::leastRank;
    ask(changingAHero, [&] { hero.RequestUpgrade(rank, tech, [](bool) {}); });
    if (learnsToChain) ask(0, [&] { LineupManager::Instance()->SetChainAttackWithRankUp(hero.ID()); });
    return true;
  }

  // Returns the highest level to which the whole team can be upgraded.
  template <class Price>
  static int affordable(int HeroData::* level, Price price, int purse) {
    const auto costOf = [&](int wanted) {
      std::int64_t sum = 0;
      for (const auto& hero : team()) sum += price((*hero).*level, std::max(wanted, (*hero).*level));
      return sum;
    };
    int reached = 0;
    while (reached < level::highest && costOf(reached + 1) <= purse) ++reached;
    return reached;
  }

  // Equips the best items of the hero's kind, and the best mods of different sorts, without super mods.
  void equip() {
    for (const auto& hero : team()) {
      int better = 0;
      for (const auto& [id, count] : user().GetAllItems()) {
        const TableRow<ItemScript> item = ItemScript::GET(id), best = better ? ItemScript::GET(better) : hero->Item;
        if (item->KindID == hero->Item->KindID && worthOf(*item) > worthOf(*best)) better = id;
      }
      if (better) ask(changingAHero, [&] { hero->RequestEquipItem(better, [](bool) {}); });
      for (int slot = 0; slot < HeroData::MOD_MAX && HeroBookView::IsModSlotOpen(slot, hero->Tech); ++slot)
        if (const int mod = betterMod(*hero, slot))
          ask(changingAHero, [&] { hero->RequestEquipMod(slot, mod, [](bool) {}); });
    }
  }
  static int worthOf(const ItemScript& item) { return 100 * item.Rank + item.Grade; }
  static int betterMod(const HeroData& hero, int slot) {
    const int worn = hero.ModID.at(std::size_t(slot));
    int better = 0, rank = worn ? int(ModScript::GET(worn)->Rank) : -1;
    for (const auto& [id, count] : user().GetAllMods()) {
      const TableRow<ModScript> mod = ModScript::GET(id);
      const auto isWornElsewhere = [&](int other) {
        return other != 0 && other != worn && ModScript::GET(other)->ImageID == mod->ImageID;
      };
      if (mod->Rank <= rank || mod->Rank == UIDefine::SUPER || std::ranges::any_of(hero.ModID, isWornElsewhere))
        continue;
      better = id, rank = mod->Rank;
    }
    return better;
  }

  // ---- Fighting

  static int nextStage() {
    for (const StageDataScript& stage : *stages)
      if (!user().IsCompletedStage(stage.ID)) return stage.ID;
    return stages->back().ID;
  }

  bool fight(const char* mode, const std::function<void()>& begin) {
    lastDeed = mode;
    spend(choosingABattle);
    const bench::BattleDriver::Outcome outcome = game.fight(begin);
    return see(mode, outcome.won, outcome.seconds);
  }
  bool see(const char* mode, bool won, double seconds) {
    game.ask([] {});
    spend(lookingAtTheResult);
    compare();
    ++life.fights, life.wins += won;
    life.done.insert(mode);
    if (bench::hasChained()) life.done.insert("a chain attack");
    say("{0}: {1} in {2} s, {3}", mode, won ? "won" : "lost", int(seconds), outfitOf(team()));
    return won;
  }
  bool fightStage(int stage) {
    GameMaster::Instance()->SelectedStageID = stage;
    return fight("the world", [] { GameMaster::Instance()->SceneToWorld(true); });
  }

  void goOn() {
    const double began = lossesOnPart == 0 ? played() : partBegan;
    partBegan = began;
    const int stage = nextStage();
    ++life.stageFights;
    if (!fightStage(stage)) {
      if (life.stageLosses++ == 0) life.firstLoss = stage;
      ++lossesOnPart, ++lossesSinceGrown;
      ranksAtDefeat = ranksOfTeam();
      return;
    }
    const double stretch = (played() - partBegan) / 60;
    life.longStretches += stretch > usualStretch;
    if (stretch > life.longestStretch) {
      life.longestStretch = stretch;
      say("the longest stretch so far: {0} minutes", int(stretch));
    }
    forgetPart();
  }
  void forgetPart() {
    lossesOnPart = lossesSinceGrown = lossesAnswered = 0;
    triedOnPart.clear();
    wanted = 0;
  }

  // After the chapter, fights the lowest challenge that is left. After two losses the next one follows; if
  // `stubbornChallenges` are too hard, repeats the last stage at its highest level that is already won, for gold.
  void challenge() {
    int withstood = 0;
    for (int level = 1; level <= StageDataScript::CHALLENGE_MAX && withstood < stubbornChallenges; ++level)
      for (const StageDataScript& stage : *stages) {
        if (user().IsCompleteChallenge(stage.ID, level)) continue;
        auto& [losses, rank] = defeats[{stage.ID, level}];
        if (losses >= lossesInARow && ranksOfTeam() < rank + ranksBetweenTries) {
          if (++withstood >= stubbornChallenges) break;
          continue;
        }
        if (losses >= lossesInARow) losses = 0;
        if (fightChallenge(stage.ID, level)) {
          ++life.challenges;
          return forgetPart();
        }
        ++losses, rank = ranksAtDefeat = ranksOfTeam();
        ++lossesOnPart, ++lossesSinceGrown;
        return;
      }
    ++life.repeats;
    int best = 0;
    for (int level = 1; level <= StageDataScript::CHALLENGE_MAX; ++level)
      if (user().IsCompleteChallenge(stages->back().ID, level)) best = level;
    fightChallenge(stages->back().ID, best);
  }
  bool fightChallenge(int stage, int level) {
    const int progress = StageDataScript::GET(stage)->progressAt(level);
    while (user().GetStageNow(stage) < progress) ask(opening / 4, [&] { StageUpgrade::Request(stage, {}); });
    while (user().GetStageNow(stage) > progress) ask(opening / 4, [&] { StageDowngrade::Request(stage, {}); });
    return fightStage(stage);
  }
  static int ranksOfTeam() {
    int sum = 0;
    for (const auto& hero : team()) sum += hero->Rank + hero->Tech;
    return sum;
  }

  // Earns gold in the last completed stage, which pays best. After each defeat there, moves one stage back.
  void earn() {
    const int stage = std::max(nextStage() - 1 - stepsBack, 1);
    if (!fightStage(stage)) ++stepsBack;
    if (nextStage() > stageOfSteps) stageOfSteps = nextStage(), stepsBack = 0;
  }

  // Plays one battle of another mode. Returns false if none is left for today.
  bool playOtherModes() {
    const int won = nextStage() - 1;
    if (won >= 1 && leagueBattles < leagueBattlesADay) {
      ++leagueBattles;
      ask(visitingAScreen, [this] { LeagueMain::Request(checkedReply<LeagueMain>()); });
      ++life.duels;
      life.duelsWon += fight("the league", [] { GameMaster::Instance()->SceneToLeague(true); });
    } else if (won >= islandOpensAfter && raids < raidsADay) {
      raid();
    } else if (won >= islandOpensAfter && defences < defencesADay) {
      ++defences;
      defend();
    } else if (won >= islandOpensAfter && !life.done.contains("the conquest") && mayConquer()) {
      conquer();
    } else {
      return false;
    }
    return true;
  }

  void raid() {
    ++raids;
    const int boss = record().SummonID, grade = std::min(record().SummondRankList[boss] + 1, 2);
    if (record().GetSummonCoreHP() == 0) ask(opening, [&] { SummonInit::Request(grade, checkedReply<SummonInit>()); });
    fight("a raid", [] { GameMaster::Instance()->SceneToSummon(true); });
  }

  void defend() {
    lastDeed = "the defence";
    spend(choosingABattle);
    const double start = gameClock().realTime;
    game.beginDefence();
    while (!bench::showsResult() && game.playRound()) continue;
    see("the defence", record().TotalDefenceRound > 0, gameClock().realTime - start);
  }

  // Whether the island's page would let the player search for a room.
  static bool mayConquer() {
    const LineupManager::Heroes heroes = LineupManager::Instance()->GetLineup(LineupManager::CONQUEST, false);
    const auto isFit = [](const auto& hero) { return hero && conquest::isStrongEnough(hero->Rank, hero->Tech, 0); };
    return std::ranges::all_of(heroes, isFit) && user().Gold >= conquest::priceByGrade.front();
  }
  // Plays the conquest once: joins an open room, where a computer player soon follows, and fights on one of the stages.
  void conquer() {
    lastDeed = "the conquest";
    ConquestPartyManager& party = *ConquestPartyManager::Instance();
    party.ConnectSocket();
    awaitSocket([] { return Nets::CONQUEST().IsOpen(); });
    party.rank = 0;
    Net::WebSocket::ConquestJoin::REQ(party.rank);
    awaitSocket([&] { return party.isGameStartCounting; });
    const double start = gameClock().realTime;
    awaitSocket([&] { return gameClock().realTime > start + conquest::countdownFrom + 1; });
    party.OnClickStart();
    ConquestGameManager::Instance()->SelectStageId = 1;
    fight("the conquest", [] { GameMaster::Instance()->SceneToConquest(); });
    party.ExitParty();
    awaitSocket([&] { return game.server().accounts.find(nickname)->conquestStake == 0; });
    compare();
  }
  // Waits for messages from a socket. The game's virtual clock doesn't wait for these.
  void awaitSocket(const std::function<bool()>& hasCome) {
    for (int frames = 0; !hasCome(); ++frames) {
      if (frames > 60 * 120) throw std::runtime_error("nothing is heard from the conquest");
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      game.app().frame();
      tick();
    }
  }

  // Sends heroes that no line-up needs on explorations over the night.
  void sendExplorers() {
    lastDeed = "an exploration";
    for (const auto& hero : HeroData::GET_HERO_DATAS()) {
      if (!hero->IsOwn || hero->IsWork() || LineupManager::Instance()->IsLineup(hero->ID())) continue;
      if (HeroData::GET_EXPLORATION_COUNT_AT_RACE(hero->UNIT_SCRIPT->race) >= HeroData::EXPLORATION_RACE_MAX) continue;
      const int hours = user().Gold > 8 * explorersShare * HeroExplorationStart::C_GOLD ? 8 : 1;
      if (user().Gold < hours * explorersShare * HeroExplorationStart::C_GOLD) return;
      ask(changingAHero, [&] {
        HeroExplorationStart::Request(hero->ID(), hours > 1 ? HeroExplorationStart::far : HeroExplorationStart::near,
                                      checkedReply<HeroExplorationStart>([](const HeroExplorationStart& reply) {
                                        HeroData::SET_EXPLORATION(reply.number - 1, reply.exploration_hero,
                                                                  reply.exploration_time, reply.exploration_hour);
                                      }));
      });
      life.done.insert("an exploration");
      say("{0} goes exploring for {1} hours", hero->GetName(), hours);
    }
  }
  void welcomeExplorers() {
    lastDeed = "an explorer's return";
    for (int slot = 0; slot < HeroData::EXPLORATION_MAX; ++slot) {
      if (HeroData::GET_EXPLORATION_HERO(slot) == 0 || HeroData::GET_EXPLORATION_REMAIN_TIME(slot) >= 0) continue;
      ask(opening, [&] {
        HeroExplorationEnd::Request(
            slot + 1, checkedReply<HeroExplorationEnd>([slot](const HeroExplorationEnd& reply) {
              AddResourceData found;
              found.AddChip(reply.r_chip).AddMod(reply.r_mod).AddItem(reply.r_item).AddSpray(reply.r_spray);
              user().IncResouce(RecordTypes::Place::Exploration, found, "");
              HeroData::SET_EXPLORATION(slot, 0, "0", 0);
            }));
      });
    }
  }

  // Combines four legendary items into one of a higher grade, once.
  void combine() {
    if (!savesToCombine() || user().Gold < combinationGold) return;
    std::vector<int> pieces = spareLegends();
    pieces.resize(piecesToCombine);
    ask(visitingAScreen, [&] { ItemMix::Request(joinIds(pieces), checkedReply<ItemMix>()); });
    life.done.insert("a combination");
    say("combines four legendary items");
  }
  bool hasCombined() const { return life.done.contains("a combination"); }
  bool savesToCombine() const {
    return !hasCombined() && lossesOnPart == 0 && spareLegends().size() >= piecesToCombine;
  }
  static std::vector<int> spareLegends() {
    std::vector<int> spare;
    for (const auto& [id, count] : user().GetAllItems())
      if (ItemScript::GET(id)->Rank == UIDefine::LEGENDARY) spare.insert(spare.end(), std::size_t(count), id);
    return spare;
  }

  bench::BattleDriver& game;
  const std::string nickname;
  std::atomic<TimeSpan> now{};  // the server's thread reads it
  double begun = 0, pauses = 0, nights = 0, eveningBegan = 0;
  Life life;
  std::string lastDeed;
  int leagueBattles = 0, raids = 0, defences = 0;
  int lossesOnPart = 0, lossesSinceGrown = 0, stepsBack = 0, stageOfSteps = 0;
  int lossesAnswered = 0, ranksAtDefeat = 0;
  int wanted = 0;             // id of the hero for whom gold is saved; 0: none
  std::set<int> triedOnPart;  // ids of heroes
  // Number of losses, and the team's ranks at the last, by stage and challenge.
  std::map<std::pair<int, int>, std::pair<int, int>> defeats;
  double partBegan = 0;
};

}  // namespace

int main(int count, char** arguments) {
  const int players = count > 1 ? std::atoi(arguments[1]) : 12, firstSeed = count > 2 ? std::atoi(arguments[2]) : 1;
  const double hours = count > 3 ? std::atof(arguments[3]) : 0;
  const Path folder = std::filesystem::temp_directory_path() / ("bench-career-" + std::to_string(getpid()));
  folders().data = folder;
  {
    bench::BattleDriver game(RunMode::Headless, folder);
    stages = &game.tables().stages;
    std::vector<Life> lives;
    for (int seed = firstSeed; seed < firstSeed + players; ++seed) lives.push_back(Player(game, seed).live(hours));
    const auto most = [&](auto value) { return double(std::ranges::max(lives, {}, value).*value); };
    const auto least = [&](auto value) { return double(std::ranges::min(lives, {}, value).*value); };
    bench::figure("career.finished", 100 * least(&Life::isThrough), "%", ">=100");
    bench::figure("career.least_hours", least(&Life::hours), "hours", ">=2.5");
    bench::figure("career.most_hours", most(&Life::hours), "hours", "<=6");
    // Of 180 players, only three needed longer than this for one part, because their heroes didn't suit a boss.
    bench::figure("career.longest_stretch", most(&Life::longestStretch), "minutes", "<=30");
    const auto sum = [&](auto value) {
      double all = 0;
      for (const Life& life : lives) all += life.*value;
      return all;
    };
    // With twelve players chance moves these shares by some points, the first by more than ten.
    const auto early = std::ranges::count_if(lives, [](const Life& life) { return life.firstLoss <= earlyStage; });
    bench::figure("career.defeated_by_stage_4", 100 * double(early) / players, "%", ">=50");
    const double parts = sum(&Life::stageFights) - sum(&Life::stageLosses);
    bench::figure("career.long_stretches", 100 * sum(&Life::longStretches) / parts, "% of the parts", "<=2");
    bench::figure("career.stages_lost", 100 * sum(&Life::stageLosses) / sum(&Life::stageFights), "%", "5..20");
    bench::figure("career.duels_won", 100 * sum(&Life::duelsWon) / sum(&Life::duels), "%", "45..67");
    std::set<std::string> untried{"the league",     "a raid",   "the defence",    "the conquest",
                                  "a chain attack", "research", "an exploration", "a combination"};
    const std::size_t modes = untried.size();
    for (const Life& life : lives)
      for (const std::string& deed : life.done) untried.erase(deed);
    for (const std::string& deed : untried) std::fprintf(stderr, "nobody has tried %s\n", deed.c_str());
    bench::figure("career.tried", double(modes - untried.size()), "modes", ">=8");
    bench::figure("career.disagreements", most(&Life::differences), "between client and server", "<=0");
  }
  std::filesystem::remove_all(folder);
}
