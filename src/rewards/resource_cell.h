// One thing that can be received, as a picture: an amount of some currency, or a mod, item, skin, hero, spray or
// banner.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/ui_define.h"
#include "data/records/record_types.h"

// The template "RewardPicture": as large as its rectangle is made.
class RewardPicture : public engine::Component {
  COMPONENT(RewardPicture, engine::Component)

  // Gives the name, in the colour of its rank. Amounts need no id.
  std::string SetData(RecordTypes::Kind kind, int id = 0);

  bool wholeFigures = false;  // heroes and skins from head to foot, not just their faces
  engine::Ref<engine::Image> Figure;
  FIELDS(wholeFigures, Figure)
};

UIDefine::RANK rankOfResource(RecordTypes::Kind kind, int id);  // NONE for what has no ranks
std::string effectsOfResource(RecordTypes::Kind kind, int id);  // of a mod or an item, a line each
// A hero or a skin from head to foot, where lists have only the face. None for anything else.
engine::Ref<engine::Sprite> figureOf(RecordTypes::Kind kind, int id);

// A small cell of a list, with the children "Border", "Image" and "NameAndCount", and perhaps a ModPanel.
std::string showResource(engine::SceneObject& cell, RecordTypes::Kind kind, int id);  // the picture; gives the name
void fillResourceCell(engine::SceneObject& cell, const RecordTypes::ItemInfo& item, std::string_view between = " ");
