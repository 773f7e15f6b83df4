// The reply to a login in compressed form: its JSON, packed by CompressUtil.
#pragma once

#include <string>

#include "engine/base/fields.h"

struct HttpCompression {
  std::string zip;
  FIELDS(zip)
};
