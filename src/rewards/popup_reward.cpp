#include "rewards/popup_reward.h"

#include "core/assets/resources.h"
#include "core/base/mathfx.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup.h"
#include "core/ui/popup_panel.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rewards/resource_cell.h"

using namespace engine;

REGISTER(PopupReward)

namespace {

using Thing = RecordTypes::Kind;

// Durations in seconds.
constexpr float reOpenDelay = 0.6f;
constexpr float answerPatience = 10;  // wait for the next cards before the player may leave

// Icon by OpenType, and whether the popup shows `ballText` beside it.
constexpr struct {
  const char* icon;
  bool isCounted;
} openers[] = {{"etc/ball_normal", true},      {"etc/ball_super", true},       {"etc/box_gold", true},
               {"etc/icon_clan", false},       {"etc/icon_clan", false},       {"etc/icon_exploration", false},
               {"etc/icon_fellowship", false}, {"etc/ball_eventsuper", false}, {"etc/icon_event_fool", false}};

void label(const Button& button, const char* key) {
  button.object().find("Name")->get<Text>()->setText(Lang::MSG(key));
}

}  // namespace

bool PopupReward::isSpecialCheck(ResourceType type, int value) {
  if (value <= 0) return false;
  const UIDefine::RANK rank = rankOfResource(type, value);
  return type == Thing::Hero || rank == UIDefine::LEGENDARY || (type == Thing::Mod && rank == UIDefine::SUPER);
}

bool PopupReward::isSpecialDirectionCheck(ResourceType type, int value) {
  if (!isSpecialCheck(type, value) || type == Thing::Spray) return false;
  return type != Thing::Mod || rankOfResource(type, value) == UIDefine::SUPER;
}

// ---- Opening

Ref<PopupReward> PopupReward::OPEN(const GameObject& parent, OpenType openType, bool isAuto,
                                   const std::string& ballText, const Rewards& itemList, Action resultAction,
                                   Action reOpenAction) {
  if (itemList.size() != 1 && itemList.size() != 3) {
    ClosePopup();
    if (resultAction) resultAction();  // the caller waits for it
    return {};
  }
  if (!popupPanel) popupPanel = PopupPanel::Make<PopupReward>("PopupReward");
  PopupReward& popup = *popupPanel;
  if (popup.openState == OpenState::None) popup.openState = isAuto ? OpenState::AutoOpen : OpenState::NormalOpen;
  popup.resultFunc = std::move(resultAction);
  popup.reOpenFunc = std::move(reOpenAction);
  if (parent || !popup.object().parent()) PopupPanel::Place(popup.object(), parent);
  popup.object().setActive(true);
  popup.setReopen(openType, ballText);
  popup.deal(itemList);
  return popupPanel;
}

Ref<PopupReward> PopupReward::OPEN(const GameObject& parent, OpenType openType, bool isAuto,
                                   const std::string& ballText, ResourceType type, int value, Action resultAction,
                                   Action reOpenAction) {
  return OPEN(parent, openType, isAuto, ballText, {PopupRewardItem::GET_REWARD(type, value)}, std::move(resultAction),
              std::move(reOpenAction));
}

void PopupReward::setReopen(OpenType openType, const std::string& ballText) {
  // Opening again spends a ball at once.
  const bool isBall = openType == OpenType::ball || openType == OpenType::ball_super;
  ReOpen->setStyle(isBall && reOpenFunc ? "spend" : "next");
  remainCountText->setText(ballText);
  openTypeImage->object().setActive(reOpenFunc || !isBall);
  if (std::size_t(openType) >= std::size(openers)) return;
  openTypeImage->setSprite(Resources::Load<Sprite>(openers[int(openType)].icon));
  remainCountText->object().setActive(openers[int(openType)].isCounted && !ballText.empty());
}

void PopupReward::deal(const Rewards& entries) {
  const bool isSingle = entries.size() == 1;
  RewardItem->setActive(isSingle);
  RewardItem3->setActive(!isSingle);
  const GameObject group = isSingle ? RewardItem : RewardItem3;
  group->get<PopupRewardEvent>()->setCri(entries);
  rewardItem = group->getAllInChildren<PopupRewardItem>();
  for (std::size_t i = 0; i < entries.size(); ++i) rewardItem.at(i)->SetSecret(entries[i]);

  itemGroupAnimator = group->get<Animator>();
  itemGroupAnimator->play("Open");
  reopenAnimator->play(isSingle ? "ReOpen1" : "ReOpen3");
  backButtonEnabled = isAnswerLate = false;
  cancel(&PopupReward::allowLeaving);
  showButtons();
  revealing.stop();
  revealing = start(waitAimationEnd());
}

Sequence PopupReward::waitAimationEnd() {
  co_await until([this] { return reopenAnimator->normalizedTime() >= 1; });
  for (const Ref<PopupRewardItem>& card : rewardItem) co_await card->StartSecretEffect();
  enabledBackButton();
  if (openState == OpenState::AutoOpen) OnClickReOpen();
}

// ---- Buttons

void PopupReward::showButtons() {
  const bool isRunning = openState == OpenState::AutoOpen;
  ReOpen->setInteractable(backButtonEnabled);
  label(*ReOpen, reOpenFunc ? "REWARD_OPEN_AGAIN" : "Ok");
  Leave->object().setActive(bool(reOpenFunc));
  Leave->setInteractable(backButtonEnabled || isRunning || isAnswerLate);
  label(*Leave, isRunning ? "REWARD_OPEN_STOP" : "REWARD_OPEN_DONE");
}

void PopupReward::enabledBackButton() {
  backButtonEnabled = true;
  showButtons();
}

void PopupReward::AutoStop() {
  openState = OpenState::NormalOpen;
  showButtons();
}

// Folds the cards away and requests the next ones; without a reOpenFunc, closes the popup.
void PopupReward::OnClickReOpen() {
  if (isDone || !std::exchange(backButtonEnabled, false)) return;
  showButtons();
  if (openState == OpenState::NormalOpen) {
    ReOpenEffect->setActive(true);
    SoundManager::instance()->PlayUISound(SoundManager::ball_screen_out);
  }
  if (reOpenFunc) return closeForReOpening();
  close();
}

void PopupReward::OnClick() {
  if (!isAnswerLate && (!backButtonEnabled || openState == OpenState::AutoOpen)) return AutoStop();
  if (!isDone) close();
}

// ---- Closing

void PopupReward::closeForReOpening() {
  itemGroupAnimator->play("Close");
  reopenAnimator->play("ReOpenClose");
  after(reOpenDelay, [this] {
    ReOpenEffect->setActive(false);
    const Action again = reOpenFunc;  // a copy, as the action may replace reOpenFunc
    if (again) again();
  });
  after(answerPatience, &PopupReward::allowLeaving);
}

void PopupReward::allowLeaving() {
  isAnswerLate = true;
  showButtons();
}

// While the popup folds away, presses and the back key already go to what lies behind it.
void PopupReward::close() {
  isDone = true;
  popupPanel = {};
  object().get<CanvasGroup>()->touch = false;
  object().get<Popup>()->setEnabled(false);
  itemGroupAnimator->play("Close");
  reopenAnimator->play("Close");
  SoundManager::instance()->PlayUISound(SoundManager::reward_out);
  if (resultFunc) resultFunc();
}

PopupReward::Rewards PopupReward::cards(const std::vector<std::pair<ResourceType, std::vector<int>>>& contents) {
  Rewards cards;
  for (const auto& [type, values] : contents)
    for (const int value : values)
      if (value > 0) cards.push_back(PopupRewardItem::GET_REWARD(type, value));
  Mathfx::Shuffle(cards);
  return cards;
}

void PopupReward::ClosePopup() {
  if (popupPanel) PopupPanel::Remove(popupPanel->object());
}

void PopupReward::remove() { PopupPanel::Remove(object()); }
