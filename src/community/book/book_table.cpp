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

constexpr float requestDelay = 0.1f;  // seconds

void light(Text& title, bool isLit) { title.setColor(ZQColor::GetColor(isLit ? ZQColor::YELLOW : ZQColor::NORMAL)); }

}  // namespace

void BookTable::playTouch() { SoundManager::instance()->PlayUISound(SoundManager::button_touch); }

void BookTable::showCategory(Category category) {
  nowCategory = category == Category::Lineup ? category : Category::Hero;
  nowSort = 0;
  Categories->select(int(nowCategory));
  setSubjectColor();
  cancel(&BookTable::requestNow);
  after(requestDelay, &BookTable::requestNow);
}

void BookTable::sortBy(int sort) {
  if (sort == nowSort) return;
  playTouch();
  nowSort = sort;
  setSubjectColor();
  requestNow();
}

void BookTable::requestNow() { requestData(); }

void BookTable::setSubjectColor() {
  light(*CategoryHero, !isOfLineups());
  light(*CategoryLineup, isOfLineups());
  for (int sort = 0; const Ref<Text>& title : isOfLineups() ? LineupSubject : HeroSubject) {
    light(*title, sort == nowSort);
    title->object().find("Arrow")->setActive(sort++ == nowSort);
  }
}

List& BookTable::listFor(std::size_t rows) {
  NotEnoughData->setActive(rows == 0);
  List& list = isOfLineups() ? *LineupScrollRect : *HeroScrollRect;
  list.setVertical(1);
  return list;
}
