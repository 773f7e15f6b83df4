/*
 * Fills one row of the world chat and handles clicks on it. SetData stores the line, and the click
 * handlers work from this copy: the nickname switches between the time and the report button, and
 * the text can open the page of a review or a weekly reward. These pages need the lobby's
 * UIViewManager, so in other scenes such a line is only text.
 */
#include "community/chat/game_chat.h"

#include "app/game_master.h"
#include "community/book/book_view.h"
#include "core/sound/sound_manager.h"
#include "core/ui/plain_text.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/ui/text.h"
#include "lobby/ui_view_manager.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rewards/weekly/weekly_reward_view.h"

using namespace engine;

REGISTER(GameChat)

namespace {

void playTouch() {
  if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->PlayUISound(SoundManager::button_touch);
}

void openReview(UIViewManager& views, const std::string& data) {
  const std::vector<int> ids = ChattingPopupManager::reviewedHeroes(data);
  const std::string page = ids.size() == 1
                               ? BookView::BuildInitData(ids[0], false, 0)
                               : BookView::BuildInitData(ids.at(0), ids.at(1), ids.at(2), ids.at(3), ids.at(4));
  // If the book is already the current view, it is initialised again with the new page.
  if (views.NowView() == View::book)  // PushView wouldn't open it a second time
    views.ViewList.at(std::size_t(View::book))->Init(page);
  else
    views.PushView(View::book, page);
}

void openWeeklyReward(UIViewManager& views, const std::string& data) {
  // The results are used without checks, because MAKE_CHAT_DATA creates a line of this kind only
  // after weekRewardWords has found its reward.
  const auto reward = WeeklyRewardScript::GET(parseInt(data).value());
  views.GoView(View::weekly_reward, WeeklyRewardView::BuildInitData(0, reward->kind, reward->id));
}

}  // namespace

void GameChat::SetData(const ChattingPopupManager::ChatData& line) {
  // Must come first, because isOwn and leadsSomewhere read the stored line.
  chatData = line;
  Nickname->setText(plainText(line.nickname));
  Nickname->setColor(ZQColor::GetColor(isOwn() ? ZQColor::YELLOW : ZQColor::NORMAL));
  const bool isTyped = line.kind == ChattingPopupManager::Normal;
  // Only typed text goes through plainText. Announcements are composed on this device and may
  // contain colour markup, which has to survive.
  Contents->setText(isTyped ? plainText(line.contents) : line.contents);
  Contents->setStyle(isTyped ? "small" : "quiet");
  Time->setText(toText(Date::fromUnix(double(line.time)).toLocal(), "HH:mm"));
  Lead->setActive(leadsSomewhere());
  offerReport(false);
}

bool GameChat::isOwn() const { return chatData.nickname == UserData::Instance()->Nickname; }

// The report button and the time take turns: exactly one of them is active.
void GameChat::offerReport(bool isOffered) {
  Declare->setActive(isOffered);
  Time->object().setActive(!isOffered);
}

void GameChat::OnClickNickname() {
  // The player's own lines and announcements can't be reported.
  if (isOwn() || chatData.kind != ChattingPopupManager::Normal) return;
  playTouch();
  offerReport(!Declare->active());
}

void GameChat::OnClickDeclare() {
  playTouch();
  ChattingPopupManager::Instance()->OnClickDeclare(chatData);
}

bool GameChat::leadsSomewhere() const {
  return (chatData.kind == ChattingPopupManager::Review || chatData.kind == ChattingPopupManager::WeekReward) &&
         GameMaster::Instance()->LoadedScene == GameMaster::UIFLOW && UIViewManager::Instance();
}

void GameChat::OnClickChat() {
  // Tested again at the click, because the scene may have changed since SetData set the mark.
  if (!leadsSomewhere()) return;
  playTouch();
  if (chatData.kind == ChattingPopupManager::Review)
    openReview(*UIViewManager::Instance(), chatData.data);
  else
    openWeeklyReward(*UIViewManager::Instance(), chatData.data);
  ChattingPopupManager::Instance()->CloseChattingPanel();
}
