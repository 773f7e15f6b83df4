// The mailbox's page of notices. The device stores their titles; the server sends a text when its notice is opened.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "data/records/record_types.h"

class NoticeView : public engine::Component {
  COMPONENT(NoticeView, engine::Component)

  static bool hasUnread();

  void init(const std::string& number);  // number of the notice to open; other texts open none
  void SetNoticeList(int number);
  void open(int number);

  engine::Ref<engine::List> NoticeRows;
  GameObject Nomessage;
  FIELDS(NoticeRows, Nomessage)

  void onCreated() override;

 private:
  void showRows();
};

class Notice : public engine::Component {
  COMPONENT(Notice, engine::Component)

  void SetData(const RecordTypes::NoticeData& notice);
  void OnClickNotice();
  OPERATIONS(OnClickNotice)

  engine::Ref<engine::Text> desc, date;
  GameObject newIcon;
  FIELDS(desc, date, newIcon)

 private:
  int number = 0;
};
