// The source of a drawing (SVG), for pictures that are made from it.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/ref.h"
#include "engine/opener/sender.h"

namespace engine {

class Drawing : public Object {
 public:
  static std::unique_ptr<Drawing> read(std::string_view bytes, const std::string& path);

  std::string source;
  opener::Sender sender = opener::SentBy::now();  // of the pictures made from it as well
};

}  // namespace engine
