// Shows what each hero of a chain attack has done, on one card per hero.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class HeroData;

class ChainAttackResultUI : public engine::Component {
  COMPONENT(ChainAttackResultUI, engine::Component)

  void SetCount(int count);
  void SetFace(int index, const engine::SharedRef<HeroData>& heroData, int damage);
  // Like SetFace, but each card appears half a second (real time) after the one before.
  void SetFaceDelay(int index, const engine::SharedRef<HeroData>& heroData, int damage);
  void SetDefaultSpeedAnimation();

  // By card. `child` has the cards' frames; the object of a frame is the whole card.
  std::vector<engine::Ref<engine::Image>> child, faceImage;
  std::vector<engine::Ref<engine::Text>> damageSort, damageText;
  FIELDS(child, faceImage, damageSort, damageText)

 private:
  engine::Sequence PlaySetFaceDelay(int index, engine::SharedRef<HeroData> heroData, int damage);
};
