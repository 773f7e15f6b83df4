#include "data/player/add_resource_data.h"

#include <algorithm>
#include <iterator>
#include <numeric>

#include "core/base/capped_sum.h"

AddResourceData& AddResourceData::sum(int& amount, const Numbers& values) {
  amount = std::accumulate(values.begin(), values.end(), amount, cappedSum);
  return *this;
}

AddResourceData& AddResourceData::append(Numbers& ids, int id, int count) {
  if (id > 0 && count > 0) ids.insert(ids.end(), std::size_t(count), id);
  return *this;
}

AddResourceData& AddResourceData::append(Numbers& ids, const Numbers& more) {
  std::ranges::copy_if(more, std::back_inserter(ids), [](int id) { return id > 0; });
  return *this;
}
