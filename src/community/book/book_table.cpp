#include "community/book/book_table.h"

#include "core/sound/sound_manager.h"
#include "core/ui/tab_bar.h"
#include "core/ui/zq_color.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"

using namespace engine;
using Category = BookStatistics::Category;

REGISTER(BookTable)

namespace {

void light(Text& title, bool isLit) { title.setColor(ZQColor::GetColor(isLit ? ZQColor::YELLOW : ZQColor::NORMAL)); }

}  // namespace

void BookTable::playTouch() { SoundManager::instance()->PlayUISound(SoundManager::button_touch); }

void BookTable::showCategory(Category category) {
  Query next = now;
  next.isOfLineups = category == Category::Lineup;
  next.sort = 0;
  requestData(next);
}

void BookTable::sortBy(int sort) {
  if (sort == now.sort) return;
  playTouch();
  Query next = now;
  next.sort = sort;
  requestData(next);
}

void BookTable::showTitles() {
  Categories->select(now.isOfLineups);
  setSubjectColor();
}

void BookTable::setSubjectColor() {
  light(*CategoryHero, !now.isOfLineups);
  light(*CategoryLineup, now.isOfLineups);
  for (int sort = 0; const Ref<Text>& title : now.isOfLineups ? LineupSubject : HeroSubject) {
    light(*title, sort == now.sort);
    title->object().find("Arrow")->setActive(sort++ == now.sort);
  }
}

List& BookTable::listFor(std::size_t rows) {
  NotEnoughData->setActive(rows == 0);
  List& list = now.isOfLineups ? *LineupScrollRect : *HeroScrollRect;
  list.setVertical(1);
  return list;
}
