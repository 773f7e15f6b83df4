#include "rewards/weekly/weekly_reward_lists.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/player/user_data.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "rewards/weekly/podium.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rules/rankings.h"

using namespace engine;

REGISTER(WeeklyRewardKindUIData)
REGISTER(WeeklyRewardKindUIManager)
REGISTER(WeeklyRewardRankingUIData)
REGISTER(WeeklyRewardRankingUIManager)

namespace {
constexpr const char* kindTitles[] = {"Normal", "WORLD", "LEAGUE", "DEFENCE", "SUMMON"};
constexpr int kindCount = int(std::size(kindTitles));
}  // namespace

void WeeklyRewardKindUIData::SetData(const WeeklyRewardScript& script, bool isSelected) {
  id = script.id;
  Title->setText(script.name);
  Desc->setText(script.desc);
  Choice->setActive(isSelected);
}

void WeeklyRewardKindUIManager::InitKind(int kind) { InitKindAction(WeeklyRewardScript::GET_FIRST_ID(kind)); }

void WeeklyRewardKindUIManager::InitList() {
  SelectedContentKindText->setText(Lang::MSG(kindTitles[selectedKind - 1]));
  SelectedContentKindImage->setSprite(ContentKindIcons.at(std::size_t(selectedKind - 1)));
  loopScrollRect->setRows(WeeklyRewardScript::GET_LIST(selectedKind),
                          [this](WeeklyRewardKindUIData& row, const TableRow<WeeklyRewardScript>& script) {
                            row.SetData(*script, script->id == selectedID);
                          });
}

void WeeklyRewardKindUIManager::SetSelected(int id) {
  selectedID = id;
  const int kind = WeeklyRewardScript::GET(id)->kind;
  std::exchange(selectedKind, kind) == kind ? loopScrollRect->redraw() : InitList();
}

void WeeklyRewardKindUIManager::OnClickPrevKind() { InitKind(selectedKind == 1 ? kindCount : selectedKind - 1); }

void WeeklyRewardKindUIManager::OnClickNextKind() { InitKind(selectedKind % kindCount + 1); }

void WeeklyRewardRankingUIData::SetData(const RewardRankUser& ranked, bool isSelected) {
  user = ranked;
  Rank->setText(placeText(user.rank));
  NickName->setText(user.nickname);
  Score->setText(written(user.score));
  Choice->setActive(isSelected);
}

void WeeklyRewardRankingUIManager::InitList(const std::vector<RewardRankUser>& players) {
  selectedNickname.clear();
  NoListPanel->setActive(players.empty());
  loopScrollRect->setRows(players, [this](WeeklyRewardRankingUIData& row, const RewardRankUser& player) {
    row.SetData(player, player.nickname == selectedNickname);
  });
  loopScrollRect->setVertical(1);
}

void WeeklyRewardRankingUIManager::InitMyRank(int place, int score) {
  MyRank->setActive(place > ranking::listedPlaces);
  MyRankingRank->setText(placeText(place));
  MyRankingNickname->setText(UserData::Instance()->Nickname);
  MyRankingScore->setText(written(score));
}

void WeeklyRewardRankingUIManager::SetSelected(const std::string& nickname) {
  selectedNickname = nickname;
  loopScrollRect->redraw();
}
