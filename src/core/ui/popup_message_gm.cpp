#include "core/ui/popup_message_gm.h"

#include "core/tables/lang.h"
#include "engine/base/split.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(PopupMessageGM)

PopupMessageGM::Box PopupMessageGM::SHOW(const GameObject& parent, const std::string& title,
                                         const std::string& contents, bool modal, Action action,
                                         bool IsBackCloseButton) {
  const Box box = Make<PopupMessageGM>("PopupPanelGM");
  box->Sender->setText(title);
  box->setDesc(contents);
  box->ButtonLabel->setText(Lang::MSG("Ok"));
  box->BackButton->setEnabled(IsBackCloseButton);
  box->actionFunc = std::move(action);
  box->Open(parent, modal, [box] { box->clickReward(); });
  return box;
}

void PopupMessageGM::clickReward() {
  if (Answer() && actionFunc) actionFunc();
}

void PopupMessageGM::setDesc(const std::string& text) {
  for (std::string& line : split<std::string>(text, '\n')) {
    std::erase(line, '\r');
    const GameObject made = copy(DescTextPrototype->object(), ScrollContent);
    made->get<Text>()->setText(line);
    made->setActive(true);
  }
}
