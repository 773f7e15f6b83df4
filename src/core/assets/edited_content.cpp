#include "core/assets/edited_content.h"

#include <stdexcept>

using namespace engine;

void writeContentFile(const Path& file, std::string_view bytes) {
  if (editedContent != folders().content)
    throw std::runtime_error(file.filename().string() + " isn't saved: this content isn't open for editing");
  writeFile(file, bytes);
}
