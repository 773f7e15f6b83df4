// What the player can split or combine in one division of the popup, and what is picked: any number of pieces in the
// basket for a split, or four in the slots for a combination.
#pragma once

#include <array>
#include <vector>

#include "heroes/inventory/piece.h"
#include "rules/combining.h"

class Picking {
 public:
  enum DivisionKind {
    None = -1,
    SpraySplit = 0,
    ModSplit = 1,
    ItemSplit = 2,
    ModCombination = 3,
    ItemCombination = 4,
    HeroCombination = 5,
  };
  struct SourceData {
    Piece piece;
    UIDefine::RANK rank = UIDefine::NONE;
    int count = 0;
    int selectCount = 0;
  };
  static constexpr int noRow = -1;
  using Slots = std::array<int, piecesToCombine>;

  Picking() { slots.fill(noRow); }
  // Lists what the player can split or combine now; nothing is picked.
  explicit Picking(DivisionKind kind);

  static Piece::Kind piecesOf(DivisionKind kind);
  DivisionKind division() const { return nowDivision; }
  bool IsCombination() const { return nowDivision >= ModCombination; }

  // Rows are identified by their index in the source list.
  const std::vector<SourceData>& sourceDataList() const { return rows; }
  const SourceData& row(int index) const { return rows.at(std::size_t(index)); }
  const std::vector<int>& DestinationDataList() const { return basket; }  // row indices, the last picked first
  const Slots& combinationSlots() const { return slots; }

  // These pick no more pieces than the player has, and than fit into the slots.
  void add(int index) { pick(index, row(index).selectCount + 1); }
  void remove(int index) { pick(index, row(index).selectCount - 1); }
  void toggleAll(int index) { pick(index, IsAllSelected(index) ? 0 : row(index).count); }
  void ClickAll(UIDefine::RANK rank);
  void emptySlot(int slot);

  bool mayAdd(int index) const;
  // Whether some pieces of the row are picked, and no more can be.
  bool IsAllSelected(int index) const;
  bool hasRank(UIDefine::RANK rank) const;
  bool isRankSelected(UIDefine::RANK rank) const;
  int GetSelectedCount(UIDefine::RANK rank) const;
  int chips() const;
  bool isReady() const;

  // Texts for the requests.
  std::string getDestinationIds() const;
  std::string getDestinationCounts() const;
  std::string getCombinationId() const;

 private:
  void pick(int index, int wanted);
  void fillSlots(int index, int wanted);
  bool isAllSelectCombination() const;

  DivisionKind nowDivision = None;
  std::vector<SourceData> rows;
  std::vector<int> basket;
  Slots slots;
};
