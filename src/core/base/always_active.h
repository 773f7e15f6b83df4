// Runs sequences that must continue while the object that they change is hidden, such as the fades of views and popups.
//   AlwaysActive::Run(step());
// A sequence still ends when the component that defines it is destroyed.
#pragma once

#include "core/base/singleton.h"

class AlwaysActive : public Singleton<AlwaysActive> {
  COMPONENT(AlwaysActive, Singleton<AlwaysActive>)

  static engine::SequenceHandle Run(engine::Sequence sequence);
};
