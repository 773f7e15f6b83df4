// A mail in the mailbox's list. Rows show other mails as the list scrolls, so the state of a mail is kept here.
#pragma once

#include "core/base/game_object.h"
#include "data/player/message_data.h"

struct ListedMail {
  MessageData data;
  bool isTaken = false;

  bool isFromOperators() const;
  std::string placeData() const;  // details of where the mail came from, for the history
  double secondsLeft() const;
};

class Message : public engine::Component {
  COMPONENT(Message, engine::Component)

  void SetData(const engine::SharedRef<ListedMail>& listed);
  void ClickGet();
  void ClickShow();  // opens a mail of the operators, which is read before its gifts are taken
  OPERATIONS(ClickGet, ClickShow)

  engine::Ref<engine::Image> KindIcon;
  engine::Ref<engine::Text> Title, TitleDesc, RemainTime;
  GameObject ResourcesGroup, Resource;  // Resource is the template of the attachments in ResourcesGroup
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
