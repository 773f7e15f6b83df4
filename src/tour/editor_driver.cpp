#include "tour/editor_driver.h"

#include <unistd.h>

#include "core/assets/edited_content.h"
#include "engine/data/packages.h"
#include "engine/device/input.h"
#include "engine/ui/theme.h"
#include "engine/view/camera.h"

using namespace engine;

void pressGround(float x, float z) {
  const Vec2 pixel(Camera::main()->toScreen({x, 0, z}));
  input().feedPointerDown(pixel);
  input().feedPointerUp(pixel);
}

ScratchContent::ScratchContent()
    : original_(folders().content),
      copy_(std::filesystem::temp_directory_path() / ("scratch-content-" + std::to_string(getpid()))) {
  // These locate their files on first use, so they are loaded before the content folder changes.
  builtin();
  theme();
  addContentFolders();
  std::filesystem::remove_all(copy_);
  for (const char* folder : {"battle/map", "battle/camera", "battle/formation", "tables"}) {
    std::filesystem::create_directories(copy_ / "packages" / folder);
    std::filesystem::copy(original_ / "packages" / folder, copy_ / "packages" / folder);
  }
  editedContent = folders().content = copy_;
}

ScratchContent::~ScratchContent() {
  folders().content = original_;
  editedContent.clear();
  std::error_code ignored;
  std::filesystem::remove_all(copy_, ignored);
}
