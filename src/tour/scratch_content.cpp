#include "tour/scratch_content.h"

#include <unistd.h>

#include "core/assets/edited_content.h"
#include "engine/data/packages.h"
#include "engine/ui/theme.h"

using namespace engine;

ScratchContent::ScratchContent()
    : original_(folders().content),
      copy_(std::filesystem::temp_directory_path() / ("scratch-content-" + std::to_string(getpid()))) {
  // These find their files at their first use.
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
