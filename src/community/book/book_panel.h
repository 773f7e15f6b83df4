// A card with a hero's picture and texts. Pressing the picture shows the next skin, pressing the text box its next
// page.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "core/tables/table.h"

class BookChangeEffect;
class HeroSkill;
class StageUnitScript;

class BookPanel : public engine::Component {
  COMPONENT(BookPanel, engine::Component)

  void SetData(int unitId);

  void OnClickHeroImage();
  void OnClickInfoBox();
  OPERATIONS(OnClickHeroImage, OnClickInfoBox)

  engine::Ref<engine::Text> HeroName, InfoTitles, InfoValues, InfoDesc;
  engine::Ref<engine::Image> HeroImage, FloorImage;
  engine::Ref<BookChangeEffect> ChangeEffect;
  FIELDS(HeroName, InfoTitles, InfoValues, InfoDesc, HeroImage, FloorImage, ChangeEffect)

 private:
  static std::string skillDesc(const HeroSkill& skill, int rank);
  std::string featureText() const;
  std::string skillsText() const;

  TableRow<StageUnitScript> UnitScript;
  int infoStep = 0;
  int activeSkinID = 0;  // 0: default clothes
};
