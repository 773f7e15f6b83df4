#include "lobby/popup_panel_alarm.h"

#include "data/resource_cell.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(PopupPanelAlarm)

Ref<PopupPanelAlarm> PopupPanelAlarm::SHOW(const GameObject& parent, const std::string& title, const std::string& desc,
                                           KIND kind, int data, bool modal, float delaytime, Action action) {
  const Ref<PopupPanelAlarm> box = Make<PopupPanelAlarm>("PopupPanelAlarm");
  box->TitleText->setText(title);
  box->DescText->setText(desc);
  box->showReward(kind, data);
  box->YesFunc = std::move(action);
  const auto open = [box, parent, modal] { box->Open(parent, modal, [box] { box->clickClose(); }); };
  if (delaytime > 0)
    box->after(delaytime, open);
  else
    open();
  return box;
}

void PopupPanelAlarm::showReward(KIND kind, int data) {
  using Thing = RecordTypes::Kind;
  static constexpr Thing things[] = {Thing::Gold,  Thing::Chip, Thing::BallSuper, Thing::Mod,       Thing::Item,
                                     Thing::Spray, Thing::Hero, Thing::Skin,      Thing::BallSuper, Thing::Banner};
  Reward->setActive(kind != KIND::banner);
  const Thing thing = things[int(kind)];
  const std::string name = showResource(*Reward, thing, data);
  nameAndCountText->setText(RecordTypes::isAmount(thing) ? " x " + std::to_string(data) : name);
}

void PopupPanelAlarm::clickYes() {
  if (Answer() && YesFunc) YesFunc();
}
