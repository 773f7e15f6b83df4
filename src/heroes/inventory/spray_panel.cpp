#include "heroes/inventory/spray_panel.h"

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "data/player/user_data.h"
#include "data/records/record_manager.h"
#include "data/tables/spray_script.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/panel.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(SprayPanel)

namespace {

// Positions for a cell without a count.
constexpr Vec2 swatchAlone{0, -12};
constexpr Vec2 iconAlone{-9, 9};

}  // namespace

void SprayPanel::SetData(TableRow<SprayScript> spray, bool hide_panel) {
  script = std::move(spray);
  swatch->setSprite(script ? ColorToColor : ColorToOriginal);
  swatch->setColor(script ? script->NewColor : Color{1, 1, 1, 1});
  Icon->setSprite(script ? script->GetRankIcon() : Resources::Load<Sprite>("etc/icon_spray"));
  if (script && hide_panel) return showAsPicture();
  initLock(ID());
  SetCount();
}

void SprayPanel::showAsPicture() {
  object().get<Panel>()->setEnabled(false);
  object().get<Button>()->setEnabled(false);
  swatch->rectangle().setAnchoredPosition(swatchAlone);
  Icon->rectangle().setAnchoredPosition(iconAlone);
  showPadlock(false);
}

void SprayPanel::SetCount() {
  int count = 0;
  UserData::Instance()->GetSprayCount(ID(), count);
  Count->setText(script ? UIDefine::TEXT_WITH_COUNT("", count) : "--");
}

int SprayPanel::ID() const { return script ? script->ID : 0; }
std::string SprayPanel::Name() const { return script ? script->GetColorNameWithRankColor() : Lang::MSG("SPRAY_CLEAR"); }

// A lock protects against splitting, which is possible for normal and rare sprays only.
bool SprayPanel::canBeLocked() const { return script && script->Rank <= UIDefine::RARE; }

void SprayPanel::initLock(int spray_id) {
  isLock = canBeLocked() && RecordManager::Instance()->IsLockItem(RecordManager::Kind::Spray, spray_id);
  showPadlock(canBeLocked());
}

void SprayPanel::ChangeLock() {
  if (!canBeLocked()) return;
  isLock = !isLock;
  showPadlock(true);
  RecordManager::Instance()->SetLock(RecordManager::Kind::Spray, ID(), isLock);
}

void SprayPanel::showPadlock(bool shown) {
  Unlock->setActive(shown && !isLock);
  Lock->setActive(shown && isLock);
}

void SprayPanel::OnClick() {
  Selected();
  if (const std::function<void()> action = clickAction) action();  // a copy, as the action may set another one
}

void SprayPanel::Selected() { Border->setActive(true); }
void SprayPanel::Deselected() { Border->setActive(false); }
