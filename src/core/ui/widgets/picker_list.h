// Lists from which a tap takes a row. They stand beside a ScrollView, whose children are the content and the bar.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

class MemoryPool;
namespace engine {
class ScrollBar;
}

// Its rows are as high as their texts. A row has an "Icon", and its first child is the label.
class PickerList : public engine::Component {
  COMPONENT(PickerList, engine::Component)

  void AddIcon(const std::string& text);
  void RemoveIcon(const GameObject& row);
  void RemoveIcon(int index);  // one that isn't there: nothing
  void ClearIcons();
  void SetHeight();
  void TestAdd(const std::string& prefix);  // five more than the pool holds
  std::vector<GameObject> _icons;           // from the top

  engine::Ref<engine::ScrollBar> _scrollBar;
  GameObject _scrollView, _iconPreb;  // what holds the rows, and their pattern
  float _scrollBarWidth = 8;
  int _yPadding = 5, _xPadding = 5, _iconPoolNum = 25;
  FIELDS(_scrollBar, _scrollView, _iconPreb, _scrollBarWidth, _yPadding, _xPadding, _iconPoolNum)

  void onCreated() override;
  void onStarted() override { TestAdd("Item "); }
  void onDragBegin(const engine::PointerEvent&) override { _mouseState = TouchState::drag; }
  void onPointerClick(const engine::PointerEvent&) override;

 protected:
  virtual void fit(engine::SceneObject& row, const std::string& text) const;
  virtual bool isTouched(const engine::SceneObject& row) const;
  virtual bool jumpsToEnd() const { return true; }
  float rowWidth() const { return _scrollViewWidth - float(_xPadding); }

 private:
  enum class TouchState { drag, click, none };
  void release(const GameObject& row);

  TouchState _mouseState = TouchState::none;
  float _scrollViewWidth = 0;
  engine::Ref<MemoryPool> _pool;
};

// Its rows are pictures of one size, and a tap anywhere takes the first.
class PickerListConst : public PickerList {
  COMPONENT(PickerListConst, PickerList)

  int _iconCountOnePannel = 6;  // rows that fill its height
  bool _isDragEnd = false;      // whether each change moves it to its end
  FIELDS(_iconCountOnePannel, _isDragEnd)

 protected:
  void fit(engine::SceneObject& row, const std::string&) const override;
  bool isTouched(const engine::SceneObject& row) const override;
  bool jumpsToEnd() const override { return _isDragEnd; }
};
