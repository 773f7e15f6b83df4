#include "core/popup_message_gm.h"

#include "core/lang.h"
#include "core/resources.h"
#include "data/item_script.h"
#include "data/mod_script.h"
#include "data/spray_script.h"
#include "engine/data/pictures.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "lobby/message_data.h"

using namespace engine;

REGISTER(PopupMessageGM)

namespace {

Ref<Sprite> icon(const std::string& name) { return Resources::Load<Sprite>("etc/" + name); }

void show(const SceneObject& row, std::string_view name, const Ref<Sprite>& sprite, Vec2 size) {
  const Ref<Image> image = row.findByName(name)->get<Image>();
  image->setSprite(sprite);
  image->rectangle().setSize(size);
  image->object().setActive(true);
}

// The number stays beside its sign when the line breaks.
std::string times(int count) { return " x\u00A0" + std::to_string(count); }

}  // namespace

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

// What the tables don't know, as after an update of the server, isn't listed.
void PopupMessageGM::setResource(const MessageData& mail) {
  struct Amount {
    const char *name, *picture;
    int count;
  };
  for (const auto& [name, picture, count] : {Amount{"GOLD", "gold_big", mail.gold},
                                             {"CHIP", "chip_big", mail.chip},
                                             {"BALL", "ball_normal", mail.ball},
                                             {"BALL_SUPER", "ball_super", mail.ball_super}})
    if (count > 0) addRow(Lang::MSG(name) + "\nx " + std::to_string(count), {icon(picture), Vec2(60)});

  struct Things {
    int id, count;
  };
  for (const auto& [id, count] : {Things{mail.normal_mod_id, mail.normal_mod_count},
                                  {mail.rare_mod_id, mail.rare_mod_count},
                                  {mail.legendary_mod_id, mail.legendary_mod_count},
                                  {mail.super_mod_id, mail.super_mod_count}})
    if (const TableRow<ModScript> mod = ModScript::GET(id))
      addRow(mod->GetNameWithColor() + times(count), {mod->GetImage(), {48, 34}},
             {icon("mod" + std::to_string(mod->Rank)), {60, 55}});
  for (const auto& [id, count] : {Things{mail.normal_item_id, mail.normal_item_count},
                                  {mail.rare_item_id, mail.rare_item_count},
                                  {mail.legendary_item_id, mail.legendary_item_count}})
    if (const TableRow<ItemScript> item = ItemScript::GET(id))
      addRow(item->GetNameWithColor() + times(count), {icon("icon_item"), {42, 42}},
             {icon("item" + std::to_string(item->Rank)), {60, 60}});

  if (const TableRow<SprayScript> spray = SprayScript::GET(mail.spray_id)) {
    const GameObject row = addRow(Lang::MSG("SPRAY") + times(mail.spray_count), {spray->GetRankIcon(), {30, 34}},
                                  {icon("spray_color"), {60, 29}});
    const Ref<Image> border = row->findByName("Border")->get<Image>();
    border->setColor(spray->NewColor);
    border->object().setLocalPosition({6, -13, 0});
  }
}

PopupMessageGM::GameObject PopupMessageGM::addRow(const std::string& words, const Picture& picture,
                                                  const Picture& frame) {
  const GameObject row = copy(Resource, ResourcesGroup);
  row->find("NameAndCount/Text")->get<Text>()->setText(words);
  show(*row, "Image", picture.sprite, picture.size);
  if (frame.sprite) show(*row, "Border", frame.sprite, frame.size);
  row->setActive(true);
  ResourcesGroup->setActive(true);
  return row;
}
