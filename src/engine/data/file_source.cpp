#include <algorithm>
#include <filesystem>

#include "engine/base/files.h"
#include "engine/data/archive.h"

namespace engine {

namespace {

class FolderSource : public FileSource {
 public:
  explicit FolderSource(Path path) : root_(std::move(path)) {}

  std::vector<std::string> names() const override {
    std::vector<std::string> found;
    std::error_code none;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root_, none))
      if (entry.is_regular_file()) found.push_back(entry.path().lexically_relative(root_).generic_string());
    std::sort(found.begin(), found.end());
    return found;
  }
  std::optional<std::string> read(const std::string& name) const override { return readFile(root_ / name); }

 private:
  Path root_;
};

}  // namespace

std::unique_ptr<FileSource> folderSource(const std::string& folder) { return std::make_unique<FolderSource>(folder); }
std::unique_ptr<FileSource> archiveSource(std::string bytes) { return Archive::from(std::move(bytes)); }

}  // namespace engine
