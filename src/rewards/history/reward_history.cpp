#include "rewards/history/reward_history.h"

#include <algorithm>
#include <map>

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/variable_screen.h"
#include "core/ui/zq_color.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/ranked.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "rewards/resource_cell.h"

using namespace engine;

REGISTER(RewardHistory)
REGISTER(RewardHistoryRow)

namespace {

using Thing = RecordTypes::Kind;
using Ids = std::vector<int>;

void showCount(Text& text, std::ptrdiff_t count) {
  text.setText(written(std::int64_t(count)));
  text.setColor(ZQColor::GetColor(count < 1 ? ZQColor::NORMAL_DARK : ZQColor::YELLOW));
}

// Ranks above the last counter are added to it.
void showRanks(const std::vector<Ref<Text>>& counters, Thing kind, const Ids& ids) {
  const auto counterOf = [&](int id) { return std::min(std::size_t(rankOfResource(kind, id)), counters.size() - 1); };
  for (std::size_t rank = 0; rank < counters.size(); ++rank)
    showCount(*counters[rank], std::ranges::count(ids, rank, counterOf));
}

// Returns the ids that are in the tables, sorted.
template <class Script>
Ids known(Ids ids) {
  std::erase_if(ids, [](int id) { return !Script::GET(id); });
  std::ranges::sort(ids);
  return ids;
}

// Adds a row with a count for each id. Equal ids must be adjacent.
void addCounted(RewardHistory::Rows& rows, Thing kind, const Ids& ids) {
  for (const int id : ids) {
    if (rows.empty() || rows.back().kind != kind || rows.back().id != id) rows.push_back({kind, id, 0});
    ++rows.back().count;
  }
}

template <class Script>
void addByRank(RewardHistory::Rows& rows, Thing kind, const Ids& all) {
  Ids ids = known<Script>(all);
  sortByRank<Script>(ids);
  addCounted(rows, kind, ids);
}

template <class Script>
void addByName(RewardHistory::Rows& rows, Thing kind, const Ids& all, std::string Script::* name) {
  Ids ids = known<Script>(all);
  std::ranges::stable_sort(ids,
                           [name](int a, int b) { return sortsBefore(*Script::GET(a).*name, *Script::GET(b).*name); });
  for (const int id : ids) rows.push_back({kind, id, 0});
}

}  // namespace

void RewardHistory::AddResource(const AddResourceData& opening) {
  AddResourceData& all = resourceAllData;
  all.AddGold(opening.gold).AddChip(opening.chip).AddBall(opening.ball).AddBallSuper(opening.ballSuper);
  all.AddMod(opening.mod).AddItem(opening.item).AddSpray(opening.spray);
  for (const int id : opening.skin) all.AddSkin(id);
  for (const int id : opening.hero) all.AddHero(id);
  for (const int id : opening.banner) all.AddBanner(id);
  ++addCount;
}

void RewardHistory::Show(RelayStationView::BallKind kind, std::function<void()> closed) {
  using Ball = RelayStationView::BallKind;
  closeFunc = std::move(closed);
  if (kind != Ball::None)
    OpenImage->setSprite(Resources::Load<Sprite>(kind == Ball::Super ? "etc/ball_super" : "etc/ball_normal"));
  showSums();
  choose(HistoryDetail::None);
  showPage(false);
  object().get<VariableScreen>()->Show();
}

void RewardHistory::showSums() {
  const AddResourceData& all = resourceAllData;
  OpenCount->setText(format("-{0}", addCount));
  showRanks(ModCount, Thing::Mod, all.mod);
  showRanks(ItemCount, Thing::Item, all.item);
  showRanks(SprayCount, Thing::Spray, all.spray);
  showCount(*HeroCount, std::ssize(all.hero));
  showCount(*SkinCount, std::ssize(all.skin));
  GoldCount->setText(written(all.gold));
  ChipCount->setText(written(all.chip));
}

RewardHistory::Rows RewardHistory::chosenRows() const {
  const AddResourceData& all = resourceAllData;
  Rows rows;
  if (selectedHistoryDetail == HistoryDetail::Mod) addByRank<ModScript>(rows, Thing::Mod, all.mod);
  if (selectedHistoryDetail == HistoryDetail::Item) addByRank<ItemScript>(rows, Thing::Item, all.item);
  if (selectedHistoryDetail == HistoryDetail::Etc) {
    addByName<StageUnitScript>(rows, Thing::Hero, all.hero, &StageUnitScript::name);
    addByName<SkinScript>(rows, Thing::Skin, all.skin, &SkinScript::Name);
    addCounted(rows, Thing::Spray, known<SprayScript>(all.spray));
  }
  return rows;
}

void RewardHistory::OnClickHistoryPanel(int view) {
  if (view >= int(HistoryDetail::Mod) && view <= int(HistoryDetail::Etc)) choose(HistoryDetail(view));
}

void RewardHistory::choose(HistoryDetail detail) {
  selectedHistoryDetail = detail;
  HistoryModPanelSelect->setActive(detail == HistoryDetail::Mod);
  HistoryItemPanelSelect->setActive(detail == HistoryDetail::Item);
  HistoryETCPanelSelect->setActive(detail == HistoryDetail::Etc);
  Hint->setActive(detail == HistoryDetail::None);
  Button->setInteractable(!chosenRows().empty());
}

void RewardHistory::OnClickButton() { showPage(!HistoryDetailPanel->active()); }

void RewardHistory::showPage(bool isDetail) {
  ButtonLabel->setText(Lang::MSG(isDetail ? "RESULT" : "RECORD"));
  HistoryAllPanel->setActive(!isDetail);
  HistoryDetailPanel->setActive(isDetail);
  if (!isDetail) return;
  HistoryScroll->setRows<RewardHistoryRow>(chosenRows());
  HistoryScroll->setVertical(1);
}

void RewardHistory::Close() { object().get<VariableScreen>()->Done(); }

void RewardHistory::finish() {
  reset();
  if (const auto closed = closeFunc) closed();
}

void RewardHistory::reset() {
  resourceAllData = {};
  addCount = 0;
  choose(HistoryDetail::None);
}

void RewardHistoryRow::SetData(const RecordTypes::ItemInfo& row) {
  std::string name = Picture->SetData(row.kind, row.id);
  if (row.kind == Thing::Spray) name = SprayScript::GET(row.id)->GetColorNameWithRankColor();
  Name->setText(row.count > 0 ? format("{0} x {1}", name, row.count) : name);
  Detail->setText(effectsOfResource(row.kind, row.id));
}
