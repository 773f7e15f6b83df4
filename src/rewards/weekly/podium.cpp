#include "rewards/weekly/podium.h"

#include "core/tables/lang.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/user_banner.h"

using namespace engine;

REGISTER(Podium)

std::string placeText(int place) {
  constexpr const char* medals[] = {"#FFD002FF", "#F5F6F7FF", "#A36724FF"};
  if (place < 1 || place > int(std::size(medals))) return format(Lang::MSG("LEAGUE_RANK"), place);
  return format("<color={0}>TOP.{1}</color>", medals[place - 1], place);
}

void Podium::showLineup(const std::vector<int>& heroes, const std::vector<int>& skins, const std::string& score) {
  for (std::size_t slot = 0; slot < Heroes.size(); ++slot) {
    const TableRow<StageUnitScript> unit = slot < heroes.size() ? StageUnitScript::GET(heroes[slot]) : nullptr;
    Heroes[slot]->object().setActive(bool(unit));
    if (!unit) continue;
    const Ref<Sprite> dressed = unit->GetHeroImage(slot < skins.size() ? skins[slot] : 0);
    Heroes[slot]->setSprite(dressed ? dressed : unit->GetHeroImage(0));
  }
  PointText->setText(score);
  PlatformAnimator->setTrigger("Hero");
}

void Podium::clear() {
  Banner->object().setActive(false);
  showLineup({}, {}, "");
}
