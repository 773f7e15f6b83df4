// Shows what a combination has made: a mod or an item with its effect, or a hero's card.
#pragma once

#include "core/base/game_object.h"
#include "heroes/inventory/piece.h"

class HeroMarks;
class RewardPicture;
class StageUnitScript;

class CombinationResult : public engine::Component {
  COMPONENT(CombinationResult, engine::Component)

  void SetData(const Piece& made);

  GameObject ResultCombinationDesc, ResultHero;
  engine::Ref<RewardPicture> ResultPicture;
  engine::Ref<engine::Image> ResultHeroFloor, ResultHeroImage;
  engine::Ref<engine::Text> ResultName, ResultDesc, ResultHeroName, ResultHeroRace, ResultHeroTitles, ResultHeroStatus;
  engine::Ref<HeroMarks> ResultHeroMarks;
  FIELDS(ResultCombinationDesc, ResultHero, ResultPicture, ResultHeroFloor, ResultHeroImage, ResultName, ResultDesc,
         ResultHeroName, ResultHeroRace, ResultHeroTitles, ResultHeroStatus, ResultHeroMarks)

 private:
  void showHero(const StageUnitScript& unit);
};
