// A row or column of tabs, of which one is chosen. Its tabs are those children that have a "Highlight", as the template
// "Tab" has; a press hands the tab's number to what "change" names, and that calls `select` when it agrees:
//
//   { "name": "Tabs", "Row": {}, "TabBar": { "change": "MessageView.OnClickTab", "pages": ["Mails", "Notices"] },
//     "children": [ { "name": "MailTab", "use": "Tab", "TextManager": { "key": "MAIL" } }, ... ] }
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/scene/binding.h"

class TabBar : public engine::Component {
  COMPONENT(TabBar, engine::Component)

  // Highlights that tab and shows its page, if there are pages. Any other number chooses none.
  void select(int number);
  int selected() const { return chosen; }
  void setNew(int number, bool isNew);  // its mark
  GameObject tab(int number) const;
  OPERATIONS(select)

  engine::Bindings change;  // without any, a press selects
  std::vector<GameObject> pages;
  FIELDS(change, pages)

  void onCreated() override;

 private:
  std::vector<GameObject> tabs() const;

  int chosen = -1;
};
