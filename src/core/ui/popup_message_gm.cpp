#include "core/ui/popup_message_gm.h"

#include "core/tables/lang.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "lobby/mail/message_data.h"
#include "rewards/resource_cell.h"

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

PopupMessageGM::Box PopupMessageGM::SHOW(const GameObject& parent, const MessageData& mail, bool modal, Action action,
                                         bool IsBackCloseButton) {
  const Box box = SHOW(parent, mail.sender, mail.contents, modal, std::move(action), IsBackCloseButton);
  box->setResource(mail);
  box->ButtonLabel->setText(Lang::MSG("Receive"));
  return box;
}

void PopupMessageGM::clickReward() {
  if (Answer() && actionFunc) actionFunc();
}

void PopupMessageGM::setDesc(const std::string& text) {
  std::string_view rest = text;
  for (bool more = true; more;) {
    const std::size_t end = std::min(rest.find('\n'), rest.size());
    std::string line(rest.substr(0, end));
    std::erase(line, '\r');
    const GameObject made = copy(DescTextPrototype->object(), ScrollContent);
    made->get<Text>()->setText(line);
    made->setActive(true);
    more = end < rest.size();
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
}

void PopupMessageGM::setResource(const MessageData& mail) {
  using Thing = RecordTypes::Kind;
  const RecordTypes::ItemInfo attached[] = {{Thing::Gold, 0, mail.gold},
                                            {Thing::Chip, 0, mail.chip},
                                            {Thing::Ball, 0, mail.ball},
                                            {Thing::BallSuper, 0, mail.ball_super},
                                            {Thing::Mod, mail.normal_mod_id, mail.normal_mod_count},
                                            {Thing::Mod, mail.rare_mod_id, mail.rare_mod_count},
                                            {Thing::Mod, mail.legendary_mod_id, mail.legendary_mod_count},
                                            {Thing::Mod, mail.super_mod_id, mail.super_mod_count},
                                            {Thing::Item, mail.normal_item_id, mail.normal_item_count},
                                            {Thing::Item, mail.rare_item_id, mail.rare_item_count},
                                            {Thing::Item, mail.legendary_item_id, mail.legendary_item_count},
                                            {Thing::Spray, mail.spray_id, mail.spray_count}};
  for (const RecordTypes::ItemInfo& item : attached) {
    if (item.count < 1 || (!RecordTypes::isAmount(item.kind) && item.id < 1)) continue;
    const GameObject cell = copy(Resource, ResourcesGroup);
    fillResourceCell(*cell, item, RecordTypes::isAmount(item.kind) ? "\n" : " ");
    cell->setActive(true);
    ResourcesGroup->setActive(true);
  }
}
