// Lists whose rows are removed by a tap. The object must also have a ScrollView; its children are the content and the
// scroll bar.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class MemoryPool;
namespace engine {
class ScrollBar;
}

// Rows are as high as their texts. Each row has an "Icon" component, and its first child is the label.
class PickerList : public engine::Component {
  COMPONENT(PickerList, engine::Component)

  void AddIcon(const std::string& text);
  void RemoveIcon(const GameObject& row);
  void RemoveIcon(int index);  // ignores invalid indices
  void ClearIcons();
  void SetHeight();
  void TestAdd(const std::string& prefix);  // adds five rows more than the pool holds
  std::vector<GameObject> _icons;           // the rows, from the top

  engine::Ref<engine::ScrollBar> _scrollBar;
  GameObject _scrollView, _iconPreb;  // the parent of the rows, and their template
  float _scrollBarWidth = 8;
  int _yPadding = 5, _xPadding = 5, _iconPoolNum = 25;
  FIELDS(_scrollBar, _scrollView, _iconPreb, _scrollBarWidth, _yPadding, _xPadding, _iconPoolNum)

  void onCreated() override;
  void onStarted() override { TestAdd("Item "); }
  void onDragBegin(const engine::PointerEvent&) override { _mouseState = TouchState::drag; }
  void onPointerClick(const engine::PointerEvent&) override;

 protected:
  virtual void fit(engine::SceneObject& row, const std::string& text) const;
  virtual bool takesPointer(const engine::SceneObject& row) const;
  virtual bool jumpsToEnd() const { return true; }
  float rowWidth() const { return _scrollViewWidth - float(_xPadding); }

 private:
  enum class TouchState { drag, click, none };
  void release(const GameObject& row);

  TouchState _mouseState = TouchState::none;
  float _scrollViewWidth = 0;
  engine::Ref<MemoryPool> _pool;
};

// Rows are pictures of the same size. A tap anywhere removes the first one.
class PickerListConst : public PickerList {
  COMPONENT(PickerListConst, PickerList)

  int _iconCountOnePannel = 6;  // rows that fit into the list's height
  bool _isDragEnd = false;      // whether the list scrolls to its end after each change
  FIELDS(_iconCountOnePannel, _isDragEnd)

 protected:
  void fit(engine::SceneObject& row, const std::string&) const override;
  bool takesPointer(const engine::SceneObject& row) const override;
  bool jumpsToEnd() const override { return _isDragEnd; }
};
