// The popup in which sprays, mods and items are split into chips, and four mods, items or heroes are combined into a
// new one. The player picks pieces from a list and holds a gauge down.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/base/event.h"
#include "heroes/combine/picking.h"

class CombinationResult;
class HoldGauge;
class PopupCombinationItem;
class TabBar;

class PopupCombination : public engine::Component {
  COMPONENT(PopupCombination, engine::Component)

  using DivisionKind = Picking::DivisionKind;
  using SourceData = Picking::SourceData;

  static void SHOW();  // opens the lobby's popup
  // Sent after mods, items or heroes were split or combined.
  static inline engine::Event<> ResultActionMod, ResultActionItem, ResultActionHero;

  void Close();
  void OnClickDivisionButton(int division);
  void ClickAll(int rank);
  void execute();
  void OnClickResultOK();
  OPERATIONS(Close, OnClickDivisionButton, ClickAll, execute, OnClickResultOK)

  const Picking& picked() const { return picking; }

  engine::Ref<engine::Animator> destinationConbinationAnimator;
  engine::Ref<engine::Text> Title, SourceNone, PriceText, Desc, NoSelectDesc, ExecuteText;
  engine::Ref<TabBar> Divisions;
  engine::Ref<engine::List> SourceScrollRect, DestinationScrollRect;
  std::vector<engine::Ref<PopupCombinationItem>> DestinationCombinationItem;
  engine::Ref<HoldGauge> GaugeBack;
  engine::Ref<CombinationResult> ResultPanel;
  GameObject AllCheckPanel;  // has a button for each rank
  GameObject SourceMask, DestinationPanel, DestinationListPanel, DestinationConbinationPanel, Price;
  GameObject SplitEffect, CombinationEffect, gaugeEffect;
  FIELDS(destinationConbinationAnimator, Title, SourceNone, PriceText, Desc, NoSelectDesc, ExecuteText, Divisions,
         SourceScrollRect, DestinationScrollRect, DestinationCombinationItem, GaugeBack, ResultPanel, AllCheckPanel,
         SourceMask, DestinationPanel, DestinationListPanel, DestinationConbinationPanel, Price, SplitEffect,
         CombinationEffect, gaugeEffect)

  void onCreated() override;
  void onEnabled() override;

 private:
  void showDivision(DivisionKind division);
  void initDivision(DivisionKind division);

  void onClickAdd(int row);
  void onClickRemove(int row);
  void onClickAll(int row);
  void OnClickDestinationCombinationItem(int slot);

  void showPick();
  void showBasket();
  void showRankButtons();
  void showSlots();
  void setBusy(bool busy);

  template <class Request, class... Texts>
  void send(const Texts&... texts);
  void succeeded(int made);
  engine::Sequence coSplit();
  engine::Sequence coCombination(Piece made);

  Picking picking;
  engine::SequenceHandle celebrating;
};
