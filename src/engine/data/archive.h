// The files of a package in a zip archive.
#pragma once

#include <zip.h>

#include <cstdint>
#include <cstdio>
#include <memory>

#include "engine/data/assets.h"

namespace engine {

class Archive : public FileSource {
 public:
  // Returns nullptr if it isn't an archive, is truncated or is too large.
  static std::unique_ptr<Archive> from(std::string bytes);
  struct Closer {
    void operator()(std::FILE* file) const { std::fclose(file); }
  };
  using File = std::unique_ptr<std::FILE, Closer>;
  // Reads files on demand from an open archive, which stays valid if the file is replaced on the disk.
  static std::unique_ptr<Archive> from(File file);
  ~Archive() override;

  std::vector<std::string> names() const override;
  std::optional<std::string> read(const std::string& name) const override;
  // CRC-32 of a file, to compare files without unpacking them. Returns nullopt if there is no such file.
  std::optional<std::uint32_t> checksum(const std::string& name) const;

 private:
  explicit Archive(std::string bytes) : content_(std::move(bytes)) {}
  static std::unique_ptr<Archive> made(std::unique_ptr<Archive> archive, zip_source_t* source);
  std::optional<zip_stat_t> about(const std::string& name) const;
  bool isWithinBudget() const;

  const std::string content_;
  zip_t* archive_ = nullptr;
};

}  // namespace engine
