#include "heroes/hero_face.h"

#include "core/ui/face_sprite.h"
#include "data/player/hero_data.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

using namespace engine;

REGISTER(HeroFace)

namespace {

constexpr Color notOwned{0.24f, 0.24f, 0.24f, 1};

}  // namespace

Ref<Sprite> HeroFace::GET_FACE_SPRITE(const std::string& key) { return faceSprite(key); }

std::string HeroFace::keyOf(int unit, int skin) {
  const TableRow<StageUnitScript> row = StageUnitScript::GET(unit);
  return !row ? "" : skin > 0 ? format("{0}_{1}", row->prefab, skin) : row->prefab;
}

void HeroFace::SetData(Unit::RACE race, const std::string& key) {
  object().get<Image>()->setSprite(Resources::Load<Sprite>("race/race_" + std::to_string(int(race))));
  Face->object().setActive(true);
  Face->setSprite(GET_FACE_SPRITE(key));
}

void HeroFace::SetData(SharedRef<HeroData> hero_data) {
  hero = std::move(hero_data);
  SetData(hero->UNIT_SCRIPT->race, hero->GetFace());
}

void HeroFace::RefeshHeroData() {
  SetData(hero);
  Work->setActive(hero->IsWork() && !hero->IsWorkEnd());
  WorkReward->setActive(hero->IsWorkEnd());
}

void HeroFace::SetClickAction(std::function<void()> action) {
  clickAction = std::move(action);
  object().get<Button>()->setEnabled(bool(clickAction));
}

void HeroFace::OnClick() {
  Selected();
  if (const std::function<void()> action = clickAction) action();  // a copy, as the action may set another one
}

void HeroFace::Selected() { Border->setActive(true); }
void HeroFace::Deselected() { Border->setActive(false); }

void HeroFace::ShowWithNormal() { Face->setColor({1, 1, 1, 1}); }
void HeroFace::ShowWithTransparent() { Face->setColor(notOwned); }
