/*
 * Prepares the object pool, lets the ground be dragged and refreshes the model's text each frame.
 * A press keeps the ground point under the pointer in `orgTouch`; while the button is held, the
 * camera is moved so that this point stays under the pointer.
 */
#include "tools/showroom/show_room_parts.h"

#include "core/assets/object_pool.h"
#include "core/ui/fps_counter.h"
#include "engine/base/format.h"
#include "engine/device/input.h"
#include "engine/ui/text.h"
#include "tools/tool_panel.h"

using namespace engine;

REGISTER(SceneShowRoomInit)
REGISTER(SceneShowRoomCanvasDrag)
REGISTER(ShowRoomInfo)

void SceneShowRoomInit::onCreated() { ObjectPool::Instance()->init(); }

void SceneShowRoomCanvasDrag::onFrame() {
  // A press above the horizon stores nullopt, so such a drag moves nothing until the button is
  // pressed anew.
  if (input().pressed(Key::MiddleButton))
    orgTouch = tools::groundAt(*MainCam, input().pointer());
  else if (orgTouch && input().held(Key::MiddleButton))
    tools::pan(*MainCam, *orgTouch, input().pointer());
}

void ShowRoomInfo::onStarted() { _fpsCounter = object().get<FPSCounter>(); }

void ShowRoomInfo::SetCharacter(const std::string& name, IntVector2 verticesAndTriangles) {
  _name = name;
  _meshInfo = verticesAndTriangles;
}

void ShowRoomInfo::SetInfo() {
  if (!_fpsCounter) return;
  object().get<Text>()->setText(
      format("{0}\nname: {1}\nver: {2} tri: {3}\n", _fpsCounter->fps(), _name, _meshInfo.x, _meshInfo.y));
}
