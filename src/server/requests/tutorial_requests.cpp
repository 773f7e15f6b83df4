// Requests of the tutorials. The account keeps the current steps, so that an interrupted tutorial resumes at the next
// login.
#include "tutorial/tutorial_requests.h"
#include "data/tables/tutorial_script.h"
#include "research/research_script.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/contains.h"
#include "server/game_server.h"
#include "server/requests.h"

using Call = GameServer::Call;

namespace {

int stepToResumeAt(const TutorialScript& step) { return step.replay_Id != 0 ? step.replay_Id : step.tutorial_Id; }

// Whether a player who skips a tutorial also skips this step. Steps that resume at an earlier one are skipped, as they
// make no sense without it.
bool isSkipped(const TutorialScript& step) { return step.skip == TutorialScript::SKIP::PASS || step.replay_Id != 0; }

void goOn(TutorialInfo& info, const GameTables& tables, const TutorialScript& step, int next) {
  if (contains(info.complete_tutorial, step.sort)) return;  // a completed guide is only read again
  std::erase_if(info.play_tutorial, [&](int id) {
    const TutorialScript* const pending = tables.tutorial.find(id);
    return !pending || pending->sort == step.sort || id == next;
  });
  if (next == 0)
    info.complete_tutorial.push_back(step.sort);
  else
    info.play_tutorial.push_back(stepToResumeAt(tables.tutorial.named(next)));
}

// Whether the step lets the player choose one of two heroes, and neither has been won yet.
bool isChoiceOpen(const Account& account, const TutorialScript& step) {
  const std::vector<int>& had = account.school_record_info.HeroCollection;
  return step.left_hero != 0 && !contains(had, step.left_hero) && !contains(had, step.right_hero);
}

// Returns the next step to play, 0 at the end. A choice of heroes is followed by the first one that is still open: the
// same one until it is made, and none is left out, because battles need a full line-up. Choices that were made are
// passed over, so that a late report doesn't bring them back.
int stepAfter(const Account& account, const Rows<TutorialScript>& steps, const TutorialScript& step) {
  if (step.left_hero != 0)
    for (const TutorialScript& choice : steps)
      if (choice.sort == step.sort && isChoiceOpen(account, choice)) return choice.tutorial_Id;
  const TutorialScript* next = steps.find(step.next_Id);
  while (next && next->left_hero != 0 && !isChoiceOpen(account, *next)) next = steps.find(next->next_Id);
  return next ? next->tutorial_Id : 0;
}

// Gives the player one of the step's two heroes, and puts it into the line-ups.
void giveChosenHero(Account& account, const GameTables& tables, const TutorialScript& step, int hero) {
  require(hero == step.left_hero || hero == step.right_hero, Error::BadRequest);
  require(contains(account.tutorial.play_tutorial, step.tutorial_Id) && isChoiceOpen(account, step),
          Error::AlreadyTaken);
  account.gain(Goods().AddHero(hero), tables);
  for (const ResearchScript& goal : tables.research)
    if (goal.Kind == ResearchScript::HERO && goal.Reward == hero && !contains(account.research_list, goal.ID))
      account.research_list.push_back(goal.ID);
  // Not the friendly line-up, which only a clan's page can edit, nor the kinds after the conquest, which no screen can:
  // a hero in them could never leave to explore or be combined.
  for (int kind = lineup::WORLD; kind <= lineup::CONQUEST; ++kind)
    lineup::addHero(hero, account.lineup(lineup::Kind(kind)));
}

// Handles the report of a step. The client reports a choice of heroes when it shows it, and again with the chosen hero.
void play(const Call& call, TutorialPlay& reply) {
  Account& account = call.account();
  const TutorialScript& step = call.game.tables.tutorial.named(call.number("play_id"));
  const int hero = call.number("select");
  if (hero != 0) giveChosenHero(account, call.game.tables, step, hero);
  if (step.superpass > 0 && account.superPassEnd.toUnix() == 0 && !account.tutorial.isTutorialSort(step.sort))
    beginSuperPass(account, std::chrono::days(step.superpass));
  reply.play_id = stepAfter(account, call.game.tables.tutorial, step);
  goOn(account.tutorial, call.game.tables, step, reply.play_id);
  reply.r_super_pass = account.superPassEnd.toUnix();
}

void skip(const Call& call, TutorialSkip& reply) {
  Account& account = call.account();
  const Rows<TutorialScript>& steps = call.game.tables.tutorial;
  const TutorialScript& step = steps.named(call.number("play_id"));
  const TutorialScript* next = steps.find(stepAfter(account, steps, step));
  while (next && isSkipped(*next)) next = steps.find(stepAfter(account, steps, *next));
  reply.play_id = next ? next->tutorial_Id : 0;
  goOn(account.tutorial, call.game.tables, step, reply.play_id);
}

}  // namespace

void resumeAtOpenChoice(Account& account, const GameTables& tables) {
  for (const int id : std::vector(account.tutorial.play_tutorial)) {
    const TutorialScript* const step = tables.tutorial.find(id);
    if (step && step->left_hero != 0 && !isChoiceOpen(account, *step))
      goOn(account.tutorial, tables, *step, stepAfter(account, tables.tutorial, *step));
  }
}

void registerTutorialRequests(GameServer& game) {
  game.answer<TutorialPlay>(play);
  game.answer<TutorialSkip>(skip);
}
