#include "community/clan/clan_joining.h"

#include "community/clan/clan_data.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "engine/base/format.h"
#include "lobby/ui_view_manager.h"

using namespace engine;

namespace {

// Whether the lobby shows its main view or one of the views for clans. From others, players aren't taken to the clan.
bool isNearClan() {
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (!views) return false;
  const View now = views->NowView();
  return now == View::main || now == View::clan_guest || now == View::clan_info || now == View::clan_main;
}

}  // namespace

void joinResult(bool isOpen, const std::string& clanName, const std::string& master) {
  ClanData::Instance()->setClanData(clanName, master, !isOpen);
  if (isOpen) return welcomeToClan(format(Lang::MSG("ClanSuccessVisible"), plainText(clanName)));
  PopupMessage::MSG({}, "", format(Lang::MSG("ClanSuccessUnVisible"), plainText(clanName)));
}

void welcomeToClan(const std::string& words) {
  PopupMessage::MSG({}, "", words, true, [] {
    if (isNearClan()) UIViewManager::Instance()->GoView(View::clan_main);
  });
}
