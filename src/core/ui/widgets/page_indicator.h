// Scrolls a row of pages sideways by whole pages.
#pragma once

#include "core/base/game_object.h"

class FxAccMove;

class PageIndicator : public engine::Component {
  COMPONENT(PageIndicator, engine::Component)

  virtual void Init();
  virtual void OnStateChange(int state);  // moves by `state` pages
  void MoveRight(bool forward) { OnStateChange(forward ? 1 : -1); }
  void MoveEnd();  // skips the rest of the animation
  OPERATIONS(MoveRight, MoveEnd)

  GameObject _pageView;  // the row of pages
  float _width = 0;      // width of a page
  float _moveTime = 0.2f;
  FIELDS(_pageView, _width, _moveTime)
  int _pageState = 1;

  void onCreated() override { Init(); }

 private:
  engine::Ref<FxAccMove> accMove;
  bool _isMoving = false;  // true from a move's start until `MoveEnd`, also after the animation
};
