#include "core/ui/widgets/page_indicator.h"

#include "core/ui/tween/fx_move.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rectangle.h"

using namespace engine;

REGISTER(PageIndicator)

void PageIndicator::Init() {
  accMove = object().getOrAdd<FxAccMove>();
  accMove->_owner = _pageView;
  accMove->_is2D = true;
  _pageView->rectangle()->setAnchoredPosition(Vec2(0));
  _pageState = 0;
}

void PageIndicator::OnStateChange(int state) {
  MoveEnd();
  _pageState += state;
  if (state == 0) return;
  _isMoving = true;
  accMove->_startPos = Vec3(_pageView->rectangle()->anchoredPosition(), 0);
  accMove->_endPos = accMove->_startPos - axis::right * _width * float(state);
  accMove->_totalTime = _moveTime * float(std::abs(state));
  accMove->Execute();
}

void PageIndicator::MoveEnd() {
  if (!std::exchange(_isMoving, false)) return;
  accMove->stopAll();
  _pageView->rectangle()->setAnchoredPosition(Vec2(accMove->_endPos));
}
