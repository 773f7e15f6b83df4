// Drop-down lists for screens that are built in code, without a template. Their owner calls `Show` in every frame:
//
//   StringComboBox<Editor> stages{panel, {16, 16, 240, 56}, names};
//   void Editor::onFrame() { choose(stages.Show()); }
//
// Only one list is open at a time among boxes with the same type argument.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ComboBox {
 public:
  // Style names in the theme.
  struct Styles {
    std::string button = "dropdown", box = "options", list = "option";
  };

  ComboBox(const ComboBox&) = delete;
  ComboBox& operator=(const ComboBox&) = delete;
  ~ComboBox();

  int Show();  // returns the selected index; without entries it returns 0 and shows nothing

 protected:
  // `rect` is relative to the parent's upper left corner. `open` holds the open list of all boxes of the same type.
  ComboBox(const GameObject& parent, engine::Rect rect, Styles styles, GameObject& open);
  void setLabels(std::vector<std::string> labels);  // also selects the first entry
  bool select(int index);                           // returns false if there is no such entry
  void showSelected();

  std::vector<std::string> _listContent;
  int _selectedItemIndex = 0;

 private:
  void openList();
  void choose(int index);

  Styles styles;
  GameObject& openInFamily;
  GameObject button, list;
  bool wasOpen = false;  // whether the list was open at the last `Show`
};

template <class Family>
class StringComboBox : public ComboBox {
 public:
  StringComboBox(const GameObject& parent, engine::Rect rect, std::vector<std::string> entries, Styles look = {})
      : ComboBox(parent, rect, std::move(look), open) {
    setList(std::move(entries));
  }

  void setList(std::vector<std::string> entries) { setLabels(std::move(entries)); }
  std::string SelectedItem() const { return _listContent.empty() ? "" : _listContent[std::size_t(_selectedItemIndex)]; }
  int SelectedItemIndex() const { return _listContent.empty() ? -1 : _selectedItemIndex; }
  void SelectedItemIndex(int index) {
    if (select(index)) showSelected();
  }

 private:
  static inline GameObject open;
};

// Its entries are references to objects with a name, or values with a `ToString`.
template <class T>
class ObjectComboBox : public ComboBox {
 public:
  ObjectComboBox(const GameObject& parent, engine::Rect rect, std::vector<T> entries, Styles look = {})
      : ComboBox(parent, rect, std::move(look), open), _list(std::move(entries)) {
    std::vector<std::string> labels;
    for (const T& entry : _list) labels.push_back(labelOf(entry));
    setLabels(std::move(labels));
  }

  T SelectedItem() const { return _list.empty() ? T() : _list[std::size_t(_selectedItemIndex)]; }
  int SelectedItemIndex() const { return _selectedItemIndex; }
  void SelectedItemIndex(int index) { select(index); }  // doesn't update the button's label

 private:
  static std::string labelOf(const T& entry) {
    if constexpr (requires { entry->name; })
      return entry->name;
    else
      return entry.ToString();
  }

  std::vector<T> _list;
  static inline GameObject open;
};
