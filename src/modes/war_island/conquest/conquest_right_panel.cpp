#include "modes/war_island/conquest/conquest_right_panel.h"

#include "community/clan/clan_data.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/animated_panel.h"
#include "core/ui/plain_text.h"
#include "core/ui/tab_bar.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/tables/macro_script.h"
#include "engine/base/format.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "modes/war_island/conquest/conquest_texts.h"
#include "rules/conquest.h"
#include "rules/grades.h"

using namespace engine;

REGISTER(ConquestRightPanel)
REGISTER(ConquestRecord)

namespace {

ConquestPartyManager& party() { return *ConquestPartyManager::Instance(); }

Ref<Text> addButton(const GameObject& prototype, const GameObject& list, const std::string& name,
                    std::function<void()> action) {
  const GameObject row = copy(prototype, list);
  row->name = name;
  row->get<Button>()->clicked.add(std::move(action));
  row->setActive(true);
  return row->get<Text>();
}

}  // namespace

void ConquestRightPanel::onCreated() {
  listen(ConquestGameManager::OnAddRecordData, &ConquestRightPanel::OnAddRecordData);
  listen(ConquestPartyManager::OnChangeUserData, &ConquestRightPanel::setUserData);
  listen(ClanData::OnChangeClanMember, &ConquestRightPanel::OnChangeClanMember);
  setMacro();
}

void ConquestRightPanel::onEnabled() {
  const ClanData& clan = *ClanData::Instance();
  setUserData();
  while (RecordScrollContent->childCount() > 0) destroy(RecordScrollContent->child(0));
  for (const ConquestGameManager::Record& record : ConquestGameManager::Instance()->Records) OnAddRecordData(record);
  guests.clear();
  if (clan.state == ClanData::Join) guests.insert(clan.connect_member_list.begin(), clan.connect_member_list.end());
  showGuests();
}

// ---- Opening and closing

void ConquestRightPanel::Show() {
  if (!Sheet->isOpen()) Sheet->open();
}

void ConquestRightPanel::Hide() { Sheet->close(); }

void ConquestRightPanel::OnClickRight() { Sheet->isOpen() ? Hide() : Show(); }

void ConquestRightPanel::OnClickDivisionButton(PanelDivision division, bool isShow) {
  isShow ? Show() : Sheet->closeAtOnce();
  Tabs->select(division);
  for (int tab = Box; tab <= Macro; ++tab) {
    const Color tint = ZQColor::GetColor(tab == division ? ZQColor::NORMAL : ZQColor::NORMAL_DARK);
    Tabs->tab(tab)->find("Icon")->get<Image>()->setColor(tint);
  }
}

// ---- Tabs

void ConquestRightPanel::OnClickBox() { BoxLock->setActive(false); }

void ConquestRightPanel::setUserData() {
  Title->setText(
      titleWithPart(Lang::MSG("CONQUEST"), format(Lang::MSG("Grade"), conquestGrades.at(std::size_t(party().rank)))));
  const ConquestPartyManager::PartyUserData* const own = party().member(UserData::Instance()->Nickname);
  if (own && own->reward >= 1 && own->reward <= int(BoxSprite.size()))
    BoxImage->setSprite(BoxSprite[std::size_t(own->reward - 1)]);

  const int together = party().GetSameClanCount();
  int needed = conquest::leastClanMembers;
  for (const Ref<Text>& bond : {PartyBuff3, PartyBuff4, PartyBuff5}) {
    const int buff = conquest::clanPartyBuffs.at(std::size_t(needed - conquest::leastClanMembers));
    const std::string name = format(Lang::MSG(format("CONQUEST_PARTY_BUFF{0}", needed)), needed);
    bond->setText(name + "\n" + conquest::buffText(buff));
    bond->setColor(ZQColor::GetColor(together >= needed++ ? ZQColor::YELLOW : ZQColor::NORMAL_DARK));
  }
}

void ConquestRightPanel::setMacro() {
  for (const TableRow<MacroScript>& phrase : MacroScript::GET_LIST(MacroScript::Conquest)) {
    const auto say = [id = phrase->id] { party().SendMacroChat(id); };
    addButton(MacroPrototype, MacroScrollContent, std::to_string(phrase->id), say)->setText(phrase->name);
  }
}

void ConquestRightPanel::OnChangeClanMember(const std::string& nickname, bool connect) {
  if (connect)
    guests.insert(nickname);
  else
    guests.erase(nickname);
  showGuests();
}

void ConquestRightPanel::showGuests() {
  guests.erase(UserData::Instance()->Nickname);
  while (InviteScrollContent->childCount() > 0) destroy(InviteScrollContent->child(0));
  for (const std::string& nickname : guests) {
    const Ref<Text> label =
        addButton(InvitePrototype, InviteScrollContent, nickname, [nickname] { party().InviteUser(nickname); });
    const bool leadsClan = nickname == ClanData::Instance()->master_nickname;
    label->setText(plainText(nickname));
    label->setColor(ZQColor::GetColor(leadsClan ? ZQColor::YELLOW : ZQColor::NORMAL));
  }
  InviteNoClan->setActive(ClanData::Instance()->state != ClanData::Join);
  InviteNobody->setActive(guests.empty() && !InviteNoClan->active());
}

void ConquestRightPanel::OnAddRecordData(const ConquestGameManager::Record& record) {
  const GameObject row = copy(RecordPrototype, RecordScrollContent);
  row->get<ConquestRecord>()->SetData(record.id, record.result, record.nickname, record.time);
  row->toFirstSibling();
  row->setActive(true);
}

void ConquestRecord::SetData(int id, bool isWin, const std::string& nickname, Date time) {
  const TableRow<ConquestScript> stage = ConquestScript::GET(id);
  const ConquestScript::StageKind kind = stage ? stage->stage_kind : ConquestScript::None;
  Icon->setSprite(conquest::iconOf(stage ? *stage : ConquestScript(), false));
  Title->setText(format("[{0}]", conquest::kindName(kind)));
  Stage->setText(stage ? stage->name : "");
  Result->setText(ZQColor::SetColorHtml(isWin ? ZQColor::YELLOW : ZQColor::RED,
                                        Lang::MSG(isWin ? "CONQUEST_RECORD_WON" : "CONQUEST_RECORD_LOST")));
  Nickname->setText(plainText(nickname));
  Time->setText(format("{0:hh:mm}", time.toLocal()));
}
