#include "lobby/alarms/popup_panel_alarm.h"

#include "core/tables/written.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rewards/resource_cell.h"

using namespace engine;

REGISTER(PopupPanelAlarm)

namespace {

constexpr Vec2 figureSize{120, 180};

}  // namespace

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
  nameAndCountText->setText(RecordTypes::isAmount(thing) ? " x " + written(data) : name);

  const Ref<Sprite> figure = figureOf(thing, data);
  if (!figure) return;
  const Ref<Image> image = Reward->findByName("Image")->get<Image>();
  image->setSprite(figure);
  image->rectangle().setSize(figureSize);
  image->object().parent()->rectangle()->setSize(figureSize);
}

void PopupPanelAlarm::clickYes() {
  if (Answer() && YesFunc) YesFunc();
}
