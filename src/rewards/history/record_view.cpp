#include "rewards/history/record_view.h"

#include <algorithm>

#include "core/tables/written.h"
#include "data/records/record_manager.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "rewards/resource_cell.h"

using namespace engine;

REGISTER(RecordView)
REGISTER(Record)

void RecordView::onCreated() { scroll = object().findByName("Scroll View")->get<List>(); }

// Shows the page at once, and its list, which can be long, a moment later.
void RecordView::onEnabled() { after(0.1f, &RecordView::fill); }

void RecordView::fill() {
  std::vector<RecordTypes::GetInfo> all = RecordManager::Instance()->GetAllList();
  std::ranges::reverse(all);
  NoRecord->setActive(all.empty());
  scroll->setRows<Record>(std::move(all));
  scroll->setVertical(1);
}

void Record::SetData(const RecordTypes::GetInfo& getinfo) {
  PlaceIcon->setSprite(GET_PLACE_SPRITE(getinfo.place));
  Title->setText(GET_PLACE_TITLE(getinfo.place, getinfo.data));
  TitleDesc->setText(GET_PLACE_DESC(getinfo.place, getinfo.data));

  const Date date = getinfo.getDate();
  GetTime->setText(date == Date() ? "" : dayAndTime(date));

  for (int i = ResourcesGroup->childCount() - 1; i > 0; --i) destroy(ResourcesGroup->child(i));
  for (std::size_t i = 0; i < std::min(getinfo.itemInfo.size(), ITEM_MAX_COUNT); ++i) {
    const GameObject cell = copy(Resource, ResourcesGroup);
    fillResourceCell(*cell, getinfo.itemInfo[i]);
    cell->setActive(true);
  }
}
