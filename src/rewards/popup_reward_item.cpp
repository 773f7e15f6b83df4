// The cards of the reward popup.
#include "core/assets/resources.h"
#include "core/sound/sound_manager.h"
#include "core/tables/written.h"
#include "core/ui/zq_color.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rewards/popup_reward.h"
#include "rewards/resource_cell.h"

using namespace engine;

REGISTER(PopupRewardItem)
REGISTER(PopupRewardEvent)

namespace {

using Thing = RecordTypes::Kind;

// Seconds of the slow reveal: before the card is shown, until the effect ends, and after that.
constexpr float suspense = 1.8f, afterglow = 0.2f, applause = 0.5f;

Ref<Sprite> cardPicture(bool isGolden) {
  return Resources::Load<Sprite>(isGolden ? "etc/gold_itembox" : "etc/normal_itembox");
}

SoundManager::UISound getSoundName(const PopupRewardItem::Reward& card) {
  switch (card.type) {
    case Thing::Gold: return SoundManager::reward_gold;
    case Thing::Chip: return SoundManager::reward_chip;
    case Thing::Skin:
    case Thing::Hero: return card.isSpecial ? SoundManager::reward_hero_cri : SoundManager::reward_hero;
    case Thing::Spray: return card.isSpecial ? SoundManager::reward_spray_cri : SoundManager::reward_spray;
    default: return card.isSpecial ? SoundManager::reward_item_cri : SoundManager::reward_item;
  }
}

}  // namespace

PopupRewardItem::Reward PopupRewardItem::GET_REWARD(Thing type, int value) {
  return {PopupReward::isSpecialCheck(type, value), type, value};
}

void PopupRewardItem::SetData(const Reward& entry) {
  SecretText->setActive(false);
  Back->setSprite(cardPicture(entry.isSpecial));
  Item->object().setActive(true);
  const std::string name = Item->SetData(entry.type, entry.value);
  Value->setColor(ZQColor::GetColor(ZQColor::NORMAL));
  Value->setText(RecordTypes::isAmount(entry.type) ? written(entry.value) : name);
}

void PopupRewardItem::SetSecret(const Reward& entry) {
  reward = entry;
  isSpecialDirection = PopupReward::isSpecialDirectionCheck(entry.type, entry.value);
  SecretEffect->setActive(false);
  if (!isSpecialDirection) return SetData(entry);
  SecretText->setActive(true);
  Back->setSprite(cardPicture(true));
  Item->object().setActive(false);
  Value->setColor(ZQColor::GetColor(ZQColor::YELLOW));
  Value->setText("?");
}

Sequence PopupRewardItem::StartSecretEffect() {
  if (!isSpecialDirection) co_return;
  SecretEffect->setActive(true);
  object().get<Animator>()->play("Secret");
  SoundManager::instance()->PlayUISound(SoundManager::reward_special);
  co_await seconds(suspense);
  SetData(reward);
  const GameObject burst = object().find("Burst");
  burst->setActive(false);
  burst->setActive(true);
  co_await seconds(afterglow);
  SecretEffect->setActive(false);
  co_await seconds(applause);
}

void PopupRewardEvent::playParticle(int index) {
  const auto card = std::size_t(index);
  if (card >= rewardItems.size() || card >= particleObjects.size()) return;
  SoundManager::instance()->PlayUISound(getSoundName(rewardItems[card]));
  particleObjects[card]->setActive(false);
  particleObjects[card]->setActive(true);
}
