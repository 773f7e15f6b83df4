#include "heroes/hero/hero_3d_viewer.h"

#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(Hero3DViewer)

void Hero3DViewer::SetData(std::shared_ptr<HeroData> hero) {
  if (hero) LastUpdateHeroData = std::move(hero);
  if (!LastUpdateHeroData) return;
  const HeroData& shown = *LastUpdateHeroData;
  const StageUnitScript& unit = *shown.UNIT_SCRIPT;
  Figure->setSprite(unit.GetHeroImage(shown.GetSkinID()));
  Figure->object().get<Animator>()->play("on");
  Floor->setSprite(unit.GetFloorImage());
  Name->setText(shown.GetName());
  Role->setText(
      format("{0} · {1} · {2}", Lang::MSG(nameOf(unit.race)), unit.GetFeatureString(), unit.GetAtkTypeString()));
  Strength->setText(format(Lang::MSG("LINEUP_HERO_STRENGTH"), shown.Rank, shown.Power));
}
