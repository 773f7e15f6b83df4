// Page of the mailbox that lists what the player has received, the newest first.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "data/records/record_types.h"
#include "engine/data/pictures.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"

class RecordView : public engine::Component {
  COMPONENT(RecordView, engine::Component)

  engine::Ref<engine::List> scroll;
  GameObject NoRecord;
  FIELDS(NoRecord)

  void onCreated() override;
  void onEnabled() override;

 private:
  void fill();
};

class Record : public engine::Component {
  COMPONENT(Record, engine::Component)

  engine::Ref<engine::Image> PlaceIcon;
  engine::Ref<engine::Text> Title, TitleDesc, GetTime;
  GameObject ResourcesGroup, Resource;  // Resource is the template of the cells in ResourcesGroup
  FIELDS(PlaceIcon, Title, TitleDesc, GetTime, ResourcesGroup, Resource)

  static constexpr std::size_t ITEM_MAX_COUNT = 3;
  void SetData(const RecordTypes::GetInfo& getinfo);

  // Icon, title and description of a place; the mail shows them, too.
  static engine::Ref<engine::Sprite> GET_PLACE_SPRITE(RecordTypes::Place place);
  static std::string GET_PLACE_TITLE(RecordTypes::Place place, const std::string& data);
  static std::string GET_PLACE_DESC(RecordTypes::Place place, const std::string& data);
};
