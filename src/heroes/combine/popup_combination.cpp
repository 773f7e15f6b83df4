#include "heroes/combine/popup_combination.h"

#include <numeric>

#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/tables/text_numbers.h"
#include "core/tables/written.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/tab_bar.h"
#include "core/ui/variable_screen.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "heroes/combine/combination_cells.h"
#include "heroes/combine/combination_result.h"
#include "heroes/combine/combine_requests.h"
#include "heroes/combine/hold_gauge.h"

using namespace engine;

REGISTER(PopupCombination)

namespace {

constexpr float shieldTime = 1, splittingTime = 0.5f, windUpTime = 0.5f;
constexpr float longestCombination = 2;  // seconds from the reply to the result

// Keys of a division's texts. `hint` asks for a choice in a split, and explains the rules of a combination.
struct Words {
  const char *object, *action, *none, *hint, *execute;
};
constexpr std::array<Words, 6> divisionWords{{
    {"SPRAY", "DECOMPOSITION", "SPLIT_NONE_SPRAY", "SPRAY_NOTICE_NORMAL", "SPLIT_EXCUTE_DESC"},
    {"MOD", "DECOMPOSITION", "SPLIT_NONE_MOD", "MOD_NOTICE_NORMAL", "SPLIT_EXCUTE_DESC"},
    {"ITEM", "DECOMPOSITION", "SPLIT_NONE_ITEM", "ITEM_NOTICE_NORMAL", "SPLIT_EXCUTE_DESC"},
    {"MOD", "COMBINATION", "COMBINE_NONE_MOD", "COMBINE_DESC_MOD", "COMBINATION_MOD_EXCUTE_DESC"},
    {"ITEM", "COMBINATION", "COMBINE_NONE_ITEM", "COMBINE_DESC_ITEM", "COMBINATION_ITEM_EXCUTE_DESC"},
    {"HERO", "COMBINATION", "COMBINE_NONE_HERO", "COMBINE_DESC_HERO", "COMBINATION_HERO_EXCUTE_DESC"},
}};
const Words& wordsOf(const Picking& picking) { return divisionWords.at(std::size_t(picking.division())); }

std::string priceText() {
  const std::string price = written(combinationGold);
  return UserData::Instance()->Gold < combinationGold ? ZQColor::SetColorHtml(ZQColor::RED, price) : price;
}

void tellInventory(Piece::Kind kind) {
  if (kind == Piece::Kind::Mod) PopupCombination::ResultActionMod();
  if (kind == Piece::Kind::Item) PopupCombination::ResultActionItem();
}

template <class Reply>
int madeBy(const Reply& reply) {
  if constexpr (requires { reply.count; }) return reply.count > 0 ? reply.made : 0;
  if constexpr (requires { reply.made; }) return reply.made;
  return 0;
}

}  // namespace

void PopupCombination::SHOW() {
  const Ref<PopupCombination> popup = findFirst<PopupCombination>(SceneObject::Search::All);
  if (popup) popup->object().get<VariableScreen>()->Show();
}

void PopupCombination::onCreated() {
  Title->setText(format("{0}/{1}", Lang::MSG("DECOMPOSITION"), Lang::MSG("COMBINATION")));
  for (int tab = 0; const Words& words : divisionWords)
    Divisions->tab(tab++)->get<Text>()->setText(
        format(Lang::MSG("COMBINATION_DIVISION"), Lang::MSG(words.object), Lang::MSG(words.action)));
  listen(PopupCombinationSourceData::OnClickAddAction, &PopupCombination::onClickAdd);
  listen(PopupCombinationSourceData::OnClickRemoveAction, &PopupCombination::onClickRemove);
  listen(PopupCombinationSourceData::OnClickAllAction, &PopupCombination::onClickAll);
  listen(PopupCombinationItem::OnclickAction, &PopupCombination::OnClickDestinationCombinationItem);
}

void PopupCombination::onEnabled() { showDivision(Picking::SpraySplit); }
void PopupCombination::Close() { object().get<VariableScreen>()->Done(); }

void PopupCombination::OnClickDivisionButton(int division) {
  if (division != picking.division()) showDivision(DivisionKind(division));
}

void PopupCombination::showDivision(DivisionKind division) {
  celebrating.stop();
  Divisions->select(division);
  initDivision(division);
  OnClickResultOK();
}

void PopupCombination::initDivision(DivisionKind division) {
  picking = Picking(division);
  const bool combines = picking.IsCombination();
  DestinationListPanel->setActive(!combines);
  DestinationConbinationPanel->setActive(combines);
  AllCheckPanel->setActive(!combines);
  SplitEffect->setActive(false);
  CombinationEffect->setActive(false);
  Price->setActive(combines);
  PriceText->setText(priceText());
  Desc->setText(combines ? Lang::MSG(wordsOf(picking).hint) : "");

  std::vector<int> rows(picking.sourceDataList().size());
  std::iota(rows.begin(), rows.end(), 0);
  SourceNone->setText(rows.empty() ? Lang::MSG(wordsOf(picking).none) : "");
  SourceScrollRect->setRows(std::move(rows),
                            [this](PopupCombinationSourceData& cell, const int& row) { cell.SetData(picking, row); });
  SourceScrollRect->show(0);
  showPick();
}

void PopupCombination::OnClickResultOK() {
  ResultPanel->object().setActive(false);
  DestinationPanel->setActive(true);
  destinationConbinationAnimator->play("on");
  setBusy(false);
}

// ---- Picking

void PopupCombination::onClickAdd(int row) {
  picking.add(row);
  showPick();
}

void PopupCombination::onClickRemove(int row) {
  picking.remove(row);
  showPick();
}

void PopupCombination::onClickAll(int row) {
  picking.toggleAll(row);
  showPick();
}

void PopupCombination::ClickAll(int rank) {
  picking.ClickAll(UIDefine::RANK(rank));
  showPick();
}

void PopupCombination::OnClickDestinationCombinationItem(int slot) {
  if (SourceMask->active()) return;
  picking.emptySlot(slot);
  showPick();
}

void PopupCombination::showPick() {
  SourceScrollRect->redraw();
  showBasket();
  showRankButtons();
  showSlots();
  const std::string chips = withRowNumbers(Lang::MSG("TO_CHIPS_COUNT"), {picking.chips()});
  ExecuteText->setText(format(Lang::MSG(wordsOf(picking).execute), chips));
  GaugeBack->setUsable(picking.isReady());
}

void PopupCombination::showBasket() {
  const std::vector<int>& basket = picking.DestinationDataList();
  const bool grows = int(basket.size()) > DestinationScrollRect->rowCount();
  DestinationScrollRect->setRows(
      basket, [this](PopupCombinationDestinationData& cell, const int& row) { cell.SetData(picking.row(row)); });
  if (grows) DestinationScrollRect->show(0);
  NoSelectDesc->setText(picking.IsCombination() || !basket.empty() ? "" : Lang::MSG(wordsOf(picking).hint));
}

void PopupCombination::showRankButtons() {
  for (int place = 0; place < AllCheckPanel->childCount(); ++place) {
    const UIDefine::RANK rank = UIDefine::RANK(place);
    const GameObject button = AllCheckPanel->child(place);
    button->setActive(rank < firstUnsplitRank(Picking::piecesOf(picking.division())));
    button->get<Button>()->setInteractable(picking.hasRank(rank));
    button->findByName("Count")->get<Text>()->setText(std::to_string(picking.GetSelectedCount(rank)));
    button->findByName("Selected")->setActive(picking.isRankSelected(rank));
  }
}

void PopupCombination::showSlots() {
  for (std::size_t slot = 0; const int row : picking.combinationSlots())
    DestinationCombinationItem.at(slot++)->SetData(row == Picking::noRow ? nullptr : &picking.row(row));
}

// ---- Executing

void PopupCombination::setBusy(bool busy) {
  SourceMask->setActive(busy);
  gaugeEffect->setActive(busy && !picking.IsCombination());
  GaugeBack->setUsable(!busy && picking.isReady());
}

void PopupCombination::execute() {
  if (object().get<VariableScreen>()->isLeaving()) return;
  IgnoreClicks::ON(*this, shieldTime);
  setBusy(true);
  if (!picking.IsCombination()) SoundManager::instance()->PlayUISound(SoundManager::reward_chip);
  const std::string ids = picking.IsCombination() ? picking.getCombinationId() : picking.getDestinationIds();
  switch (picking.division()) {
    case Picking::SpraySplit: return send<SprayToChip>(ids, picking.getDestinationCounts());
    case Picking::ModSplit: return send<ModToChip>(ids, picking.getDestinationCounts());
    case Picking::ItemSplit: return send<ItemToChip>(ids, picking.getDestinationCounts());
    case Picking::ModCombination: return send<ModMix>(ids);
    case Picking::ItemCombination: return send<ItemMix>(ids);
    case Picking::HeroCombination: return send<HeroMix>(ids);
    case Picking::None: return;
  }
}

template <class Request, class... Texts>
void PopupCombination::send(const Texts&... texts) {
  Request::Request(texts..., whileAlive([this](const Request& reply) {
                     if (!reply.IsSucceed()) return setBusy(false);
                     const Piece::Kind kind = Picking::piecesOf(picking.division());
                     tellInventory(kind);
                     if (kind == Piece::Kind::Hero) ResultActionHero();
                     succeeded(madeBy(reply));
                   }));
}

void PopupCombination::succeeded(int made) {
  celebrating = start(made == 0 ? coSplit() : coCombination({Picking::piecesOf(picking.division()), made}));
}

Sequence PopupCombination::coSplit() {
  SplitEffect->setActive(true);
  co_await seconds(splittingTime);
  initDivision(picking.division());
  setBusy(false);
}

Sequence PopupCombination::coCombination(Piece made) {
  IgnoreClicks::ON(*this, longestCombination);  // a press on another tab would skip the result
  destinationConbinationAnimator->play("Combination");
  co_await seconds(windUpTime);
  for (const GameObject& effect : {CombinationEffect, gaugeEffect}) effect->setActive(true);
  SoundManager::instance()->PlayUISound(SoundManager::split);
  co_await until([this] { return destinationConbinationAnimator->normalizedTime() >= 1; });
  DestinationPanel->setActive(false);
  ResultPanel->object().setActive(true);
  ResultPanel->SetData(made);
  IgnoreClicks::OFF(*this);
  initDivision(picking.division());
}
