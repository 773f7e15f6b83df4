#include "battle/chain/chain_stage.h"

#include "battle/chain/cinema_play.h"
#include "data/tables/stage_unit_script.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/view/camera.h"
#include "engine/view/things.h"

using namespace engine;

REGISTER(ChainStage)

namespace {

constexpr float shade = 0.55f;  // how far the sky between the rays is darkened

}  // namespace

void ChainStage::turnTo(const GameObject& hero) {
  const TableRow<StageUnitScript> unit = unitOfActor(hero);
  const auto shelf = std::size_t(std::max(unit ? int(unit->race) : 0, 0));
  for (const GameObject& page : pages) page->setActive(false);
  pages.at(shelf)->setActive(true);
  for (const Ref<Renderer>& ray : Rays->getAllInChildren<Renderer>()) ray->color = colors.at(shelf);
  object().parent()->getInChildren<Camera>()->sky = lerp(colors.at(shelf), Color::rgb(0x10151F), shade);
  leaf->get<Animator>()->rebind();

  destroy(heroShadow);
  const Ref<FigureRenderer> figure = hero ? hero->getInChildren<FigureRenderer>() : nullptr;
  if (!figure) return;
  // As a child of the hero, the shadow makes all the hero's moves.
  heroShadow = copy(shadow, hero);
  heroShadow->get<FigureRenderer>()->sprite = figure->sprite;
  heroShadow->setActive(true);
}
