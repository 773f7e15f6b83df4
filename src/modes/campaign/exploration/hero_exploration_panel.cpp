#include "modes/campaign/exploration/hero_exploration_panel.h"

#include <optional>

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_define.h"
#include "core/ui/zq_color.h"
#include "data/player/account_events.h"
#include "data/player/add_resource_data.h"
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "data/player/lineup_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "rewards/popup_reward.h"
#include "rules/exploration.h"

using namespace engine;

REGISTER(HeroExplorationPanel)

namespace {

constexpr std::array hoursByButton{exploration::nearHours, exploration::farHours};
constexpr std::array findsByButton{"HERO_WORK_EXPLORATION_NEAR_FINDS", "HERO_WORK_EXPLORATION_FAR_FINDS"};
constexpr float noticeDelay = 2;  // seconds

std::optional<int> slotOf(int hero) {
  for (int slot = 0; slot < HeroData::EXPLORATION_MAX; ++slot)
    if (HeroData::GET_EXPLORATION_HERO(slot) == hero) return slot;
  return {};
}

bool isBack(int slot) { return HeroData::GET_EXPLORATION_REMAIN_TIME(slot) < 0; }
void vacate(int slot) { HeroData::SET_EXPLORATION(slot, 0, "0", 0); }

PopupReward::Rewards cardsOf(const HeroExplorationEnd& reply) {
  using Kind = PopupReward::ResourceType;
  return PopupReward::cards(
      {{Kind::Chip, reply.r_chip}, {Kind::Mod, reply.r_mod}, {Kind::Item, reply.r_item}, {Kind::Spray, reply.r_spray}});
}

void welcomeHome(int hero, const HeroExplorationEnd& reply, const PopupReward::Rewards& cards) {
  AddResourceData found;
  found.AddChip(reply.r_chip).AddMod(reply.r_mod).AddItem(reply.r_item).AddSpray(reply.r_spray);
  UserData::Instance()->IncResouce(RecordTypes::Place::Exploration, found, format("{0},{1}", hero, int(cards.size())));
  UserRecord::Instance()->UpdateExplorationCount(HeroData::GET(hero)->UNIT_SCRIPT->race);
  PopupAlarmManager::Instance()->PushClickSchool();
  PopupAlarmManager::Instance()->Show(noticeDelay, true);
}

void showFinds(const PopupReward::Rewards& cards) {
  PopupReward::OPEN({}, PopupReward::OpenType::exploration, false, "", cards, {});
}

}  // namespace

void HeroExplorationPanel::SetData(int hero_id) {
  object().setActive(true);
  heroID = hero_id;
  const HeroData& hero = *HeroData::GET(heroID);
  HeroImage->setSprite(hero.UNIT_SCRIPT->GetHeroImage(hero.GetSkinID()));
  HeroName->setText(hero.GetName());
  CheckGold();
  SetOnExploration();
  object().get<CanvasGroup>()->touch = true;
  object().get<Animator>()->play("on");
}

void HeroExplorationPanel::CheckGold() const {
  for (std::size_t i = 0; i < hoursByButton.size(); ++i) {
    const int price = hoursByButton[i] * HeroExplorationStart::C_GOLD;
    const bool canPay = UserData::Instance()->Gold >= price;
    FindsTexts.at(i)->setText(format(Lang::MSG(findsByButton[i]), hoursByButton[i] * exploration::chips));
    PriceTexts.at(i)->setText(written(price));
    PriceTexts.at(i)->setColor(ZQColor::GetColor(canPay ? ZQColor::NORMAL : ZQColor::RED));
    ExplorationButtons.at(i)->setInteractable(canPay);
  }
}

void HeroExplorationPanel::SetDownPanel(EXPLORATION_PANEL_KIND kind) const {
  for (std::size_t i = 0; i < DownPanels.size(); ++i) DownPanels[i]->setActive(int(i) == kind);
}

void HeroExplorationPanel::SetOnExploration() {
  countdown.stop();
  if (const std::optional<int> slot = slotOf(heroID))
    countdown = start(CheckSeconds(*slot));
  else
    SetDownPanel(DEFAULT);
}

// Reads the real time in each step, because the game's clock stops while the device sleeps.
Sequence HeroExplorationPanel::CheckSeconds(int slot) {
  SetDownPanel(ON);
  while (!isBack(slot)) {
    const double left = HeroData::GET_EXPLORATION_REMAIN_TIME(slot);
    TimeText->setText(
        format(Lang::MSG("HERO_WORK_EXPLORATION_NOTICE"), UIDefine::COUNTDOWN_STRING(left, false, false)));
    co_await seconds(1);
  }
  SetDownPanel(REWARD);
  ReturnEvent();
}

void HeroExplorationPanel::OnClickStartButton(int distance) {
  if (LineupManager::Instance()->IsLineup(heroID)) {
    PopupMessage::MSG({}, "", Lang::MSG("HERO_WORK_EXPLORATION_LINEUP"));
    return;
  }
  selectedDistance = distance;
  QuestionText->setText(
      format(Lang::MSG("HERO_WORK_EXPLORATION_QUESTION"), PriceTexts.at(std::size_t(distance - 1))->text()));
  SetDownPanel(EXPLORATION_QUESTION);
}

void HeroExplorationPanel::OnClickStopButton() {
  if (!slotOf(heroID)) return;
  countdown.stop();
  SetDownPanel(CANCEL_QUESTION);
}

// If the hero has returned while the question was shown, the finds are kept.
void HeroExplorationPanel::OnClickStopOKButton() {
  const std::optional<int> slot = slotOf(heroID);
  if (!slot) return;
  isBack(*slot) ? SetOnExploration() : send(HeroExplorationStart::callBack);
}

void HeroExplorationPanel::send(int distance) {
  HeroExplorationStart::Request(heroID, distance, whileAlive([this, distance](const HeroExplorationStart& reply) {
                                  if (!reply.IsSucceed()) return;
                                  if (distance == HeroExplorationStart::callBack)
                                    vacate(reply.number - 1);
                                  else
                                    HeroData::SET_EXPLORATION(reply.number - 1, reply.exploration_hero,
                                                              reply.exploration_time, reply.exploration_hour);
                                  AccountEvents::heroChanged(*HeroData::GET(heroID));
                                  UpdateEvent(heroID);
                                }));
}

void HeroExplorationPanel::OnClickRewardButton() {
  const std::optional<int> slot = slotOf(heroID);
  if (!slot || !isBack(*slot)) return;
  HeroExplorationEnd::Request(*slot + 1, whileAlive([this, slot](const HeroExplorationEnd& reply) {
    if (!reply.IsSucceed()) return;
    const PopupReward::Rewards cards = cardsOf(reply);
    vacate(*slot);
    welcomeHome(heroID, reply, cards);
    showFinds(cards);
    AccountEvents::heroChanged(*HeroData::GET(heroID));
    UpdateEvent(heroID);
  }));
}
