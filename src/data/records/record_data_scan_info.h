// Equipment that other players use, copied from their reviews: of one hero, or of the five heroes of a line-up.
#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "data/records/record_data_by_key.h"

class HeroData;

struct ScanHeroData {
  int id = 0;
  int i = 0;                                            // item
  std::int16_t m0 = 0, m1 = 0, m2 = 0, m3 = 0, m4 = 0;  // mods
  FIELDS(id, i, m0, m1, m2, m3, m4)

  ScanHeroData() = default;
  ScanHeroData(int hero, int item, const std::array<int, 5>& mods);
  explicit ScanHeroData(const HeroData& hero);
};

struct ScanData {
  std::string nickname;
  std::string key;
  int formation = 0;
  int comment_seq = 0;  // id of the review
  std::string clan_name;
  int banner = 0;
  std::optional<std::string> bannerInfo;
  std::vector<ScanHeroData> ScanHerodata;
  FIELDS(nickname, key, formation, comment_seq, clan_name, banner, bannerInfo, ScanHerodata)
};

class RecordDataScanInfo : public RecordDataByKey<ScanData, &ScanData::key> {
 public:
  RecordDataScanInfo() : RecordDataByKey(ScanInfo) {}

  // Returns the key for one hero or for a line-up; the order of the heroes doesn't matter.
  static std::string keyOf(std::vector<int> heroes);
};
