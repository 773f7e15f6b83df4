// The April fool's page of the event popup, and the button of its box, which is a part of the lobby's template.
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "events/event_popup_manager.h"
#include "events/event_record.h"
#include "events/event_requests.h"
#include "rewards/popup_reward.h"

using namespace engine;

namespace {

enum Target { progressText, giftButton };

bool isGiftEarned() { return EventRecord::Instance()->GetAprilFoolEventLuluCount() >= EventFoolsDay::battlesForGift; }

PopupReward::Rewards getDirectionItem(const EventFoolsDayBox& box) {
  using Type = PopupReward::ResourceType;
  return PopupReward::cards({{Type::Gold, {box.r_gold_1, box.r_gold_2, box.r_gold_3}},
                             {Type::Chip, {box.r_chip_1, box.r_chip_2, box.r_chip_3}},
                             {Type::Spray, {box.r_spray_id_1, box.r_spray_id_2, box.r_spray_id_3}},
                             {Type::Mod, {box.r_mod_id_1, box.r_mod_id_2, box.r_mod_id_3}},
                             {Type::Item, {box.r_item_id_1, box.r_item_id_2, box.r_item_id_3}}});
}

// Counts down to the next box, and opens it.
struct AprilFoolButton : Component {
  LOCAL_COMPONENT(AprilFoolButton, Component)

  void onEnabled() override { start(CoUpdateTime()); }

  Sequence CoUpdateTime() {
    for (;; co_await realSeconds(1)) showTime();
  }

  void showTime() {
    totalSecond = toSeconds(EventRecord::Instance()->GetEventFoolDayTimeBox() - Date::localNow());
    const auto left = std::int64_t(totalSecond);
    object().getInChildren<Text>()->setText(
        totalSecond < 0 ? Lang::MSG("OPEN_EVENT_APRIL_BUTTON")
                        : format("{0:00}:{1:00}:{2:00}", left / 3600 % 24, left / 60 % 60, left % 60));
  }

  void OnClick() {
    if (totalSecond > 0) return;
    EventFoolsDayBox::Request(whileAlive([this](const EventFoolsDayBox& reply) {
      if (!reply.IsSucceed()) return;
      showTime();
      PopupReward::OPEN({}, PopupReward::OpenType::AprilFool, false, "", getDirectionItem(reply), {});
    }));
  }
  OPERATIONS(OnClick)

  double totalSecond = 0;  // seconds until the box opens
};

}  // namespace

void EventPopupManager::OnInitActionAprilFool(const CommonEventManager::Targets& list) {
  list.at(progressText)
      ->get<Text>()
      ->setText(format(Lang::MSG("OPEN_EVENT_APRIL_FOOL_DESC_13"),
                       EventRecord::Instance()->GetAprilFoolEventLuluCount(), EventFoolsDay::battlesForGift));
  list.at(giftButton)->get<Button>()->setInteractable(isGiftEarned());
}

void EventPopupManager::OnClickActionAprilFool(const CommonEventManager::Targets& list) {
  if (!isGiftEarned() || EventRecord::Instance()->GetEventFoolLulu()) return;
  PopupMessage::QUESTION({}, "", Lang::MSG("OPEN_EVENT_APRIL_FOOL_MSG"), "", true, [list] {
    EventFoolsDayLulu::Request([list](const EventFoolsDayLulu& reply) {
      if (!reply.IsSucceed()) return;
      OnInitActionAprilFool(list);
      EventRecord::PopupRewardMessage();
    });
  });
}
