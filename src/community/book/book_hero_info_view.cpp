#include "community/book/book_hero_info_view.h"

#include "community/book/book_builds.h"
#include "community/book/book_hero_comment_panel.h"
#include "community/book/book_hero_lineup_panel.h"
#include "community/book/book_hero_record_panel.h"
#include "data/player/hero_data.h"

using namespace engine;

REGISTER(BookHeroInfoView)

void BookHeroInfoView::onCreated() {
  listen(BookHeroCommentPanel::OnChangeHeroInfo, &BookHeroInfoView::OnChangeHeroInfo);
  listen(BookHeroCommentPanel::OnChangeLineupInfo, &BookHeroInfoView::onChangeLineupInfo);
  listen(BookHeroLineupPanel::OnClickHeroPrevAction, &BookHeroInfoView::OnClickHero);
  listen(BookHeroLineupPanel::OnClickHeroNextAction, &BookHeroInfoView::OnClickHero);
}

void BookHeroInfoView::SetData(int heroId, bool onRecord, int skin) {
  begin(onRecord, skin);
  heroCommentPanel->SetData(heroId);
}

void BookHeroInfoView::SetData(const std::vector<int>& heroIds) {
  begin(false, 0);
  heroCommentPanel->SetData(heroIds);
}

// Hides the content of the previous page until the reply arrives.
void BookHeroInfoView::begin(bool onRecord, int skin) {
  isFace = onRecord;
  skinId = skin;
  SelectedHeroData = nullptr;
  showTab(false);
  heroLineupPanel->clear();
  heroCommentPanel->setShown(false);
}

// If the player has opened the record while the reviews were loading, it stays open.
void BookHeroInfoView::OnChangeHeroInfo(const HeroInfo& info) {
  SelectedHeroData = book::heroOf(info);
  heroLineupPanel->SetData(info, BookHeroLineupPanel::alone);
  came();
  std::exchange(isFace, false) || isBasicData ? OnClickJoinRecord() : showTab(false);
  if (skinId > 0) heroLineupPanel->SetHeroSkin(std::exchange(skinId, 0));
}

void BookHeroInfoView::onChangeLineupInfo(const std::vector<HeroInfo>& lineup, int formation) {
  SelectedHeroData = book::heroOf(lineup.at(book::middleSlot));
  heroLineupPanel->SetData(lineup, formation);
  came();
  isBasicData ? OnClickJoinRecord() : showTab(false);
}

// Also updates hidden reviews, so that they show the same hero as the board when the player returns to them.
void BookHeroInfoView::OnClickHero(int index, const SharedRef<HeroData>& hero) {
  if (index == BookHeroLineupPanel::alone) return;
  SelectedHeroData = hero;
  heroCommentPanel->SetDataForLineup(index);
  if (isBasicData) OnClickJoinRecord();
}

void BookHeroInfoView::OnClickJoinRecord() {
  if (!SelectedHeroData) return;
  showTab(true);
  heroRecordPanel->SetData(book::heroOf(book::basicBuild(SelectedHeroData->ID())));
  heroLineupPanel->SetDataBeforeMaintain(true);
}

void BookHeroInfoView::OnClickCommentInfo() {
  isFace = false;
  showTab(false);
  if (SelectedHeroData) heroLineupPanel->SetDataBeforeMaintain(false);
}

void BookHeroInfoView::showTab(bool ofRecord) {
  isBasicData = ofRecord;
  heroRecordPanel->object().setActive(ofRecord);
  CommentInfoButton->setActive(ofRecord);
  heroCommentPanel->object().setActive(!ofRecord);
  JoinRecordButton->setActive(!ofRecord && SelectedHeroData);
}
