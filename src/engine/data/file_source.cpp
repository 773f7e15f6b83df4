#include <zip.h>

#include <algorithm>
#include <filesystem>

#include "engine/base/budget.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/data/assets.h"
#include "engine/data/servers_owner.h"

namespace engine {

namespace {

opener::Sender serversOwner = opener::Sender::Us;

class FolderSource : public FileSource {
 public:
  explicit FolderSource(Path path) : root(std::move(path)) {}

  std::vector<std::string> names() const override {
    std::vector<std::string> found;
    std::error_code none;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root, none))
      if (entry.is_regular_file()) found.push_back(entry.path().lexically_relative(root).generic_string());
    std::sort(found.begin(), found.end());
    return found;
  }
  std::optional<std::string> read(const std::string& name) const override { return readFile(root / name); }

 private:
  Path root;
};

class ArchiveSource : public FileSource {
 public:
  static std::unique_ptr<ArchiveSource> open(std::string bytes) {
    if (bytes.empty()) return nullptr;  // the library takes that for an archive without files
    std::unique_ptr<ArchiveSource> source(new ArchiveSource(std::move(bytes)));
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* const buffer = zip_source_buffer_create(source->content.data(), source->content.size(), 0, &error);
    source->archive = buffer ? zip_open_from_source(buffer, ZIP_RDONLY, &error) : nullptr;
    if (!source->archive && buffer) zip_source_free(buffer);
    zip_error_fini(&error);
    return source->archive && source->isWithinBudget() ? std::move(source) : nullptr;
  }
  ~ArchiveSource() override {
    if (archive) zip_discard(archive);
  }

  std::vector<std::string> names() const override {
    std::vector<std::string> found;
    const zip_int64_t count = zip_get_num_entries(archive, 0);
    for (zip_int64_t i = 0; i < count; ++i)
      if (const char* name = zip_get_name(archive, zip_uint64_t(i), 0)) found.emplace_back(name);
    return found;
  }

  std::optional<std::string> read(const std::string& name) const override {
    zip_stat_t about;
    if (zip_stat(archive, name.c_str(), 0, &about) != 0 || !(about.valid & ZIP_STAT_SIZE)) return {};
    if (about.size > budget::file) return logError(name + ": no file may be so large"), std::nullopt;
    zip_file_t* const file = zip_fopen(archive, name.c_str(), 0);
    if (!file) return {};
    std::string bytes(about.size, '\0');
    const zip_int64_t read = zip_fread(file, bytes.data(), bytes.size());
    const bool whole = zip_fclose(file) == 0 && read == zip_int64_t(bytes.size());
    return whole ? std::optional(std::move(bytes)) : std::nullopt;
  }

 private:
  explicit ArchiveSource(std::string bytes) : content(std::move(bytes)) {}

  bool isWithinBudget() const {
    const zip_int64_t count = zip_get_num_entries(archive, 0);
    zip_uint64_t total = 0;
    for (zip_int64_t i = 0; i < count && total <= budget::package; ++i) {
      zip_stat_t about;
      if (zip_stat_index(archive, zip_uint64_t(i), 0, &about) == 0 && about.valid & ZIP_STAT_SIZE)
        total += std::min<zip_uint64_t>(about.size, budget::package + 1);
    }
    return count <= zip_int64_t(budget::filesOfAPackage) && total <= budget::package;
  }

  const std::string content;
  zip_t* archive = nullptr;
};

}  // namespace

std::unique_ptr<FileSource> folderSource(const std::string& folder) { return std::make_unique<FolderSource>(folder); }
std::unique_ptr<FileSource> archiveSource(std::string bytes) { return ArchiveSource::open(std::move(bytes)); }

void setServersOwner(opener::Sender owner) { serversOwner = owner; }
opener::Sender senderOf(const FileSource& files) {
  return dynamic_cast<const ArchiveSource*>(&files) ? serversOwner : opener::Sender::Us;
}

}  // namespace engine
