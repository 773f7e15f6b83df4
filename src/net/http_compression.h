// How the login reply travels: the record's JSON, as CompressUtil packs it.
#pragma once

#include <string>

#include "engine/base/fields.h"

struct HttpCompression {
  std::string zip;
  FIELDS(zip)
};
