#include "engine/data/archive.h"

#include "engine/base/budget.h"

namespace engine {

namespace {

// libzip's error object, which the functions below require. Its content is ignored.
struct Reason {
  Reason() { zip_error_init(&error); }
  ~Reason() { zip_error_fini(&error); }
  operator zip_error_t*() { return &error; }
  zip_error_t error;
};

}  // namespace

std::unique_ptr<Archive> Archive::from(std::string bytes) {
  if (bytes.empty()) return nullptr;  // libzip would accept this as an archive without files
  std::unique_ptr<Archive> archive(new Archive(std::move(bytes)));
  zip_source_t* const source =
      zip_source_buffer_create(archive->content_.data(), archive->content_.size(), 0, Reason());
  return made(std::move(archive), source);
}

std::unique_ptr<Archive> Archive::from(File file) {
  return made(std::unique_ptr<Archive>(new Archive("")), zip_source_filep_create(file.release(), 0, 0, Reason()));
}

std::unique_ptr<Archive> Archive::made(std::unique_ptr<Archive> archive, zip_source_t* source) {
  archive->archive_ = source ? zip_open_from_source(source, ZIP_RDONLY, Reason()) : nullptr;
  if (!archive->archive_ && source) zip_source_free(source);
  return archive->archive_ && archive->isWithinBudget() ? std::move(archive) : nullptr;
}

Archive::~Archive() {
  if (archive_) zip_discard(archive_);
}

std::vector<std::string> Archive::names() const {
  std::vector<std::string> found;
  const zip_int64_t count = zip_get_num_entries(archive_, 0);
  for (zip_int64_t i = 0; i < count; ++i)
    if (const char* name = zip_get_name(archive_, zip_uint64_t(i), 0)) found.emplace_back(name);
  return found;
}

std::optional<zip_stat_t> Archive::about(const std::string& name) const {
  zip_stat_t found;
  const bool is = zip_stat(archive_, name.c_str(), 0, &found) == 0 && found.valid & ZIP_STAT_SIZE;
  return is ? std::optional(found) : std::nullopt;
}

std::optional<std::uint32_t> Archive::checksum(const std::string& name) const {
  const std::optional<zip_stat_t> file = about(name);
  return file ? std::optional(file->crc) : std::nullopt;
}

std::optional<std::string> Archive::read(const std::string& name) const {
  const std::optional<zip_stat_t> known = about(name);
  if (!known) return {};
  zip_file_t* const file = zip_fopen(archive_, name.c_str(), 0);
  if (!file) return {};
  std::string bytes(known->size, '\0');
  const zip_int64_t read = zip_fread(file, bytes.data(), bytes.size());
  const bool whole = zip_fclose(file) == 0 && read == zip_int64_t(bytes.size());
  return whole ? std::optional(std::move(bytes)) : std::nullopt;
}

bool Archive::isWithinBudget() const {
  zip_uint64_t total = 0;
  const auto count = zip_uint64_t(zip_get_num_entries(archive_, 0));
  for (zip_uint64_t i = 0; i < count; ++i) {
    zip_stat_t file;
    if (zip_stat_index(archive_, i, 0, &file) != 0 || file.size > budget::package - total) return false;
    total += file.size;
  }
  return true;
}

}  // namespace engine
