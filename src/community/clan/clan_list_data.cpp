#include "community/clan/clan_list_data.h"

#include "community/clan/clan_crest.h"
#include "community/clan/clan_data.h"
#include "community/clan/clan_guest_view.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/zq_color.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(ClanListData)

void ClanListData::setData(const ListedClan& clan, bool isSelected) {
  clanData = clan;
  const ClanData& own = *ClanData::Instance();
  const bool isOwn = clan.name == own.clan_name;
  ClanMark->setActive(isOwn);
  Crest->setSprite(crestOf(clan.name));
  ClanName->setText(plainText(clan.name));
  ClanName->setColor(ZQColor::GetColor(isOwn ? ZQColor::YELLOW : ZQColor::NORMAL));
  Greeting->setText(clan.msg.empty() ? noGreeting(clan) : plainText(clan.msg));
  Greeting->setColor(ZQColor::GetColor(clan.msg.empty() ? ZQColor::NORMAL_DARK : ZQColor::NORMAL));
  Owner->setText(plainText(clan.master_nickname));
  Condition->setText(Lang::MSG(clan.visible ? "PUBLIC" : "PRIVATE"));
  PersonCount->setText(std::to_string(clan.user_count));
  PersonCountMax->setText("/ " + std::to_string(ClanData::CLAN_JOIN_COUNT_MAX));

  Select->setActive(isSelected);
  Join->setActive(isSelected && own.state == ClanData::None);
  Cancel->setActive(isOwn && own.state == ClanData::JoinWait);
}

std::string ClanListData::noGreeting(const ListedClan& clan) {
  return Lang::MSG(clan.visible ? "CLAN_GREETING_NOT_REGISTER1" : "CLAN_GREETING_NOT_REGISTER2");
}

ClanGuestView& ClanListData::view() const { return *object().getInParents<ClanGuestView>(); }

void ClanListData::OnClickClan() { view().onClickClan(clanData.seq); }
void ClanListData::OnClickJoin() { view().onClickClanJoin(clanData); }
void ClanListData::OnClickCancel() { view().onClickJoinCancel(); }
void ClanListData::OnClickInfo() { view().onClickInfo(clanData); }
void ClanListData::OnClickGreeting() { view().onClickShowGreeting(clanData); }
