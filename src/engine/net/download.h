// A GET of which it is known how long its reply may be: it fails as soon as more comes.
#pragma once

#include <cstddef>

#include "engine/net/http.h"

namespace engine::http {

Request download(const std::string& address, std::size_t mostBytes);

}  // namespace engine::http
