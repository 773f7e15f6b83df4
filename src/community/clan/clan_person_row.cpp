#include "community/clan/clan_person_row.h"

#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(ClanPersonRow)

void ClanPersonRow::SetData(const Person& person) {
  Nickname->setText(plainText(person.nickname));
  Nickname->setColor(ZQColor::GetColor(person.color));
  Role->object().setActive(!person.role.empty());
  if (!person.role.empty()) Role->setText(Lang::MSG(person.role));
  Highlight->setActive(person.isSelected);
  whenPressed = person.whenPressed;
}

// Copies the action, as it may fill this row with another person.
void ClanPersonRow::OnClick() {
  const std::function<void()> action = whenPressed;
  action();
}
