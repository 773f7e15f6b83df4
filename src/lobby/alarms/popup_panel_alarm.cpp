#include "lobby/alarms/popup_panel_alarm.h"

#include "data/tables/skin_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rewards/resource_cell.h"

using namespace engine;

REGISTER(PopupPanelAlarm)

namespace {

constexpr Vec2 figureSize{120, 180};

// Heroes and their skins are shown whole, where lists have only their faces.
Ref<Sprite> figureOf(PopupPanelAlarm::KIND kind, int id) {
  using KIND = PopupPanelAlarm::KIND;
  const TableRow<SkinScript> skin = kind == KIND::skin ? SkinScript::GET(id) : nullptr;
  if (kind != KIND::hero && !skin) return {};
  const TableRow<StageUnitScript> hero = StageUnitScript::GET(skin ? skin->HeroID : id);
  return hero ? hero->GetHeroImage(skin ? id : 0) : nullptr;
}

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
  nameAndCountText->setText(RecordTypes::isAmount(thing) ? " x " + std::to_string(data) : name);

  const Ref<Sprite> figure = figureOf(kind, data);
  if (!figure) return;
  const Ref<Image> image = Reward->findByName("Image")->get<Image>();
  image->setSprite(figure);
  image->rectangle().setSize(figureSize);
  image->object().parent()->rectangle()->setSize(figureSize);
}

void PopupPanelAlarm::clickYes() {
  if (Answer() && YesFunc) YesFunc();
}
