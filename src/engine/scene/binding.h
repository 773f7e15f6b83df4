// The operation that a control calls when it is used. Templates write it as "NoticeBoard.OnClickNoticeText(2)".
#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace engine {

struct Binding {
  Ref<Component> target;
  std::string operation;
  Argument argument;  // if empty, the control's own value is passed, if it has one
  FIELDS(target, operation, argument)

  // Calls the operation. Logs a warning if the target is destroyed or lacks the operation.
  void call(const Argument& value = {}) const;
};
using Bindings = std::vector<Binding>;

void callAll(const Bindings& bindings, const Argument& value = {});

}  // namespace engine
