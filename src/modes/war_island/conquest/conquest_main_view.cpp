/*
 * Draws one screen with two faces, the waiting room and the running game, from state that the
 * party and game managers hold. onCreated binds their events to handlers that read the managers
 * again and redraw one part, so the view itself keeps little more than the chosen signal, the
 * countdown and the open question. Clicks go the other way, as calls to the managers. onEnabled
 * runs the same handlers once, to bring the whole screen up to date.
 */
#include "modes/war_island/conquest/conquest_main_view.h"

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup_message.h"
#include "core/ui/prefer_no.h"
#include "core/ui/variable_screen.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "lobby/top_panel.h"
#include "modes/war_island/conquest/conquest_end_page.h"
#include "modes/war_island/conquest/conquest_game_user.h"
#include "modes/war_island/conquest/conquest_member_info.h"
#include "modes/war_island/conquest/conquest_right_panel.h"
#include "modes/war_island/conquest/conquest_stage.h"
#include "modes/war_island/conquest/conquest_texts.h"
#include "rules/conquest.h"

using namespace engine;
using Party = ConquestPartyManager;

REGISTER(ConquestMainView)

namespace {

Party& party() { return *Party::Instance(); }
ConquestGameManager& game() { return *ConquestGameManager::Instance(); }

// Null means that nobody holds this place. An index of -1, cast to std::size_t by the caller,
// becomes a huge number and gives null as well. The pointer leads into UserList, so don't keep it
// beyond the current call.
const Party::PartyUserData* memberAt(std::size_t place) {
  return place < party().UserList.size() ? &party().UserList[place] : nullptr;
}

// The order of the tests decides: a lone player is told about finding others whatever the ready
// flags say, and a running countdown comes before the question of who isn't ready yet.
std::string whatIsAwaited() {
  if (party().UserList.size() < 2) return Lang::MSG(party().isSecret ? "CONQUEST_WAIT_INVITE" : "CONQUEST_WAIT_ALONE");
  if (party().isGameStartCounting) return Lang::MSG("CONQUEST_ALL_READY");
  return Lang::MSG(party().IsPartyMaster() || party().isUserReady() ? "CONQUEST_WAIT_OTHERS" : "CONQUEST_WAIT_YOU");
}

}  // namespace

void ConquestMainView::onCreated() {
  listen(UserData::OnUpdateDataEvent, &ConquestMainView::OnChangeResource);
  listen(Party::OnChangeUserData, &ConquestMainView::OnChangeUserData);
  listen(Party::OnReviceChat, &ConquestMainView::OnReciveMacro);
  listen(Party::OnChangePartyData, &ConquestMainView::OnChangePartyData);
  listen(Party::OnChangeState, &ConquestMainView::OnChangePartyState);
  listen(Party::onGameStart, &ConquestMainView::OnGameStart);
  listen(ConquestGameManager::OnChangeStage, &ConquestMainView::OnchangeStage);
  listen(ConquestGameManager::OnChangeGameData, &ConquestMainView::OnChangeGameData);
  listen(ConquestGameManager::OnFinish, &ConquestMainView::OnFinish);
}

// The order matters. OnChangePartyState hides the end page, which OnFinish at the bottom may show
// again, and the countdown's panel is switched off before OnGameStart may switch it on.
void ConquestMainView::onEnabled() {
  TopPanel::SetGoodsButtonsHide();
  OnChangePartyState(party().NowState);
  chooseSignal(ConquestGameManager::None);
  OnChangePartyData();
  OnChangeResource(*UserData::Instance());
  OnChangeGameData();
  StartCountingPanel->setActive(false);
  setRightPanel();
  TopPanel::SetBackActionForOnce(whileAlive(&ConquestMainView::onClickBack));
  TopPanel::SetEnable(true);

  if (party().isGameStartCounting) OnGameStart();  // all were ready before the room was shown
  if (!party().isInRoom()) party().OutParty();     // the player has lost his place in the party during a battle
  OnFinish();                                      // the game may have ended during a battle
}

// Undoes what onEnabled did to the top panel.
void ConquestMainView::onDisabled() { TopPanel::SetGoodsButtonsShow(); }

void ConquestMainView::setRightPanel() { RightPanel->OnClickDivisionButton(ConquestRightPanel::Macro, false); }

void ConquestMainView::onClickBack() {
  if (EndPage->object().active()) return EndPage->OnClickLeave();  // the game is over, so leaving costs nothing
  question = preferNo(
      PopupMessage::QUESTION({}, "", Lang::MSG("CONQUEST_EXIT_QUESTION"), "", true, [] { party().ExitParty(); }));
}

// Closes an open question when the game starts or ends, because "yes" would now have another effect: the player would
// lose the entry fee, miss the result page, or buy points that are useless.
void ConquestMainView::closeQuestion() const {
  if (question) question->clickNo();
}

// ---- Party

void ConquestMainView::OnChangePartyState(Party::State state) {
  // Stands before the early return, so that a question is closed on leaving the party, too.
  closeQuestion();
  if (state == Party::None) return;  // the view closes, and stays as it is while it fades out
  const bool isGame = state == Party::Game;
  for (const GameObject& part : {stagePanel, battleSignalPanel, GameStatus}) part->setActive(isGame);
  for (const GameObject& part : {Mask, SecretPanel}) part->setActive(!isGame);
  if (isGame)
    after(0, &ConquestMainView::OnchangeStageAll);  // the stages are set right after this event
  else
    StageDetail->Close();
  // A change of state starts without the result page. OnFinish shows it again if there is a
  // result.
  EndPage->object().setActive(false);
  OnChangeUserData();
}

// Draws all places, not just the taken ones. resize() fills the missing models with empty strings:
// with four cards and two models, models[2] and models[3] are empty, and their figures are hidden.
void ConquestMainView::OnChangeUserData() {
  std::vector<std::string> models = conquest::representativesOf(party().UserList);
  models.resize(Members.size());
  for (std::size_t i = 0; i < Members.size(); ++i) {
    // The second argument is true for the first free place only, and never during the game: with
    // two members it is set for place 2, but not for place 3.
    Members[i]->SetData(memberAt(i), i == party().UserList.size() && party().NowState != Party::Game);
    // at() checks that there is a figure for this card, so the plain index in the next line is
    // within range.
    Figures.at(i)->object().setActive(!models[i].empty());
    if (!models[i].empty()) Figures[i]->setSprite(Resources::Load<Sprite>("hero/" + models[i]));
  }
  RoomHint->setText(whatIsAwaited());
  SecretButton->setInteractable(party().IsPartyMaster());
}

void ConquestMainView::OnChangePartyData() {
  Secret->setActive(party().isSecret);
  // For a player who is alone, the hint depends on isSecret.
  RoomHint->setText(whatIsAwaited());
}

// The first card that shows the sender gets the phrase. If no card shows him, the phrase is
// dropped.
void ConquestMainView::OnReciveMacro(const Party::MacroChatData& phrase) {
  for (const Ref<ConquestGameUser>& card : Members)
    if (card->shows(phrase.nickname)) return card->OnReciveMacro(phrase.macroId);
}

// What a click does depends on who holds the place: a free one opens the invitations, another
// member's opens his details, and the player's own switches his readiness. The last does nothing
// for the master or during the game.
void ConquestMainView::OnClickMember(int index) {
  const Party::PartyUserData* const member = memberAt(std::size_t(index));
  if (!member) return RightPanel->OnClickDivisionButton(ConquestRightPanel::Invite, true);
  if (member->nickname != UserData::Instance()->Nickname) {
    MemberInfoPanel->SetData(*member);
    return MemberInfoPanel->object().get<VariableScreen>()->Show();
  }
  if (!party().IsPartyMaster() && party().NowState != Party::Game) party().OnClickReady();
}

void ConquestMainView::OnClickSecret() { party().ChangeSecret(); }

// Both the event and onEnabled lead here. Without the test, a second call would start another
// countdown beside the first, and each could start the game.
void ConquestMainView::OnGameStart() {
  if (!counting.running()) counting = start(countDown());
}

// Shows one number per second, zero included: from 3 it would show 3, 2, 1, 0 and take four
// seconds. The flag is read again before each number, so the countdown stops within a second once
// the party is no longer counting.
Sequence ConquestMainView::countDown() {
  setRightPanel();  // closes the panel, which would cover the number
  StartCountingPanel->setActive(true);
  for (int left = conquest::countdownFrom; left >= 0 && party().isGameStartCounting; --left) {
    StartCountingText->setText(std::to_string(left));
    StartCountingText->object().get<Animator>()->play("on");
    // Asked for anew with each number, because the countdown can end early.
    IgnoreClicks::ON(*this, 1);
    co_await seconds(1);
  }
  StartCountingPanel->setActive(false);
  // The loop ends after zero or because the countdown was called off. Only the first may start the
  // game, so the flag has to be tested once more.
  if (party().isGameStartCounting) party().OnClickStart();
}

// ---- Game

void ConquestMainView::OnChangeResource(UserData& user) { GoldText->setText(written(user.Gold)); }

void ConquestMainView::OnChangeGameData() {
  // onEnabled calls this in the room, too, where these texts aren't shown.
  if (party().NowState != Party::Game) return;
  LimitTimeText->setText(conquest::clockText(int(game().LimitTime())));
  SkeletonKingFuryText->setText(format("{0}%", game().furyPercent()));
  // The 5 is part of the text and has to agree with ConquestGameManager::mostActionPoints.
  ActionPointText->setText(format("{0}/5", game().ActionPoint()));
  const int next = game().nextActionPoint();
  NextPointText->setText(next > 0 ? format(Lang::MSG("CONQUEST_NEXT_POINT"), conquest::clockText(next)) : "");
  showHint();
  OnchangeStageAll();  // the members' numbers on the stages may have changed
}

void ConquestMainView::OnchangeStageAll() {
  for (const Ref<ConquestStage>& tile : stage) tile->OnChangeStage();
}

// Redraws the one tile with this id. An id without a tile changes nothing.
void ConquestMainView::OnchangeStage(int id) {
  for (const Ref<ConquestStage>& tile : stage)
    if (tile->id == id) return tile->OnChangeStage();
}

// The only place that changes selectSignal, so the two marks and the hint always fit it. Choosing
// the same signal twice keeps it chosen, and None switches both marks off.
void ConquestMainView::chooseSignal(ConquestGameManager::SignalKind kind) {
  selectSignal = kind;
  BattleChosen->setActive(kind == ConquestGameManager::Battle);
  HelpChosen->setActive(kind == ConquestGameManager::Help);
  showHint();
}

// The first case that applies wins. With no action points and Help chosen, the hint is still to
// mark a stage; the lack of points shows once the signal is sent.
void ConquestMainView::showHint() {
  const char* const whatToDo = game().LimitTime() <= 0                     ? "CONQUEST_TIME_UP"
                               : selectSignal != ConquestGameManager::None ? "CONQUEST_MARK_STAGE"
                               : game().ActionPoint() == 0                 ? conquest::noPointHint()
                                                                           : "CONQUEST_CHOOSE_STAGE";
  SignalHint->setText(Lang::MSG(whatToDo));
}

// If the check fails, the click ends here, whether it was meant to open a stage or to mark it.
void ConquestMainView::OnClickStage(int id) {
  if (!HeroLineupController::checkBattlesLeft(LineupManager::CONQUEST)) return;
  if (selectSignal == ConquestGameManager::None) {
    StageDetail->init(id);
    return StageDetail->object().get<VariableScreen>()->Show();
  }
  game().SendSignal(id, selectSignal);
  // A signal serves for one click, so the next one opens a stage's details again. This must come
  // after SendSignal, which still needs the chosen kind.
  chooseSignal(ConquestGameManager::None);
}

// May be called at any time: without a result, or outside the game, nothing happens. Otherwise
// whatever could cover the result is closed before the page opens.
void ConquestMainView::OnFinish() {
  if (!game().result || party().NowState != Party::Game) return;
  closeQuestion();
  StageDetail->Close();
  MemberInfoPanel->object().setActive(false);
  EndPage->SetData(*game().result);
  EndPage->object().get<VariableScreen>()->Show();
}

// The question shows the price as it is now. The gold is taken later, in
// ConquestActionPoint::Succeeded, by the amount that the server's answer names.
void ConquestMainView::OnClickActionPointPlus() {
  if (game().ActionPoint() == ConquestGameManager::mostActionPoints)
    PopupMessage::MSG_WARNING({}, Lang::MSG("ACTION_POINT_FULL"));
  else
    question = PopupMessage::RESOURCE_GOLD(game().priceOfActionPoints(), {}, Lang::MSG("ACTION_POINT_BUY_QUESTION"), "",
                                           true, [] { game().BuyActionPoint(); });
}
