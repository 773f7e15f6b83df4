// The shop's main view, and the opening of balls.
#include "shop/relay_station_view.h"

#include <algorithm>

#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_view.h"
#include "core/ui/zq_color.h"
#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "lobby/top_panel.h"
#include "modes/campaign/drops/drop_item_popup_manager.h"
#include "rewards/history/reward_history.h"
#include "rules/errors.h"
#include "shop/ball_directing.h"
#include "shop/product_texts.h"
#include "shop/relay_station_today_hero.h"
#include "shop/shop_requests.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(RelayStationView)

namespace {

// Durations in seconds.
constexpr float selectionTime = 0.4f;
constexpr float leapTime = 0.6f, presentationTime = 2.7f;
constexpr float blockedTime = 4.6f;  // presses are ignored while the first ball opens
constexpr float resetDelay = 0.25f;  // while the cards fold away; then their popup fades, and shows the view behind it
constexpr float closingTime = 0.5f;  // of the popup

void showTopBar(bool shown) {
  if (!TopPanel::Instance) return;
  TopPanel::Instance->object().get<CanvasGroup>()->alpha = shown ? 1 : 0;
  TopPanel::Instance->Mask->setActive(!shown);
}

}  // namespace

void RelayStationView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
  listen(RelayStationTodayHero::OnClickTodayHeroAction, &RelayStationView::OnclickTodayHero);
  followAccount(*this, &RelayStationView::showBallsHeld);
  initProducts();
  WithdrawalText->setText(withdrawalTerms());
}

void RelayStationView::onEnabled() {
  choose(BallKind::None);
  resetView();
  TodayHero->UpdateData();
  UpdateSuperPass();
  updateProducts();
  setSuperballPiece();
}

void RelayStationView::onDisabled() {
  cancel(&RelayStationView::resetView);
  showTopBar(true);
  if (rewardPopup && !rewardPopup->getIsDone()) PopupReward::ClosePopup();
  rewardPopup = {};
  if (!rewardHistory) return;  // the whole lobby is being destroyed
  BallDirectingGroup->Hide();
  resetDetailPanel();
  rewardHistory->reset();
  rewardHistory->object().setActive(false);
}

// ---- Choosing balls

void RelayStationView::choose(BallKind kind) {
  ballKind = kind;
  BallOpenEffect->setActive(ballsHeld() > 0);
  BallEmpty->setActive(kind == BallKind::None);
  BallNormal->setActive(kind == BallKind::Normal);
  BallSuper->setActive(kind == BallKind::Super);
  NormalBallButton->find("Chosen")->setActive(kind == BallKind::Normal);
  SuperBallButton->find("Chosen")->setActive(kind == BallKind::Super);
  for (const Ref<Button>& button : {OpenButton, AutoButton}) button->setInteractable(kind != BallKind::None);
  showBallsHeld();
  setCount(1);
  playSelection();
}

int RelayStationView::ballsHeld() const {
  if (ballKind == BallKind::None) return 0;
  return ballKind == BallKind::Super ? UserData::Instance()->BallSuper : UserData::Instance()->Ball;
}

void RelayStationView::showBallsHeld() {
  NormalBallButton->findByName("Held")->get<Text>()->setText(written(UserData::Instance()->Ball));
  SuperBallButton->findByName("Held")->get<Text>()->setText(written(UserData::Instance()->BallSuper));
  OpenButton->setStyle(ballsHeld() > 0 ? "spend" : "button");
}

void RelayStationView::playSelection() {
  BallContainer->setTrigger("Selected");
  cancel(&RelayStationView::playEnter);
  after(selectionTime, &RelayStationView::playEnter);
}

void RelayStationView::playEnter() { BallContainer->setTrigger("Enter"); }

void RelayStationView::setCount(int count) {
  isAutoOpen = false;
  autoOpenCount = count;
  AutoText->setText(std::to_string(count));
  AutoText->setColor(ZQColor::GetColor(ZQColor::NORMAL));
  MinusButton->setInteractable(count > 1);
  PlusButton->setInteractable(count < std::min(ballsHeld(), AUTO_OPEN_COUNT_MAX));
}

void RelayStationView::OnClickIncBallOpenCount() {
  const int count = isAutoOpen ? 0 : autoOpenCount;
  if (count >= std::min(ballsHeld(), AUTO_OPEN_COUNT_MAX)) return setCount(std::max(count, 1));
  setCount(count + 1);
  SoundManager::instance()->PlayUISound(SoundManager::button_normal);
}

void RelayStationView::OnClickDecBallOpenCount() {
  if (autoOpenCount < 2) return;
  setCount(isAutoOpen ? 1 : autoOpenCount - 1);
  SoundManager::instance()->PlayUISound(SoundManager::button_normal);
}

void RelayStationView::OnClickAutoOpen() {
  if (ballKind == BallKind::None || isAutoOpen) return setCount(1);
  isAutoOpen = true;
  autoOpenCount = ballsHeld();
  AutoText->setText(Lang::MSG("AUTO"));
  AutoText->setColor(ZQColor::GetColor(ZQColor::YELLOW));
  for (const Ref<Button>& button : {MinusButton, PlusButton}) button->setInteractable(true);
}

void RelayStationView::OnClickDropInfo() { DropItemPopupManager::SetBallSuperDropPopup(); }

// ---- Opening balls

void RelayStationView::OnClickOpen() {
  if (ballKind == BallKind::None) return;
  if (ballsHeld() > 0) return requestBall(&RelayStationView::firstBallCame);
  PopupMessage::MSG({}, "", Lang::ERROR_MSG(int(Error::NotEnoughBalls)));
}

// A run ends when the player leaves the shop, e.g. by an invitation, also if a reply is still pending.
void RelayStationView::requestBall(void (RelayStationView::*answered)(const BallOpen&)) {
  BallOpen::Request(int(ballKind), whileAlive([this, answered](const BallOpen& reply) {
                      if (activeAndEnabled()) (this->*answered)(reply);
                    }));
}

void RelayStationView::firstBallCame(const BallOpen& reply) {
  if (!reply.IsSucceed()) return PopupReward::ClosePopup();
  setDirectionItem(reply);
  IgnoreClicks::ON(*this, blockedTime);
  start(presentBall());
}

void RelayStationView::setDirectionItem(const BallOpen& reply) {
  using Type = PopupReward::ResourceType;
  rewardHistory->AddResource(reply.addresourceData);
  setSuperballPiece();

  BallDirectionItemList = PopupReward::cards({{Type::Gold, {reply.r_gold}},
                                              {Type::Chip, {reply.r_chip_1, reply.r_chip_2}},
                                              {Type::Mod, {reply.r_mod_id_1, reply.r_mod_id_2}},
                                              {Type::Spray, {reply.r_spray_id}},
                                              {Type::Item, {reply.r_item_id_1, reply.r_item_id_2}},
                                              {Type::Skin, {reply.r_skin_id}},
                                              {Type::Hero, {reply.r_hero_id}}});
}

Sequence RelayStationView::presentBall() {
  showTopBar(false);
  DropItemPopupManager::hide();
  cancel(&RelayStationView::playEnter);
  BallContainer->setTrigger("Open");
  co_await seconds(leapTime);

  const auto isRare = [](const auto& card) { return PopupReward::isSpecialDirectionCheck(card.type, card.value); };
  if (ballKind == BallKind::Super)
    BallDirectingGroup->ShowSuperBall(std::ranges::any_of(BallDirectionItemList, isRare));
  else
    BallDirectingGroup->ShowNormalBall();
  SelectUIGroup->setActive(false);
  ShopGroup->setActive(false);
  co_await seconds(presentationTime);
  showCards(autoOpenCount > 1);
  if (TutorialManager::Instance()->isPause) TutorialManager::Instance()->goTutorialNext();
}

void RelayStationView::showCards(bool isCounting) {
  std::string ballText;
  if (isCounting)
    ballText = format("{0}/{1}", written(rewardHistory->addCount), written(autoOpenCount));
  else if (ballsHeld() > 0)
    ballText = written(ballsHeld());
  const auto done = [this] {
    rewardPopup = {};
    setCount(1);  // a reply that is still pending doesn't continue the run
    after(resetDelay, &RelayStationView::resetView);
    IgnoreClicks::ON(*this, closingTime);  // a double press would open an offer that isn't seen yet
  };
  const auto type = ballKind == BallKind::Super ? PopupReward::OpenType::ball_super : PopupReward::OpenType::ball;
  PopupReward::Action again;
  if (ballsHeld() > 0) again = whileAlive([this] { ReOpen(); });
  rewardPopup = PopupReward::OPEN({}, type, autoOpenCount > 1, ballText, BallDirectionItemList, whileAlive(done),
                                  std::move(again));
}

void RelayStationView::ReOpen() {
  if (ballsHeld() > 0) {
    requestBall(&RelayStationView::nextBallCame);
    // Above the shield that the request has raised, so that the player can stop the run meanwhile.
    if (rewardPopup) rewardPopup->object().toLastSibling();
    return;
  }
  PopupReward::ClosePopup();
  resetView();
}

void RelayStationView::nextBallCame(const BallOpen& reply) {
  if (!reply.IsSucceed()) {
    PopupReward::ClosePopup();
    return resetView();
  }
  setDirectionItem(reply);
  const bool isRunning = rewardPopup && rewardPopup->openState == PopupReward::OpenState::AutoOpen;
  if (isRunning && rewardHistory->addCount >= autoOpenCount) rewardPopup->AutoStop();
  showCards(isRunning);
}

void RelayStationView::resetView() {
  PopupAlarmManager::Instance()->Show(1, true);
  if (rewardHistory->addCount > 1) {
    BallOpenEffect->setActive(false);
    // The totals aren't reset yet, as a reply may still be pending.
    rewardHistory->Show(ballKind, [this] { BallOpenEffect->setActive(true); });
  } else {
    rewardHistory->reset();
  }
  SelectUIGroup->setActive(true);
  ShopGroup->setActive(true);
  BallDirectingGroup->Hide();
  showBallsHeld();
  setCount(1);
  BallDirectionItemList.clear();
  playSelection();
  showTopBar(true);
}

void RelayStationView::setSuperballPiece() {
  const int opened = UIDataManager::Instance()->SuperBallOpenCount;
  SuperballPiece->object().setActive(opened >= 5 && !HeroData::OWNS_ALL());
  SuperballPiece->setSprite(opened >= 20 ? SuperballPiece3 : opened >= 10 ? SuperballPiece2 : SuperballPiece1);
}
