// Runs what must go on while the object that it is about is hidden: the fades of views, boxes that disappear.
//   AlwaysActive::Run(step());
// A sequence still ends with the component whose code it is.
#pragma once

#include "core/base/singleton.h"

class AlwaysActive : public Singleton<AlwaysActive> {
  COMPONENT(AlwaysActive, Singleton<AlwaysActive>)

  static engine::SequenceHandle Run(engine::Sequence sequence);
};
