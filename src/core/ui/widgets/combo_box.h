// Drop-down selectors for screens that are written in code. They need no template; their owner shows them every frame:
//
//   StringComboBox<Editor> stages{panel, {16, 16, 240, 56}, names};
//   void Editor::onFrame() { choose(stages.Show()); }
//
// Of the boxes with the same type argument only one is open at a time.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ComboBox {
 public:
  // Boxes of the theme.
  struct Styles {
    std::string button = "dropdown", box = "options", list = "option";
  };

  ComboBox(const ComboBox&) = delete;
  ComboBox& operator=(const ComboBox&) = delete;
  ~ComboBox();

  int Show();  // the selected index; without entries 0, and nothing shows

 protected:
  // `rect` is measured from the parent's upper left. `open` is the list that its family has open.
  ComboBox(const GameObject& parent, engine::Rect rect, Styles styles, GameObject& open);
  void setLabels(std::vector<std::string> labels);  // and selects the first
  bool select(int index);                           // false when there is no such entry
  void showSelected();

  std::vector<std::string> _listContent;
  int _selectedItemIndex = 0;

 private:
  void openList();
  void choose(int index);

  Styles styles;
  GameObject& openInFamily;
  GameObject button, list;
  bool wasOpen = false;  // when it was last shown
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

// Its entries are references to things with a name, or values with a `ToString`.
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
  void SelectedItemIndex(int index) { select(index); }  // the button keeps its label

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
