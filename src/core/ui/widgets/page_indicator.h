// Moves a strip of pages sideways, a page at a time. It needs an FxAccMove beside it.
#pragma once

#include "core/base/game_object.h"

class FxAccMove;

class PageIndicator : public engine::Component {
  COMPONENT(PageIndicator, engine::Component)

  virtual void Init();
  virtual void OnStateChange(int state);  // by that many pages
  void MoveRight(bool forward) { OnStateChange(forward ? 1 : -1); }
  void MoveEnd();  // at once
  OPERATIONS(MoveRight, MoveEnd)

  GameObject _pageView;  // the strip
  float _width = 0;      // of a page
  float _moveTime = 0.2f;
  FIELDS(_pageView, _width, _moveTime)
  int _pageState = 1;

  void onCreated() override { Init(); }

 private:
  engine::Ref<FxAccMove> accMove;
  bool _isMoving = false;  // or broken off on its way
};
