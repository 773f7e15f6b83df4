#include "rewards/ranking/weekly_reward_view.h"

#include "engine/data/json.h"

namespace {

struct InitData {
  int sort, kind, id;
  FIELDS(sort, kind, id)
};

}  // namespace

std::string WeeklyRewardView::BuildInitData(int sort, int kind, int id) {
  return engine::toJson(InitData{sort, kind, id});
}
