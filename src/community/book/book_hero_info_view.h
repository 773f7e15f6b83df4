// The page of one hero or of a line-up: the board, and beside it either the reviews or the hero's record.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class BookHeroCommentPanel;
class BookHeroLineupPanel;
class BookHeroRecordPanel;
class HeroData;
struct HeroInfo;

class BookHeroInfoView : public engine::Component {
  COMPONENT(BookHeroInfoView, engine::Component)

  // When the reviews have arrived, opens the record if `onRecord`, and shows the hero with `skin`.
  void SetData(int heroId, bool onRecord, int skin);
  void SetData(const std::vector<int>& heroIds);

  void OnClickJoinRecord();
  void OnClickCommentInfo();
  OPERATIONS(OnClickJoinRecord, OnClickCommentInfo)

  engine::Event<> came;  // the reviews have arrived; until then the page is empty

  engine::Ref<BookHeroLineupPanel> heroLineupPanel;
  engine::Ref<BookHeroRecordPanel> heroRecordPanel;
  engine::Ref<BookHeroCommentPanel> heroCommentPanel;
  GameObject JoinRecordButton, CommentInfoButton;
  FIELDS(heroLineupPanel, heroRecordPanel, heroCommentPanel, JoinRecordButton, CommentInfoButton)

  void onCreated() override;

 private:
  void begin(bool onRecord, int skin);
  void OnChangeHeroInfo(const HeroInfo& info);
  void onChangeLineupInfo(const std::vector<HeroInfo>& lineup, int formation);
  void OnClickHero(int index, const engine::SharedRef<HeroData>& hero);
  void showTab(bool ofRecord);

  engine::SharedRef<HeroData> SelectedHeroData;  // nullptr until the reviews have arrived
  bool isBasicData = false;                      // whether the record is shown instead of the reviews
  bool isFace = false;                           // whether the record is to open when the reviews arrive
  int skinId = 0;
};
