// What the player received, as the mailbox lists it: the newest first, a row for each time.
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
  GameObject ResourcesGroup, Resource;  // the second is the template of the cells in the first
  FIELDS(PlaceIcon, Title, TitleDesc, GetTime, ResourcesGroup, Resource)

  static constexpr std::size_t ITEM_MAX_COUNT = 3;
  void SetData(const RecordTypes::GetInfo& getinfo);

  // How a place is shown, here and in the mail.
  static engine::Ref<engine::Sprite> GET_PLACE_SPRITE(RecordTypes::Place place);
  static std::string GET_PLACE_TITLE(RecordTypes::Place place, const std::string& data);
  static std::string GET_PLACE_DESC(RecordTypes::Place place, const std::string& data);
};
