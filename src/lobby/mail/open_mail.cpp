#include "lobby/mail/open_mail.h"

#include "core/tables/lang.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "lobby/mail/attachments.h"
#include "rewards/resource_cell.h"

using namespace engine;

PopupMessageGM::Box openMail(const MessageData& mail, PopupPanel::Action take, bool mayLeave) {
  const PopupMessageGM::Box box = PopupMessageGM::SHOW({}, mail.sender, mail.contents, true, std::move(take), mayLeave);
  for (const RecordTypes::ItemInfo& item : attachmentsOf(mail)) {
    const GameObject cell = copy(box->Resource, box->ResourcesGroup);
    fillResourceCell(*cell, item, RecordTypes::isAmount(item.kind) ? "\n" : " ");
    cell->setActive(true);
    box->ResourcesGroup->setActive(true);
  }
  box->ButtonLabel->setText(Lang::MSG("Receive"));
  return box;
}
