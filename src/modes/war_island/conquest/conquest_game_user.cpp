#include "modes/war_island/conquest/conquest_game_user.h"

#include <array>

#include "core/ui/plain_text.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/tables/macro_script.h"
#include "engine/motion/animator.h"
#include "engine/ui/text.h"
#include "modes/war_island/conquest/conquest_texts.h"

using namespace engine;
using Party = ConquestPartyManager;

REGISTER(ConquestGameUser)

namespace {

constexpr float phraseTime = 4;  // seconds
constexpr std::array borderByState{ZQColor::NORMAL_DARK, ZQColor::YELLOW, ZQColor::BLUE, ZQColor::YELLOW, ZQColor::RED};

}  // namespace

void ConquestGameUser::onCreated() {
  IconNumber->setText(std::to_string(index + 1));
  listen(Party::OnChangeNoAction, &ConquestGameUser::OnChangeNoAction);
}

void ConquestGameUser::SetData(const Party::PartyUserData* member, bool isPlus) {
  if (!member || !shows(member->nickname)) {
    hideMacro();
    ReadyCount->setText("");
  }
  userData = member ? std::optional(*member) : std::nullopt;
  UserName->setText(member ? plainText(member->nickname) : "");
  UserContribute->setText(member ? std::to_string(member->contribute) : "");
  UserContribute->object().parent()->setActive(member != nullptr);
  object().setActive(member || isPlus);
  setIcon();
}

bool ConquestGameUser::isOwn() const { return shows(UserData::Instance()->Nickname); }

ConquestGameUser::UserState ConquestGameUser::state() const {
  const Party& party = *Party::Instance();
  if (!userData) return None;
  if (party.IsPartyMaster(userData->nickname)) return Master;
  if (userData->isBadConnect) return BadConnect;
  return userData->isReady && party.NowState != Party::Game ? Ready : Normal;
}

void ConquestGameUser::setIcon() {
  const UserState now = state();
  const bool isAwaited = now == Normal && isOwn() && Party::Instance()->NowState != Party::Game;
  IconPlus->setActive(now == None);
  IconMaster->setActive(now == Master);
  IconError->setActive(now == BadConnect);
  ReadyPanel->setActive(now == Ready);
  IconReady->setActive(isAwaited);
  IconNumber->object().setActive(now != None && now != BadConnect);
  IconNumber->setColor(ZQColor::GetColor(isAwaited ? ZQColor::NORMAL_DARK : ZQColor::NORMAL));
  IconBorder->setColor(ZQColor::GetColor(borderByState[now]));
  if (!isAwaited) ReadyCount->setText("");
}

void ConquestGameUser::OnChangeNoAction(int time, bool isOn) {
  ReadyCount->setText(isOn && isOwn() ? conquest::clockText(time) : "");
}

void ConquestGameUser::OnReciveMacro(int macroId) {
  const TableRow<MacroScript> phrase = MacroScript::GET(macroId);
  if (!phrase) return;
  hideMacro();
  MacroText->setText(phrase->desc);
  MacroPanel->setActive(true);
  MacroPanel->get<Animator>()->play("OnChat");
  after(phraseTime, &ConquestGameUser::hideMacro);
}

void ConquestGameUser::hideMacro() {
  cancel(&ConquestGameUser::hideMacro);
  if (MacroPanel) MacroPanel->setActive(false);
}
