#include "community/clan/clan_joining.h"

#include "community/clan/clan_data.h"
#include "core/base/interruptions.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "engine/base/format.h"
#include "lobby/ui_view_manager.h"
#include "net/requests/clan_requests.h"

using namespace engine;

void joinResult(bool isOpen, const std::string& clanName, const std::string& master) {
  ClanData::Instance()->setClanData(clanName, master, !isOpen);
  if (isOpen) return welcomeToClan(format(Lang::MSG("ClanSuccessVisible"), plainText(clanName)));
  PopupMessage::MSG({}, "", format(Lang::MSG("ClanSuccessUnVisible"), plainText(clanName)));
}

void updateOwnClan(const std::string& clanName, const std::string& master, bool waits) {
  if (!waits && ClanData::Instance()->state == ClanData::JoinWait) return joinResult(true, clanName, master);
  ClanData::Instance()->setClanData(clanName, master, waits);
}

void askWhetherLetIn() {
  if (ClanData::Instance()->state != ClanData::JoinWait) return;
  ClanList::Request(0, [](const ClanList& reply) {
    if (!reply.IsSucceed() || !reply.my_clan || reply.my_clan->wait || !mayInterrupt(Interruption::Notice)) return;
    updateOwnClan(reply.my_clan->name, reply.my_clan->master_nickname, false);
  });
}

void welcomeToClan(const std::string& words) {
  PopupMessage::MSG({}, "", words, true, [] {
    if (const Ref<UIViewManager> views = UIViewManager::Instance()) views->GoView(View::clan_main);
  });
}
