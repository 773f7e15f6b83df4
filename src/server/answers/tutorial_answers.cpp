// The steps of the tutorials, so that one that was broken off goes on at the next login.
#include "net/requests/tutorial_requests.h"
#include "server/answers.h"
#include "server/game_server.h"
#include "tutorial/tutorial_script.h"

using Call = GameServer::Call;

namespace {

void goOn(TutorialInfo& info, const GameTables& tables, const TutorialScript& step, int next) {
  if (holds(info.complete_tutorial, step.sort)) return;  // a guide may be read again
  std::erase_if(info.play_tutorial, [&](int id) {
    const TutorialScript* const pending = tables.tutorial.find(id);
    return !pending || pending->sort == step.sort || id == next;
  });
  if (next == 0)
    info.complete_tutorial.push_back(step.sort);
  else
    info.play_tutorial.push_back(next);
}

// Once, and it goes into every line-up.
void giveFirstHero(Account& account, const GameTables& tables, const TutorialScript& step, int hero) {
  require(hero == step.left_hero || hero == step.right_hero, Error::BadRequest);
  require(account.hero_info.empty(), Error::AlreadyTaken);
  account.gain(heroAsGoods(hero), tables);
  // No screen edits the later line-ups: a hero in them could never leave to explore or be combined.
  for (int kind = 0; kind <= LineupManager::CONQUEST; ++kind) account.lineup(LineupManager::KIND(kind)).at(0) = hero;
}

void play(const Call& call, TutorialPlay& reply) {
  Account& account = call.account();
  const TutorialScript& step = call.game.tables.tutorial.named(call.number("play_id"));
  if (const int hero = call.number("select")) giveFirstHero(account, call.game.tables, step, hero);
  goOn(account.tutorial, call.game.tables, step, step.next_Id);
  reply.play_id = step.next_Id;
  reply.r_super_pass = account.superPassEnd.toUnix();
}

void skip(const Call& call, TutorialSkip& reply) {
  const Rows<TutorialScript>& steps = call.game.tables.tutorial;
  const TutorialScript& step = steps.named(call.number("play_id"));
  const TutorialScript* next = steps.find(step.next_Id);
  // No chain is longer than the table, unless it is a circle.
  for (std::size_t left = steps.size(); left > 0 && next && next->skip == TutorialScript::SKIP::PASS; --left)
    next = steps.find(next->next_Id);
  reply.play_id = next ? next->tutorial_Id : 0;
  goOn(call.account().tutorial, call.game.tables, step, reply.play_id);
}

}  // namespace

void answerTutorial(GameServer& game) {
  game.answer<TutorialPlay>(play);
  game.answer<TutorialSkip>(skip);
}
