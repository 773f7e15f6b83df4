/*
 * Fills a row of the clan's chat and keeps its age current. The row stores only the kind and the
 * time of arrival, from which showTime writes the text at once and then every minute.
 */
#include "community/clan/chat.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/plain_text.h"
#include "data/player/user_data.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(Chat)

namespace {

constexpr Color NoticeColor{0.73f, 0.61f, 0.38f, 1}, MyColor{1, 0.75f, 0, 1}, UserColor{0.86f, 0.86f, 0.86f, 1};
constexpr float minute = 60;

}  // namespace

void Chat::onCreated() { every(minute, minute, &Chat::showTime); }

void Chat::setData(const ClanData::ChatData& line) {
  kind = line.kind;
  time = line.msg_date;
  const bool isNotice = kind == ClanData::Notice, isOwn = line.nickname == UserData::Instance()->Nickname;
  Nickname->setText("[" + plainText(line.nickname) + "]");
  Nickname->setColor(isNotice ? NoticeColor : isOwn ? MyColor : UserColor);
  // The message has been prepared by ClanData, but the nickname is raw and needs plainText above.
  contentText->setText(line.msg);
  contentText->setColor(isNotice ? NoticeColor : UserColor);
  timeText->object().setActive(!isNotice);
  // Needs the kind and time set above; otherwise a new row would show no age until the next
  // minute.
  showTime();
}

void Chat::showTime() {
  timeText->setText(kind == ClanData::Recent ? Lang::MSG("RECENT_CHAT") : timeSince(GetWriteTime()));
}

std::int64_t Chat::GetWriteTime() const { return std::int64_t(Date::utcNow().toUnix()) - time; }
