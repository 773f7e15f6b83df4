// A row of the mailbox. Rows change their mail as the list scrolls, so what becomes of a mail is kept with the mail.
#pragma once

#include "core/base/game_object.h"
#include "data/player/message_data.h"

struct ListedMail {
  MessageData data;
  bool isTaken = false;

  bool isFromOperators() const;
  std::string placeData() const;  // what the history keeps beside its place
  double secondsLeft() const;
};

class Message : public engine::Component {
  COMPONENT(Message, engine::Component)

  void SetData(const engine::SharedRef<ListedMail>& listed);
  void ClickGet();
  void ClickShow();  // a letter of the operators is read first
  OPERATIONS(ClickGet, ClickShow)

  engine::Ref<engine::Image> KindIcon;
  engine::Ref<engine::Text> Title, TitleDesc, RemainTime;
  GameObject ResourcesGroup, Resource;  // the second is the pattern of the chips in the first
  engine::Ref<engine::Button> GetButtonObject, ShowButtonObject;
  GameObject MessageGetEffect;
  FIELDS(KindIcon, Title, TitleDesc, RemainTime, ResourcesGroup, Resource, GetButtonObject, ShowButtonObject,
         MessageGetEffect)

  void onCreated() override;

 private:
  void showOrigin();
  void showAttachments();
  void showTimeLeft();

  engine::SharedRef<ListedMail> mail;
};
