/*
 * Draws one party member and carries out the master's two commands on him. Both forms share the
 * base class: show() stores the nickname and fills the texts and faces, and ask() puts a question
 * that, on "yes", calls confirmed() and then the party manager. The panel follows changes of the
 * party by itself, while the card shows what SetUser last gave it.
 */
#include "modes/war_island/conquest/conquest_member_info.h"

#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "core/ui/prefer_no.h"
#include "core/ui/variable_screen.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "modes/war_island/conquest/conquest_texts.h"

using namespace engine;
using Party = ConquestPartyManager;

REGISTER(ConquestMemberDisplay)
REGISTER(ConquestMemberInfo)
REGISTER(ConquestPartyUser)

namespace {
Party& party() { return *Party::Instance(); }
}  // namespace

void ConquestMemberDisplay::show(const Party::PartyUserData& member) {
  const bool hasClan = !member.clanname.empty();
  // The nickname is stored unchanged, because it is compared with others and passed to the party
  // manager. plainText() is only applied for display.
  shown = member.nickname;
  Nickname->setText(plainText(shown));
  Nickname->setColor(ZQColor::GetColor(party().IsPartyMaster(shown) ? ZQColor::YELLOW : ZQColor::NORMAL));
  Contribute->setText(format("({0})", member.contribute));
  Clanname->setText(format("[{0}]", hasClan ? plainText(member.clanname) : Lang::MSG("INDEPENDENT")));
  Clanname->setColor(ZQColor::GetColor(hasClan ? ZQColor::BLUE : ZQColor::NORMAL_DARK));
  // The number of pictures sets the range, not the number of heroes, so modelAt() must cope with
  // an index past the last hero.
  for (std::size_t i = 0; i < Face.size(); ++i)
    Face[i]->setSprite(HeroFace::GET_FACE_SPRITE(conquest::modelAt(member, i)));
}

void ConquestMemberDisplay::OnClickBanish() { ask("BANISH", "CONQUEST_BANISH_QUESTION", &Party::BanishUser); }

void ConquestMemberDisplay::OnClickDelegate() {
  ask("DELEGATE", "CONQUEST_MASTER_DELEGATE_QUESTION", &Party::DelegateUser);
}

void ConquestMemberDisplay::ask(const char* titleKey, const char* questionKey,
                                void (Party::*action)(const std::string&)) {
  // The lambda holds its own copy of the nickname. If the question was about one member and the
  // display has since moved to another, "yes" still concerns the first.
  const auto act = whileAlive([this, action, nickname = shown] {
    confirmed();
    (party().*action)(nickname);
  });
  preferNo(
      PopupMessage::QUESTION({}, Lang::MSG(titleKey), format(Lang::MSG(questionKey), plainText(shown)), "", true, act));
}

// ---- Panel

void ConquestMemberInfo::onCreated() { listen(Party::OnChangeUserData, &ConquestMemberInfo::followParty); }

void ConquestMemberInfo::SetData(const Party::PartyUserData& member) {
  show(member);
  // Set anew with each update, as the player may become master, or cease to be, while the panel is
  // open.
  for (const GameObject& button : {Banish, Delegate}) button->setActive(party().IsPartyMaster());
}

// Looks the member up again by nickname. If he is no longer in the party, the panel closes.
void ConquestMemberInfo::followParty() {
  if (const Party::PartyUserData* const member = party().member(shown)) return SetData(*member);
  confirmed();
}

void ConquestMemberInfo::confirmed() {
  if (activeAndEnabled()) object().get<VariableScreen>()->Done();
}

// ---- Card

void ConquestPartyUser::SetUser(const Party::PartyUserData* member) {
  UserPanel->setActive(member != nullptr);
  InvitePanel->setActive(!member);
  ChatPanel->setActive(false);
  ActionPanelActive(false);
  // An empty nickname marks the free place, and OnClickPanel relies on it.
  if (!member) return shown.clear();
  show(*member);
  Master->setActive(party().IsPartyMaster(shown));
  // Gray means not ready. The master never appears gray, and since this reads Master->active(),
  // the line above has to come first.
  Ready->setMaterial(Master->active() || member->isReady ? nullptr : grayMaterial);
}

void ConquestPartyUser::ActionPanelActive(bool on) {
  ActionPanel->setActive(on);
  for (const Ref<Image>& face : Face)
    face->setColor(on ? ZQColor::GetColor(ZQColor::NORMAL_DARK, 0.5f) : Color::rgb(0xFFFFFF));
}

void ConquestPartyUser::OnClickPanel() {
  // The buttons are for the master, and only on another member's card.
  if (shown.empty() || shown == UserData::Instance()->Nickname || !party().IsPartyMaster()) return;
  ActionPanelActive(!ActionPanel->active());
}

void ConquestPartyUser::OnChat(const std::string& text) {
  // While the buttons are open, a phrase is dropped, not kept for later.
  if (ActionPanel->active()) return;
  ChatText->setText(plainText(text));
  ChatPanel->setActive(true);
  ChatPanel->get<Animator>()->play("OnChat");
}
