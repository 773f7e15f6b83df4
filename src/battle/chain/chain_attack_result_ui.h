// Tells what each hero of a chain attack has done, on a card each.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/ui/theme.h"

class HeroData;

class ChainAttackResultUI : public engine::Component {
  COMPONENT(ChainAttackResultUI, engine::Component)

  void SetCount(int count);
  void SetFace(int index, const engine::SharedRef<HeroData>& heroData, int damage);
  // Each place half a second of real time behind the one before.
  void SetFaceDelay(int index, const engine::SharedRef<HeroData>& heroData, int damage);
  void SetDefaultSpeedAnimation();

  // By place. The frame's object is the card.
  std::vector<engine::Ref<engine::Image>> child, faceImage;
  std::vector<engine::Ref<engine::Text>> damageSort, damageText;
  std::vector<engine::ThemeColor> shelfColors;  // of the frames, by race from HISTORY on
  FIELDS(child, faceImage, damageSort, damageText, shelfColors)

 private:
  engine::Sequence PlaySetFaceDelay(int index, engine::SharedRef<HeroData> heroData, int damage);
};
