// A row of the clan's chat. Shows how long ago the line was received, except for notices and for lines from before the
// player entered.
#pragma once

#include "community/clan/clan_data.h"
#include "core/base/game_object.h"

class Chat : public engine::Component {
  COMPONENT(Chat, engine::Component)

  void setData(const ClanData::ChatData& line);
  std::int64_t GetWriteTime() const;  // seconds since the line was received

  engine::Ref<engine::Text> Nickname, contentText, timeText;
  FIELDS(Nickname, contentText, timeText)

  void onCreated() override;

 private:
  void showTime();

  ClanData::ChatKind kind = ClanData::Notice;
  std::int64_t time = 0;
};
