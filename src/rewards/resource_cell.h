// Pictures of things that can be received: an amount of some currency, or a mod, item, skin, hero, spray or banner.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/ui_define.h"
#include "data/records/record_types.h"

// Shows one thing, scaled to the size of its rectangle. Template "RewardPicture".
class RewardPicture : public engine::Component {
  COMPONENT(RewardPicture, engine::Component)

  // Returns the thing's name; those of mods, items and skins have the colour of their rank. Amounts need no id.
  std::string SetData(RecordTypes::Kind kind, int id = 0);

  bool wholeFigures = false;  // show heroes and skins from head to foot, not just their faces
  engine::Ref<engine::Image> Figure;
  FIELDS(wholeFigures, Figure)
};

UIDefine::RANK rankOfResource(RecordTypes::Kind kind, int id);  // NONE also for kinds without ranks
// Returns the effects of a mod or an item, one per line; empty for other kinds.
std::string effectsOfResource(RecordTypes::Kind kind, int id);
// Returns the picture of a hero or skin from head to foot; nullptr for other kinds.
engine::Ref<engine::Sprite> figureOf(RecordTypes::Kind kind, int id);

// Fill a small cell of a list, which has the children "Border", "Image" and "NameAndCount", and perhaps a ModPanel.
// showResource fills in only the picture, and returns the name.
std::string showResource(engine::SceneObject& cell, RecordTypes::Kind kind, int id);
void fillResourceCell(engine::SceneObject& cell, const RecordTypes::ItemInfo& item, std::string_view between = " ");
