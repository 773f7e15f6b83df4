#include "lobby/mail/message.h"

#include "core/base/time_util.h"
#include "core/ui/ui_define.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/mail/attachments.h"
#include "lobby/mail/message_view.h"
#include "lobby/mail/open_mail.h"
#include "rewards/history/record_view.h"
#include "rewards/resource_cell.h"

using namespace engine;

REGISTER(Message)

namespace {

constexpr float clockStep = 60;  // seconds

// With more attachments than mostNamed, only their pictures are shown.
constexpr std::size_t mostNamed = 3;
constexpr float smallChipWidth = 44, smallChipScale = 0.72f;

void shrink(SceneObject& chip) {
  chip.findByName("NameAndCount")->setActive(false);
  chip.rectangle()->setWidth(smallChipWidth);
  const GameObject picture = chip.findByName("Picture");
  picture->rectangle()->setWidth(smallChipWidth);
  picture->setLocalScale(Vec3(smallChipScale));
}

}  // namespace

bool ListedMail::isFromOperators() const { return data.kind == int(RecordTypes::Place::MessageAdmin); }

std::string ListedMail::placeData() const { return isFromOperators() ? "" : data.subject + "," + data.contents; }

double ListedMail::secondsLeft() const {
  return toSeconds(TimeUtil::ConverterServerTimeToDateTimeUTC(data.delete_date) - Date::utcNow());
}

void Message::onCreated() { every(clockStep, clockStep, &Message::showTimeLeft); }

void Message::SetData(const SharedRef<ListedMail>& listed) {
  if (std::exchange(mail, listed) != listed) {
    showOrigin();
    showAttachments();
    RemainTime->setText(UIDefine::COUNTDOWN_STRING(double(mail->data.remain_time), true, false));
    showTimeLeft();
  }
  GetButtonObject->object().setActive(!mail->isFromOperators());
  ShowButtonObject->object().setActive(mail->isFromOperators());
  for (const Ref<Button>& button : {GetButtonObject, ShowButtonObject}) button->setInteractable(!mail->isTaken);
  MessageGetEffect->setActive(mail->isTaken);
}

void Message::showOrigin() {
  const MessageData& data = mail->data;
  const auto place = RecordTypes::Place(data.kind);
  const bool isLetter = mail->isFromOperators();
  KindIcon->setSprite(Record::GET_PLACE_SPRITE(place));
  Title->setText(isLetter ? data.subject : Record::GET_PLACE_TITLE(place, mail->placeData()));
  TitleDesc->setText(isLetter ? data.contents : Record::GET_PLACE_DESC(place, mail->placeData()));
}

void Message::showAttachments() {
  for (int i = ResourcesGroup->childCount() - 1; i > 0; --i) destroy(ResourcesGroup->child(i));
  const std::vector<RecordTypes::ItemInfo> attached = attachmentsOf(mail->data);
  for (const RecordTypes::ItemInfo& item : attached) {
    const GameObject chip = copy(Resource, ResourcesGroup);
    fillResourceCell(*chip, item);
    if (attached.size() > mostNamed) shrink(*chip);
    chip->setActive(true);
  }
}

void Message::showTimeLeft() {
  if (mail && mail->secondsLeft() > 0)
    RemainTime->setText(UIDefine::COUNTDOWN_STRING(mail->secondsLeft(), true, false));
}

void Message::ClickGet() { object().getInParents<MessageView>()->take(mail); }

void Message::ClickShow() {
  const Ref<MessageView> view = object().getInParents<MessageView>();
  openMail(mail->data, view->whileAlive([view, read = mail] { view->take(read); }), false);
}
