// Reports finds to the player's clan and to the world chat, and overclocked heroes to the world chat.
#include "community/chat/chatting_popup_manager.h"
#include "community/clan/clan_data.h"
#include "data/player/account_events.h"
#include "data/player/add_resource_data.h"
#include "data/player/hero_data.h"

namespace {

void tellOfFinds(RecordTypes::Place place, const AddResourceData& found, const std::string& data) {
  for (const int mod : found.mod) ClanData::Instance()->ReqLooting(place, mod, 0, data);
  for (const int item : found.item) ClanData::Instance()->ReqLooting(place, 0, item, data);
  ChattingPopupManager::Instance()->AddLooting(place, found, data);
}

void tellOfOverclock(const HeroData& hero, int rank, int tech) {
  if (rank == hero.Rank)
    ChattingPopupManager::Instance()->AddTechUp(hero.ID(), tech);
  else
    ChattingPopupManager::Instance()->AddRankUp(hero.ID(), rank);
}

[[maybe_unused]] const int listening[] = {AccountEvents::received.add(tellOfFinds),
                                          AccountEvents::overclocked.add(tellOfOverclock)};

}  // namespace
