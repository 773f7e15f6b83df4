// A row or column of tabs, of which one is selected. Children with a "Highlight" are tabs, as in the template "Tab". A
// press calls the operation in "change" with the tab's number; that operation calls `select` to accept it:
//
//   { "name": "Tabs", "Row": {}, "TabBar": { "change": "MessageView.ChangeView", "pages": "Pages/*" },
//     "children": [ { "name": "MailTab", "use": "Tab", "TextManager": { "key": "MAIL" } }, ... ] }
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/scene/binding.h"

class TabBar : public engine::Component {
  COMPONENT(TabBar, engine::Component)

  // Highlights the tab and shows its page, if there are pages. An invalid number, such as -1, selects none.
  void select(int number);
  int selected() const { return chosen; }
  void setNew(int number, bool isNew);  // shows or hides the tab's mark "new"
  GameObject tab(int number) const;
  OPERATIONS(select)

  engine::Bindings change;  // if empty, a press selects the tab directly
  std::vector<GameObject> pages;
  FIELDS(change, pages)

  void onCreated() override;

 private:
  std::vector<GameObject> tabs() const;

  int chosen = -1;
};
