// Summary of a run of ball openings: a page of totals, and lists of the mods, the items and the rest. The template
// "RewardHistory" is hidden inside the shop.
#pragma once

#include <functional>
#include <vector>

#include "core/base/game_object.h"
#include "data/player/add_resource_data.h"
#include "data/records/record_types.h"
#include "shop/relay_station_view.h"

class RewardPicture;

class RewardHistory : public engine::Component {
  COMPONENT(RewardHistory, engine::Component)
  using Rows = std::vector<RecordTypes::ItemInfo>;
  enum class HistoryDetail { None = -1, Mod = 0, Item = 1, Etc = 2 };

  int addCount = 0;  // openings since the last reset
  void AddResource(const AddResourceData& opening);
  void Show(RelayStationView::BallKind kind, std::function<void()> closed);
  void reset();

  void Close();
  void finish();  // called when the panel has faded out
  void OnClickHistoryPanel(int view);
  void OnClickButton();  // switches between the totals and the chosen list
  OPERATIONS(Close, finish, OnClickHistoryPanel, OnClickButton)

  GameObject HistoryAllPanel, HistoryDetailPanel;
  std::vector<engine::Ref<engine::Text>> ModCount, ItemCount, SprayCount;  // by rank
  engine::Ref<engine::Text> HeroCount, SkinCount, GoldCount, ChipCount, OpenCount, ButtonLabel;
  engine::Ref<engine::Image> OpenImage;
  GameObject HistoryModPanelSelect, HistoryItemPanelSelect, HistoryETCPanelSelect, Hint;
  engine::Ref<engine::List> HistoryScroll;
  engine::Ref<engine::Button> Button;
  FIELDS(HistoryAllPanel, HistoryDetailPanel, ModCount, ItemCount, SprayCount, HeroCount, SkinCount, GoldCount,
         ChipCount, OpenCount, ButtonLabel, OpenImage, HistoryModPanelSelect, HistoryItemPanelSelect,
         HistoryETCPanelSelect, Hint, HistoryScroll, Button)

 private:
  void showSums();
  void choose(HistoryDetail detail);
  void showPage(bool isDetail);
  Rows chosenRows() const;

  AddResourceData resourceAllData;
  HistoryDetail selectedHistoryDetail = HistoryDetail::None;
  std::function<void()> closeFunc;
};

// A row in the lists of RewardHistory. Heroes and skins have no count.
class RewardHistoryRow : public engine::Component {
  COMPONENT(RewardHistoryRow, engine::Component)

  void SetData(const RecordTypes::ItemInfo& row);

  engine::Ref<RewardPicture> Picture;
  engine::Ref<engine::Text> Name, Detail;
  FIELDS(Picture, Name, Detail)
};
