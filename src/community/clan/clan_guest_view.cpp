#include "community/clan/clan_guest_view.h"

#include "community/clan/clan_data.h"
#include "community/clan/clan_info_view.h"
#include "community/clan/clan_joining.h"
#include "community/clan/clan_list_data.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "core/ui/variable_screen.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/base/utf16.h"
#include "engine/ui/button.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"
#include "lobby/ui_view_manager.h"
#include "rules/errors.h"
#include "rules/names.h"

using namespace engine;

REGISTER(ClanGuestView)

namespace {

constexpr int LIST_VIEW_COUNT = 6;  // visible rows

bool canPayFounding() { return UserData::Instance()->Gold >= ClanData::CLAN_CREATE_PRICE; }

// Returns the reason why no clan can be founded with that name; empty if it can.
std::string objectionTo(const std::string& name) {
  const std::size_t length = utf16Length(name);
  if (length == 0) return Lang::MSG("SelectClanName");
  if (!names::isReadable(toUtf16(name)) || name.find(' ') != name.npos) return Lang::ERROR_MSG(int(Error::BadName));
  if (length > ClanData::CLAN_NAME_MAX) return Lang::MSG("ClanCreateFail2");
  return canPayFounding() ? "" : Lang::MSG("ClanCreateFail1");
}

}  // namespace

void ClanGuestView::onCreated() { ClanListContent->pulledPastEnd.add(this, &ClanGuestView::ListChangeHandler); }

void ClanGuestView::onDisabled() { GreetingMsg->setActive(false); }

// ---- List

// Requests the first page. The present rows stay until it arrives.
void ClanGuestView::reload() {
  selected.reset();
  showFounding();
  requestPage(0);
}

void ClanGuestView::ListChangeHandler() {
  if (!HttpAgent::awaited<ClanList>() && !clanList.empty() && ClanListContent->rowCount() > LIST_VIEW_COUNT)
    requestPage(clanList.back().seq);
}

void ClanGuestView::requestPage(std::int64_t behind) {
  ClanList::Request(behind, whileAlive([this, behind](const ClanList& page) {
                      if (!page.IsSucceed()) return;
                      if (behind == 0) clanList.clear();
                      addClanList(page);
                      if (behind == 0) ClanListContent->show(0);  // the player's own clan is at the top
                    }));
}

void ClanGuestView::addClanList(const ClanList& page) {
  setMyClanData(page.my_clan);
  clanList.insert(clanList.end(), page.list.begin(), page.list.end());
  showClans();
}

void ClanGuestView::setMyClanData(const std::optional<ListedClan>& own) {
  myClan = own;
  const ListedClan now = own.value_or(ListedClan());
  ClanData::Instance()->setClanData(now.name, now.master_nickname, now.wait);
}

void ClanGuestView::showClans() {
  std::vector<ListedClan> rows;
  if (myClan) rows.push_back(*myClan);
  std::ranges::copy_if(clanList, std::back_inserter(rows),
                       [this](const ListedClan& clan) { return !myClan || clan.name != myClan->name; });
  NoClans->setActive(rows.empty());
  ClanListContent->setRows(
      std::move(rows), [this](ClanListData& row, const ListedClan& clan) { row.setData(clan, clan.seq == selected); });
  showFounding();
}

void ClanGuestView::onClickClan(std::int64_t seq) {
  selected = seq;
  ClanListContent->redraw();
}

void ClanGuestView::onClickInfo(const ListedClan& clan) {
  UIViewManager::Instance()->PushView(View::clan_info, ClanInfoView::BuildInitData(clan.name));
}

// ---- Joining and leaving

void ClanGuestView::onClickClanJoin(const ListedClan& clan) {
  const auto joined = whileAlive([this, master = clan.master_nickname](const ClanJoin& reply) {
    if (!reply.IsSucceed()) return;
    joinResult(reply.visible, reply.name, master);
    reload();
  });
  PopupMessage::QUESTION({}, plainText(clan.name), Lang::MSG("ClanJoinQuestion"), Lang::MSG("ClanJoinRequire"), true,
                         [=] { ClanJoin::Request(clan.seq, joined); });
}

void ClanGuestView::onClickJoinCancel() {
  const auto cancelled = whileAlive([this](const ClanJoinCancel& reply) {
    if (reply.IsSucceed()) ClanData::Instance()->endMembership();
    reload();
  });
  PopupMessage::QUESTION({}, "", Lang::MSG("CancelClanJoin"), "", true, [=] { ClanJoinCancel::Request(cancelled); });
}

// ---- Founding a clan

void ClanGuestView::showFounding() {
  const bool isFree = ClanData::Instance()->state == ClanData::None;
  JoinHint->setActive(isFree);
  ClanCreateButton->setInteractable(isFree);
  CreateHint->setText(isFree ? Lang::MSG("CLAN_CREATE_HINT") : Lang::MSG("CLAN_CREATE_BOUND"));
  CreatePrice->setText(written(ClanData::CLAN_CREATE_PRICE));
  CreatePrice->setColor(ZQColor::GetColor(canPayFounding() ? ZQColor::NORMAL : ZQColor::RED));
}

void ClanGuestView::ClickClanCreate() {
  const std::string name = inputClanName->text();
  if (const std::string objection = objectionTo(name); !objection.empty())
    return void(PopupMessage::MSG_WARNING({}, objection));
  ClanCreate::Request(name, !VisibleToggle->isOn(), whileAlive([this](const ClanCreate& reply) {
                        if (!reply.IsSucceed()) return;
                        welcomeToClan(Lang::MSG("ClanCreateSuccess"));
                        inputClanName->setText("");
                      }));
}

// ---- Greeting. All players can read it, the master can change it.

void ClanGuestView::onClickShowGreeting(const ListedClan& clan) {
  const bool isMaster = clan.master_nickname == UserData::Instance()->Nickname;
  GreetingTitle->setText(plainText(clan.name));
  GreetingMsgInput->setInteractable(isMaster);
  GreetingMsgInput->setPlaceholder(ClanListData::noGreeting(clan));
  GreetingMsgInput->setText(clan.msg);
  GreetingMsgChangeYesButton->setInteractable(isMaster);
  OnChangeInputGreetingMsg();
  GreetingMsg->get<VariableScreen>()->Show();
}

void ClanGuestView::OnChangeInputGreetingMsg() {
  GreetingMsgCount->setText(
      format("{0} / {1}", utf16Length(GreetingMsgInput->text()), ClanData::CLAN_GREETING_TEXT_MAX));
}

void ClanGuestView::ClickChangeGreeting() {
  if (utf16Length(GreetingMsgInput->text()) > ClanData::CLAN_GREETING_TEXT_MAX)
    return void(PopupMessage::MSG_WARNING({}, Lang::MSG("CLAN_GREETING_INPUT_MAX_ERROR")));
  ClanChangeMsg::Request(GreetingMsgInput->text(), whileAlive([this](const ClanChangeMsg& reply) {
                           if (!reply.IsSucceed()) return;
                           if (myClan) myClan->msg = reply.msg;
                           showClans();
                           GreetingMsg->get<VariableScreen>()->Done();
                         }));
}
