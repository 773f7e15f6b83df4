// Reveals the rewards on the result screen slot by slot, and a new league grade.
#include <algorithm>
#include <array>
#include <map>

#include "app/game_master.h"
#include "core/assets/loading_prefabs.h"
#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "core/base/capped_sum.h"
#include "core/sound/sound_manager.h"
#include "core/tables/written.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "engine/base/text.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/inventory/item_panel.h"
#include "heroes/inventory/mod_panel.h"
#include "heroes/inventory/piece.h"
#include "heroes/inventory/spray_panel.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "rewards/result/result_ui_reward_detail.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using Record = ResultUIManager::Record;
using Records = ResultUIManager::Records;

// One reward to reveal.
struct ResultUIManager::Prize {
  GameObject slot;
  std::string text;
  GameObject upgradeMark{};  // shown after the reward if that is an upgrade for a hero
};

namespace {

// Durations in seconds.
constexpr float firstRewardDelay = 0.35f;
constexpr float rewardTime = 0.2f;
constexpr float gradeTime = 3.8f;
constexpr float noticeDelay = 2;

// Position, size and scale of the inventory's cells in a slot.
constexpr Vec2 modPlace{0, 8}, itemPlace{0, 5}, itemSize{200, 80};
constexpr float modScale = 0.8f, itemScale = 0.7f;

void write(const GameObject& slot, std::string_view label, const std::string& text) {
  slot->findByName(label)->get<Text>()->setText(text);
}

template <class Cell>
Ref<Cell> putCell(const GameObject& slot, const std::string& name) {
  const GameObject cell = copy(ObjectPool::Instance()->loadingprefabs->getPrefab(name), slot->findByName("Container"));
  cell->rectangle()->setAnchor(Anchor());
  cell->setActive(true);
  return cell->get<Cell>();
}

void fit(SceneObject& cell, Vec2 place, float scale) {
  cell.rectangle()->setAnchoredPosition(place);
  cell.setLocalScale({scale, scale, 1});
}

void putMod(const GameObject& slot, int id) {
  const Ref<ModPanel> cell = putCell<ModPanel>(slot, "ModPanel");
  cell->SetData(ModPanel::NAME, id, false);
  fit(cell->object(), modPlace, modScale);
}

void putItem(const GameObject& slot, int id) {
  const Ref<ItemPanel> cell = putCell<ItemPanel>(slot, "ItemPanel");
  cell->SetData(ItemPanel::NAME, id, false);
  cell->object().rectangle()->setSize(itemSize);
  fit(cell->object(), itemPlace, itemScale);
}

// Returns the mark of an upgrade; nullptr for things below rare, even if they are upgrades.
GameObject markOf(const std::vector<GameObject>& marks, UIDefine::RANK rank, bool isUpgrade) {
  return isUpgrade && rank > UIDefine::NONE ? marks.at(std::size_t(rank - 1)) : nullptr;
}

std::array<int, UIDefine::MAX> modsByRank(const Records& rounds) {
  std::array<int, UIDefine::MAX> counts{};
  for (const Record& round : rounds)
    if (const TableRow<ModScript> mod = ModScript::GET(round->mod_id); mod && mod->Rank < UIDefine::MAX)
      ++counts[mod->Rank];
  return counts;
}

int ownedMods(int id) { return Piece{Piece::Kind::Mod, id}.owned(); }
int ownedItems(int id) { return Piece{Piece::Kind::Item, id}.owned(); }

Ref<Sprite> gradePicture(const std::string& grade) {
  return Resources::Load<Sprite>("league/league_grade_" + lowerCase(grade));
}

void tellWhatIsCompleted() {
  const UserRecord& record = *UserRecord::Instance();
  PopupAlarmManager& notices = *PopupAlarmManager::Instance();
  notices.PushMission(0, 0, record.DailyLeague, record.DailyLeagueWin, 0, 0, 0, 0);
  notices.PushResearch();
  notices.Show(noticeDelay, true);
}

}  // namespace

// ---- Revealing

void ResultUIManager::revealRewards() {
  resultWinEffect->setActive(true);
  RewardsPanel->setActive(true);
  write(RewardSync, "Sync", UserData::Instance()->GetSync());
  rewardDirection = start(activeRewardEvent(resultUiData ? prizesOf(*resultUiData) : prizesOf(resultUiDataList)));
}

std::vector<ResultUIManager::Prize> ResultUIManager::earnings(const ResultUIData& record) const {
  std::vector<Prize> prizes{{RewardSync, record.exp == 0 ? "-" : written(record.exp)}};
  if (record.gold > 0) prizes.push_back({RewardGold, record.GetGoldString()});
  if (record.ball > 0) prizes.push_back({RewardBall, record.GetBallString()});
  return prizes;
}

std::vector<ResultUIManager::Prize> ResultUIManager::prizesOf(const ResultUIData& record) {
  if (record.kind == GameMaster::CONQUEST) return {};  // its battles bring no rewards
  std::vector<Prize> prizes = earnings(record);
  if (const TableRow<SprayScript> spray = SprayScript::GET(record.spray_id)) {
    putCell<SprayPanel>(RewardSpray, "SprayPanel")->SetData(spray, true);
    prizes.push_back({RewardSpray, record.GetSprayString()});
  }
  if (const TableRow<ModScript> mod = ModScript::GET(record.mod_id)) {
    putMod(RewardMod, mod->ID);
    prizes.push_back({RewardMod, "", markOf(RewardModEffects, mod->Rank, DetailPanel->IsEquipMod(mod->ID))});
  }
  if (const TableRow<ItemScript> item = ItemScript::GET(record.item_id)) {
    putItem(RewardItem, item->ID);
    prizes.push_back({RewardItem, "", markOf(RewardItemEffects, item->Rank, DetailPanel->IsEquipItem(item->ID))});
  }
  const bool hasPlace = record.point_ranking > 0;  // 0: the battle has no place in the ranking
  if (record.isRanked() && hasPlace) prizes.push_back({RewardPoint, record.GetPointString()});
  if (record.kind != GameMaster::LEAGUE) return prizes;

  prizes.push_back({RewardRank, record.GetWinPointString()});
  if (record.box_point > 0) prizes.push_back({RewardBoxPoint, record.GetBoxPointString()});
  return prizes;
}

std::vector<ResultUIManager::Prize> ResultUIManager::prizesOf(const Records& rounds) {
  ResultUIData sum;
  for (const Record& round : rounds) {
    sum.exp = cappedSum(sum.exp, round->exp);
    sum.gold = cappedSum(sum.gold, round->gold);
    sum.ball = cappedSum(sum.ball, round->ball);
  }
  std::vector<Prize> prizes = earnings(sum);

  const auto counts = modsByRank(rounds);
  for (std::size_t rank = 0; rank < counts.size(); ++rank)
    if (counts[rank] > 0) prizes.push_back({modCountSlots()[rank], std::to_string(counts[rank])});

  const bool wonARound = rounds.size() > 1 || (rounds.size() == 1 && rounds.front()->isWin);
  if (wonARound) prizes.push_back({RewardPoint, rounds.back()->GetPointString()});
  return prizes;
}

// Sets the row's full width first, so that no slot moves when the next one appears.
Sequence ResultUIManager::activeRewardEvent(std::vector<Prize> prizes) {
  Rectangle& row = *RewardsPanel->rectangle();
  row.setWidth(float(prizes.size()) * RewardSync->rectangle()->wantedWidth());
  co_await seconds(firstRewardDelay);
  for (const Prize& prize : prizes) {
    write(prize.slot, "Text", prize.text);
    prize.slot->setActive(true);
    prize.slot->get<Animator>()->play("on");
    co_await seconds(rewardTime);
    if (prize.upgradeMark) prize.upgradeMark->setActive(true);
  }
  row.followContent(true, false);
}

// Shows a new league grade. The tutorial's league battle always earns the first grade.
Sequence ResultUIManager::gradeUpDirection(Record record) {
  co_await rewardDirection;
  if (record->kind == GameMaster::LEAGUE && TutorialManager::Instance()->isPlayTutorial()) {
    co_await showGrade("", "E");
    TutorialManager::Instance()->goTutorialNext();
  } else if (record->isLeagueGradeUp()) {
    co_await showGrade(record->league_before_grade, record->league_grade);
  }
  tellWhatIsCompleted();
}

Sequence ResultUIManager::showGrade(std::string before, std::string grade) {
  BeforeGrade->object().setActive(!before.empty());
  if (!before.empty()) BeforeGrade->setSprite(gradePicture(before));
  Grade->setSprite(gradePicture(grade));
  GradePanel->setActive(true);
  GradePanelAnimator->play("on");
  GradeAnimator->play(grade);
  SoundManager::instance()->PlayUISound(SoundManager::league_rank_up);
  co_await seconds(gradeTime);
  GradePanel->setActive(false);
}

// ---- Rewards that have been equipped

void ResultUIManager::RemoveRewardAfterEquip(int item_id, int mod_id) {
  const auto takeOff = [](int& won, const GameObject& slot) {
    won = 0;
    slot->setActive(false);
  };
  if (resultUiData) {
    if (item_id > 0) takeOff(resultUiData->item_id, RewardItem);
    if (mod_id > 0) takeOff(resultUiData->mod_id, RewardMod);
    return;
  }
  for (const Record& round : resultUiDataList) {
    const bool hasItem = item_id > 0 && round->item_id == item_id;
    if (!hasItem && (mod_id <= 0 || round->mod_id != mod_id)) continue;
    (hasItem ? round->item_id : round->mod_id) = 0;
    return SetRewardModDefenceAfterEquip();
  }
}

void ResultUIManager::RemoveRewardAfterEquip(int item_id, const std::vector<int>& mod_ids) {
  if (resultUiData) {
    const int mod = resultUiData->mod_id;
    const bool itemIsGone = item_id == resultUiData->item_id && ownedItems(item_id) == 0;
    const bool modIsGone = std::ranges::count(mod_ids, mod) > 0 && ownedMods(mod) == 0;
    return RemoveRewardAfterEquip(itemIsGone ? item_id : 0, modIsGone ? mod : 0);
  }
  // For each mod, only the last rounds keep it, as many as the player still owns.
  std::map<int, int> kept;
  for (auto round = resultUiDataList.rbegin(); round != resultUiDataList.rend(); ++round)
    if (int& mod = (*round)->mod_id; mod > 0 && ++kept[mod] > ownedMods(mod)) mod = 0;
  SetRewardModDefenceAfterEquip();
}

std::vector<GameObject> ResultUIManager::modCountSlots() const {
  return {RewardModNoraml, RewardModRare, RewardModLegendary, RewardModSuper};
}

void ResultUIManager::SetRewardModDefenceAfterEquip() {
  const auto counts = modsByRank(resultUiDataList);
  for (std::size_t rank = 0; const GameObject& slot : modCountSlots()) {
    const int count = counts[rank++];
    write(slot, "Text", std::to_string(count));
    if (count == 0) slot->setActive(false);
  }
}
