#include "community/book/book_view.h"

#include "community/book/book_builds.h"
#include "community/book/book_hero_info_view.h"
#include "community/book/book_rows.h"
#include "core/ui/tab_bar.h"
#include "core/ui/ui_view.h"
#include "data/player/hero_data.h"
#include "engine/data/json.h"
#include "engine/scene/world.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "lobby/top_panel.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using Division = BookAnalyticsView::Kind;
using Category = BookAnalyticsView::Category;

REGISTER(BookView)

std::string BookView::BuildInitData(Division kind, Category category, int category1, int category2) {
  return toJson(InitData{kind, category, category1, category2}, {.names = true});
}

std::string BookView::BuildInitData(int heroId, bool showCommentView, int skinid) {
  return toJson(InitData{.heroId = heroId, .skinId = skinid, .showCommentView = showCommentView}, {.names = true});
}

std::string BookView::BuildInitData(int lineup1, int lineup2, int lineup3, int lineup4, int lineup5) {
  return toJson(InitData{.category = Category::Lineup,
                         .lineup1 = lineup1,
                         .lineup2 = lineup2,
                         .lineup3 = lineup3,
                         .lineup4 = lineup4,
                         .lineup5 = lineup5},
                {.names = true});
}

void BookView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
  listen(BookAnalyticsHero::OnClickAction, &BookView::OnClickHeroList);
  listen(BookAnalyticsLineup::OnClickAction, &BookView::OnClickLineupList);
  listen(BookMyHeroComment::OnClickAction, &BookView::OnClickMyHeroComment);
  listen(BookMyLineupComment::OnClickAction, &BookView::OnClickMyLineupComment);
  listen(AnanlyticsView->came, &BookView::show);
  listen(MyView->came, &BookView::show);
  listen(HeroInfoView->came, &BookView::hideList);
  for (const SharedRef<HeroData>& hero : HeroData::GET_HERO_DATAS()) {
    const Unit::RACE race = hero->UNIT_SCRIPT->race;
    if (race == Unit::RACE::HISTORY) AddFaceList(HistoryContent, hero->ID());
    if (race == Unit::RACE::MYTHOLOGY) AddFaceList(MythlogyContent, hero->ID());
    if (race == Unit::RACE::LITERATURE) AddFaceList(LiteratureContent, hero->ID());
  }
}

void BookView::AddFaceList(const GameObject& list, int heroId) {
  const Ref<HeroFace> face = copy(Resources::Load<SceneObject>("BookFace"), list)->get<HeroFace>();
  face->SetData(book::heroOf(book::basicBuild(heroId)));
  face->SetClickAction([this, face] { OnClickFace(face); });
  face->object().name = face->heroData()->UNIT_SCRIPT->prefab;
  face->object().getInChildren<Text>()->setText(face->heroData()->GetName());
}

// ---- Opening

void BookView::onEnabled() {
  OnClickDivisionButton(int(Division::Friendly));
  if (TutorialManager::Instance()->isPlayTutorial()) InitScrollForTutorial();
}

void BookView::InitAction(const std::string& data) {
  InitData init;
  if (data.empty() || fromJson(data, init)) return;
  TopPanel::SetBackActionForOnce({});  // the action belonged to the replaced page
  const std::vector lineup{init.lineup1, init.lineup2, init.lineup3, init.lineup4, init.lineup5};
  if (init.category == Category::Lineup && book::isLineup(lineup)) {
    showPage(true);
    HeroInfoView->SetData(lineup);
  } else if (init.category == Category::Hero && book::isHero(init.heroId)) {
    showPage(true);
    HeroInfoView->SetData(init.heroId, init.showCommentView, init.skinId);
  } else {
    showDivision(init.kind, init.category, init.category1, init.category2);
  }
}

void BookView::InitScrollForTutorial() {
  for (const GameObject& list : {HistoryContent, MythlogyContent, LiteratureContent})
    list->getInParents<ScrollView>()->setVertical(1);
}

// ---- Divisions

void BookView::OnClickDivisionButton(int division) { showDivision(Division(division), Category::None, 0, 0); }

// Statistics and reviews replace the present page when their rows arrive.
void BookView::showDivision(Division division, Category category, int category1, int category2) {
  nowDivision = division;
  if (division == Division::Friendly) return show(division);
  if (division == Division::MyComment) return OnClickAnalytics();
  AnanlyticsView->SetData(division, category, category1, category2);
}

void BookView::OnClickAnalytics() { MyView->SetData(); }
void BookView::OnClickMy() { AnanlyticsView->SetData(nowDivision); }

void BookView::show(Division division) {
  const bool isOfHeroes = division == Division::Friendly, isOwn = division == Division::MyComment;
  Divisions->select(int(division));
  showPage(false);
  HeroesView->setActive(isOfHeroes);
  MyView->object().setActive(isOwn);
  AnanlyticsView->object().setActive(!isOfHeroes && !isOwn);
}

// ---- Pages

void BookView::showPage(bool shown) {
  ListView->setActive(!shown);
  HeroInfoView->object().setActive(shown);
}

void BookView::hideList() { ListView->setActive(false); }

// The list remains in sight until the page has its content.
BookHeroInfoView& BookView::pageOverList() {
  HeroInfoView->object().setActive(true);
  TopPanel::SetBackActionForOnce(whileAlive([this] {
    showPage(false);
    if (MyView->object().active()) MyView->refresh();  // the review may have been deleted on its page
  }));
  return *HeroInfoView;
}

void BookView::OnClickFace(const Ref<HeroFace>& face) {
  if (const Ref<HeroFace> before = std::exchange(beforeSelectFace, face)) before->Deselected();
  face->Selected();
  pageOverList().SetData(face->heroData()->ID(), true, 0);
}

void BookView::OnClickFaceForTutorial() { OnClickFace(MythlogyContent->getInChildren<HeroFace>()); }

void BookView::OnClickHeroList(const BookAnalyticsView::AnalyticsHeroData& row) {
  pageOverList().SetData(row.hero_id, false, 0);
}

void BookView::OnClickLineupList(const BookAnalyticsView::AnalyticsLineupData& row) {
  pageOverList().SetData(row.line_up_id);
}

void BookView::OnClickMyHeroComment(const BookMyView::MyCommentHeroData& row) {
  pageOverList().SetData(row.hero_id, false, 0);
}

void BookView::OnClickMyLineupComment(const BookMyView::MyCommentLineupData& row) {
  pageOverList().SetData(row.line_up_id);
}
