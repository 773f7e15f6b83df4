// The files of a package, packed as zip.
#pragma once

#include <zip.h>

#include <cstdint>
#include <cstdio>
#include <memory>

#include "engine/data/assets.h"

namespace engine {

class Archive : public FileSource {
 public:
  // None when it is no archive, a cut-off one, or one that is too large.
  static std::unique_ptr<Archive> from(std::string bytes);
  // Reads from an open file what is asked for. It stays as it is when another takes its place on the disk.
  struct Closer {
    void operator()(std::FILE* file) const { std::fclose(file); }
  };
  using File = std::unique_ptr<std::FILE, Closer>;
  static std::unique_ptr<Archive> from(File file);
  ~Archive() override;

  std::vector<std::string> names() const override;
  std::optional<std::string> read(const std::string& name) const override;
  // Tells two files apart without unpacking them. None when there is no such file.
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
