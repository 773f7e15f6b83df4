// What a control calls when it is used, as a template says it: "SettingOption.OnClickLanguage(2)".
#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace engine {

struct Binding {
  Ref<Component> target;
  std::string operation;
  Argument argument;  // none: the control's own value is handed over, if it has one
  FIELDS(target, operation, argument)

  // A target that is gone or lacks the operation gives one log line.
  void call(const Argument& value = {}) const;
};
using Bindings = std::vector<Binding>;

void callAll(const Bindings& bindings, const Argument& value = {});

}  // namespace engine
