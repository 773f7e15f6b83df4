#include "core/ui/popup_message.h"

#include <array>

#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/player/user_data.h"
#include "engine/base/date.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"
#include "rules/errors.h"

using namespace engine;

REGISTER(PopupMessage)

namespace {

constexpr Color NORMAL_COLOR = Color::rgb(0xEEE1BD);
constexpr Color NOT_ENOUGH_COLOR = Color::rgb(0xFF0000);
constexpr Sides untitled{20, 10, 20, 10};  // padding of a box without a title

Ref<PopupMessage> unreadWarning;  // the last warning without parent and action, if still open

std::string lines(const std::string& first, const std::string& second) {
  return second.empty() ? first : first + "\n" + second;
}

void run(const PopupMessage::Action& action) {
  if (action) action();
}

void setLabelOf(const Ref<Button>& button, const std::string& words) { button->object().get<Text>()->setText(words); }

}  // namespace

// ---- Kinds of boxes

PopupMessage::Box PopupMessage::MSG(const GameObject& parent, const std::string& title, const std::string& desc,
                                    bool modal, Action okAction) {
  return message(title, desc)->tell(parent, modal, std::move(okAction));
}

PopupMessage::Box PopupMessage::MSG_TOP_PARENT(const std::string& title, const std::string& desc, bool modal,
                                               Action okAction) {
  return MSG(GET_TOP_PARENT(), title, desc, modal, std::move(okAction));
}

// If the last warning without parent and action is still open and has the same text, it isn't opened again: several
// requests may fail for one reason.
PopupMessage::Box PopupMessage::MSG_WARNING(const GameObject& parent, const std::string& desc, bool modal,
                                            Action okAction) {
  const bool isPlain = !parent && !okAction;
  if (isPlain && unreadWarning && unreadWarning->Desc->text() == desc) return unreadWarning;
  const Box box = MSG(parent ? parent : GET_TOP_PARENT(), "", desc, modal, std::move(okAction));
  if (isPlain) unreadWarning = box;
  return box;
}

PopupMessage::Box PopupMessage::QUESTION(const GameObject& parent, const std::string& title, const std::string& desc1,
                                         const std::string& desc2, bool modal, Action yesAction, Action noAction) {
  return message(title, lines(desc1, desc2))->ask(parent, modal, std::move(yesAction), std::move(noAction));
}

PopupMessage::Box PopupMessage::QUESTION_TOP_PARENT(const std::string& title, const std::string& desc1,
                                                    const std::string& desc2, bool modal, Action yesAction,
                                                    Action noAction) {
  return QUESTION(GET_TOP_PARENT(), title, desc1, desc2, modal, std::move(yesAction), std::move(noAction));
}

PopupMessage::Box PopupMessage::QUESTION_TODAY(const GameObject& parent, const std::string& popupId,
                                               const std::string& title, const std::string& desc1,
                                               const std::string& desc2, bool modal, Action yesAction,
                                               Action noAction) {
  if (popupTodayCheck(popupId)) {
    run(yesAction);
    return {};
  }
  const Box box = QUESTION(parent, title, desc1, desc2, modal, std::move(yesAction), std::move(noAction));
  box->PopupId = popupId;
  box->TodayWatch->object().setActive(true);
  return box;
}

PopupMessage::Box PopupMessage::MSG_INPUT(const GameObject& parent, const std::string& title, const std::string& desc,
                                          const std::string& prompt, bool modal, InputAction yesAction) {
  const Box box = message(title, desc);
  box->InputField->setPlaceholder(prompt);
  box->InputField->object().setActive(true);
  box->YesInputFunc = std::move(yesAction);
  return box->ask(parent, modal, {}, {});
}

PopupMessage::Box PopupMessage::askFor(ResourceType type, int amount, const GameObject& parent,
                                       const std::string& desc1, const std::string& desc2, bool modal,
                                       Action yesAction) {
  const Box box = Make<PopupMessage>("PopupPanelResource");
  box->addResource(type, amount);
  box->makeResouce(parent, desc1, desc2, modal, std::move(yesAction));
  return box;
}

PopupMessage::Box PopupMessage::NOT_ENOUGH_GOLD_CHIP(int gold, int chip) {
  const Box box = Make<PopupMessage>("PopupPanelResourceMsg");
  if (gold >= 1) box->addResource(ResourceType::gold, gold);
  if (chip >= 1) box->addResource(ResourceType::chip, chip);
  box->Desc->setText(gold >= 1 && chip >= 1 ? Lang::MSG("NOT_ENOUGH_GOLD_AND_CHIP")
                     : gold >= 1            ? Lang::ERROR_MSG(int(Error::NotEnoughGold))
                     : chip >= 1            ? Lang::ERROR_MSG(int(Error::NotEnoughChips))
                                            : "");
  return box->tell(GET_TOP_PARENT(), true, {});
}

// ---- Contents

PopupMessage::Box PopupMessage::message(const std::string& title, const std::string& desc) {
  const Box box = Make<PopupMessage>("PopupPanelMsg");
  box->Title->setText(title.empty() ? Lang::MSG("NOTICE") : title);
  if (title.find("<color") != title.npos) box->Title->object().get<Panel>()->setStyle("popupTitleInColor");
  if (title == " ") {
    box->Title->object().setActive(false);
    box->PopupPanelRootAni->object().get<Column>()->setPadding(untitled);
  }
  box->Desc->setText(desc);
  return box;
}

void PopupMessage::addResource(ResourceType type, int price) {
  const Ref<UserData> user = UserData::Instance();
  const std::array owned{user->Gold, user->Chip, user->Ball, user->BallSuper};
  const bool isEnough = owned.at(type) >= price;
  Resource.at(type)->setActive(true);
  ResourcePrice.at(type)->setText(written(price));
  ResourcePrice.at(type)->setColor(isEnough ? NORMAL_COLOR : NOT_ENOUGH_COLOR);
  if (YesButton && !isEnough) YesButton->setInteractable(false);
}

void PopupMessage::makeResouce(const GameObject& parent, const std::string& desc1, const std::string& desc2, bool modal,
                               Action yesAction) {
  Desc->setText(lines(desc1, desc2));
  ask(parent, modal, std::move(yesAction), {});
}

PopupMessage::Box PopupMessage::tell(const GameObject& parent, bool modal, Action okAction) {
  OkFunc = std::move(okAction);
  OkButton->object().setActive(true);
  Open(parent, modal, [this] { clickOk(); });
  return this;
}

PopupMessage::Box PopupMessage::ask(const GameObject& parent, bool modal, Action yesAction, Action noAction) {
  YesFunc = std::move(yesAction);
  NoFunc = std::move(noAction);
  YesButton->object().setActive(true);
  NoButton->object().setActive(true);
  Open(parent, modal, [this] { clickNo(); });
  return this;
}

PopupMessage::Box PopupMessage::setLabel(const std::string& ok) {
  setLabelOf(OkButton, ok);
  return this;
}

PopupMessage::Box PopupMessage::setLabel(const std::string& yes, const std::string& no) {
  setLabelOf(YesButton, yes);
  setLabelOf(NoButton, no);
  return this;
}

// ---- Buttons

void PopupMessage::clickOk() {
  if (!Answer()) return;
  if (unreadWarning.get() == this) unreadWarning = {};
  run(OkFunc);
}

void PopupMessage::clickNo() {
  if (Answer()) run(NoFunc);
}

// Only "yes" is stored for "not again today", as later questions are then answered with it.
void PopupMessage::clickYes() {
  if (!Answer()) return;
  if (!PopupId.empty() && TodayWatch->isOn()) SettingManager::Instance()->setPopupToday(PopupId);
  run(YesFunc);
  if (YesInputFunc) YesInputFunc(InputField->text());
}

bool PopupMessage::popupTodayCheck(const std::string& popupId) {
  const std::int64_t* const day = SettingManager::Instance()->settingData.popupToday.find(popupId);
  return day && *day == Date::utcNow().startOfDay().ticks();
}
