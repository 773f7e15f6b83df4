// Developer scene that shows the cards of a conquest's party, as its master sees them. Opened with --scene PartyCards.
#include "core/assets/resources.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "modes/war_island/conquest/conquest_member_info.h"

using namespace engine;

namespace {

// Fills the ConquestPartyManager by hand and copies one card for each member, then one without a
// member.
struct PartyCards : Component {
  LOCAL_COMPONENT(PartyCards, Component)

  void onCreated() override {
    UIDataManager::Instance()->Init();
    ConquestPartyManager& party = *ConquestPartyManager::Instance();
    // User and master get the same nickname, which makes the cards appear as the master sees them.
    party.masterNickname = UserData::Instance()->Nickname = "Rowan";
    party.UserList = {{"Rowan", "Marginalia", {1, 2, 3, 4, 5}, {}, 120},
                      {"Doodle", "Marginalia", {6, 7, 8, 9, 10}, {}, 45, true},
                      {"Wren", "", {11, 12, 13, 14, 15}, {}}};
    // The reference matters: SetUser gets the address of the entry in the party's own list, while
    // a copy would be gone after each pass.
    for (const auto& member : party.UserList) addCard(member.nickname)->SetUser(&member);
    addCard("Free")->SetUser(nullptr);
  }

 private:
  Ref<ConquestPartyUser> addCard(const std::string& name) const {
    const GameObject card = copy(Resources::Load<SceneObject>("ConquestPartyUser"), object());
    card->name = name;
    return card->get<ConquestPartyUser>();
  }
};

}  // namespace
