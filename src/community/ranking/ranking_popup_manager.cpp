#include "community/ranking/ranking_popup_manager.h"

#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/ui_define.h"
#include "core/ui/variable_screen.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(RankingPopupManager)
REGISTER(RankingDescText)

namespace {

constexpr std::size_t mostRows = 30;

}  // namespace

void RankingPopupManager::SetRankingList(RANKING_KIND kind, const std::vector<TopRanking>& list) {
  std::vector<DescText::Entry> entries;
  for (std::size_t i = 0; i < std::min(list.size(), mostRows); ++i)
    entries.push_back({int(i) + 1, list[i], kind == DEFENCE});
  const Ref<RankingPopupManager> popup = findPath("/UI/PopCanvas/RankingPopup")->get<RankingPopupManager>();
  popup->object().get<VariableScreen>()->Show();
  popup->NoRanking->setActive(entries.empty());
  popup->Rows->setRows<DescText>(std::move(entries));
  popup->Rows->setVertical(1);
}

void RankingDescText::SetData(const Entry& entry) {
  Medal->setSprite(std::size_t(entry.rank) <= medals.size() ? medals[std::size_t(entry.rank - 1)] : nullptr);
  Rank->setText(format(Lang::MSG("LEAGUE_RANK"), entry.rank));
  Nickname->setText(plainText(entry.player.nickname));
  Desc->setText(format(Lang::MSG("BATTLE_RESULT_POINT"), UIDefine::POINT_WITH_K(entry.player.s)));
  MaxRound->setText(entry.hasRound ? format(Lang::MSG("DEFENCE_LAST_ROUND"), entry.player.d_r) : "");
  Own->setActive(entry.player.nickname == UserData::Instance()->Nickname);
}
