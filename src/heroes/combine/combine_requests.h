// Requests that split pieces into chips, or combine four into a new one. Ids and counts are joined by commas. `Succeed`
// updates the inventory.
#pragma once

#include "net/server_request.h"

// Pieces that the server has taken: their id, and how many.
struct SprayCount {
  int id = 0, c = 0;
  FIELDS((id, "s"), c)
};
struct ModCount {
  int id = 0, c = 0;
  FIELDS((id, "m"), c)
};
struct ItemCount {
  int id = 0, c = 0;
  FIELDS((id, "i"), c)
};

template <class Count>
struct SplitResult {
  int r_chip = 0;
  std::vector<Count> list;
  FIELDS(r_chip, list)
};

template <class Self, class Count>
struct SplitRequest : ServerRequest<Self, SplitResult<Count>> {
  static void Request(const std::string& ids, const std::string& counts, const HttpAgent::Callback<Self>& callback) {
    SplitRequest::Post({{Self::idField, ids}, {"count", counts}}, callback);
  }
};

struct SprayToChip : SplitRequest<SprayToChip, SprayCount> {
  static constexpr const char* idField = "spray_id";
  void Succeed() override;
};
struct ModToChip : SplitRequest<ModToChip, ModCount> {
  static constexpr const char* idField = "mod_id";
  void Succeed() override;
};
struct ItemToChip : SplitRequest<ItemToChip, ItemCount> {
  static constexpr const char* idField = "item_id";
  void Succeed() override;
};

template <class Self>
struct MixRequest : ServerRequest<Self> {
  static void Request(const std::string& ids, const HttpAgent::Callback<Self>& callback) {
    MixRequest::Post({{Self::idField, ids}}, callback);
  }
};

// A piece was made if `count` is above 0.
struct ModMix : MixRequest<ModMix> {
  static constexpr const char* idField = "mod_id";
  int c_gold = 0, made = 0, count = 0;
  std::vector<ModCount> list;
  FIELDS_WITH(HttpHandler, c_gold, (made, "mod_id"), count, list)
  void Succeed() override;
};
struct ItemMix : MixRequest<ItemMix> {
  static constexpr const char* idField = "item_id";
  int c_gold = 0, made = 0, count = 0;
  std::vector<ItemCount> list;
  FIELDS_WITH(HttpHandler, c_gold, (made, "item_id"), count, list)
  void Succeed() override;
};
struct HeroMix : MixRequest<HeroMix> {
  static constexpr const char* idField = "hero_id";
  int c_gold = 0, made = 0;
  std::vector<int> list;
  FIELDS_WITH(HttpHandler, c_gold, (made, "hero_id"), list)
  void Succeed() override;
};
