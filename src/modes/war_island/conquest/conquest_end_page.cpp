#include "modes/war_island/conquest/conquest_end_page.h"

#include <algorithm>

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/plain_text.h"
#include "engine/base/format.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_texts.h"
#include "rewards/popup_reward.h"
#include "rules/grades.h"

using namespace engine;
using Party = ConquestPartyManager;

REGISTER(ConquestEndMember)
REGISTER(ConquestEndPage)

void ConquestEndMember::SetData(const ConquestGameData::Member& member, const std::string& model, bool isBest) {
  Figure->object().setActive(!model.empty());
  if (!model.empty()) Figure->setSprite(Resources::Load<Sprite>("hero/" + model));
  Nickname->setText(plainText(member.nickname));
  Contribute->setText(std::to_string(member.stars));
  Battles->setText(format(Lang::MSG("CONQUEST_END_BATTLES"), member.victories, member.battles));
  Crown->setActive(isBest);
}

void ConquestEndPage::SetData(const ConquestGameManager::Result& result) {
  const auto conquered = std::ranges::count_if(result.game.stages, &ConquestGameManager::isConquered);
  const std::string grade(conquestGrades.at(std::size_t(Party::Instance()->rank)));
  Title->setText(Lang::MSG(result.won ? "CONQUEST_END_WON" : "CONQUEST_END_TIME"));
  Summary->setText(format(Lang::MSG("CONQUEST_END_STAGES"), format(Lang::MSG("Grade"), grade), conquered,
                          result.game.stages.size()));
  Gold->setText(written(result.gold));
  if (result.box >= 1 && result.box <= int(BoxSprite.size()))
    BoxImage->setSprite(BoxSprite[std::size_t(result.box - 1)]);
  mod = result.mod;
  BoxButton->setInteractable(mod > 0);
  BoxDesc->setText(Lang::MSG(mod > 0      ? "CONQUEST_END_BOX"
                             : result.won ? "CONQUEST_END_NO_SHARE"
                                          : "CONQUEST_END_NO_BOX"));

  // Sorted by contribution, the highest first.
  std::vector<ConquestGameData::Member> members = result.game.members;
  std::ranges::stable_sort(members, std::greater(), &ConquestGameData::Member::stars);
  const std::vector<std::string> models = conquest::representativesOf(Party::Instance()->UserList);
  for (std::size_t place = 0; place < Members.size(); ++place) {
    Members[place]->object().setActive(place < members.size());
    if (place >= members.size()) continue;
    const ConquestGameData::Member& member = members[place];
    const auto user = std::ranges::find(Party::Instance()->UserList, member.nickname, &Party::PartyUserData::nickname);
    const auto index = std::size_t(user - Party::Instance()->UserList.begin());
    Members[place]->SetData(member, index < models.size() ? models[index] : "", place == 0 && member.stars > 0);
  }
}

// The box's content has been credited already.
void ConquestEndPage::OnClickBox() {
  BoxButton->setInteractable(false);
  BoxDesc->setText(Lang::MSG("CONQUEST_END_BOX_OPENED"));
  PopupReward::OPEN({}, PopupReward::OpenType::leagueBox, false, "", PopupReward::ResourceType::Mod, mod, {});
}

void ConquestEndPage::OnClickLeave() { Party::Instance()->ExitParty(); }
