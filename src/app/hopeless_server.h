// While it exists, somebody else's server is left once its pictures and sounds have taken too long.
#pragma once

#include "core/base/singleton.h"

class HopelessServer : public Singleton<HopelessServer> {
  COMPONENT(HopelessServer, Singleton<HopelessServer>)

  void onFrame() override;

 private:
  bool isTold_ = false;
};
