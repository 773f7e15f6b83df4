/*
 * Packs each content folder into a zip archive in memory and writes it if its bytes differ from
 * the file in the target folder. `packContent` goes through the folders in sorted order and
 * collects a hash, the dependencies and the size of each archive on the way. The manifest package
 * and the size list come last, because they are made from these results.
 */
#include "engine/data/pack.h"

#include <zip.h>

#include <algorithm>
#include <stdexcept>

#include "engine/base/bytes.h"
#include "engine/data/json.h"
#include "engine/data/packages.h"

namespace engine {

namespace {

constexpr const char* optionsFile = "package.json";

struct PackageOptions {
  std::vector<std::string> dependsOn;
  FIELDS(dependsOn)
};

struct File {
  std::string name;
  std::string bytes;
};

// False for sounds and bitmaps, which are already compressed.
bool compresses(const std::string& name) { return !name.ends_with(".ogg") && !name.ends_with(".png"); }

std::string archive(const std::vector<File>& files) {
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* const target = zip_source_buffer_create(nullptr, 0, 0, &error);
  zip_t* const zip = target ? zip_open_from_source(target, ZIP_TRUNCATE, &error) : nullptr;
  if (!zip) throw std::runtime_error(zip_error_strerror(&error));
  // `zip_close` gives up the archive's hold on the source. This extra one keeps the packed bytes
  // readable afterwards, and `zip_source_free` below releases it.
  zip_source_keep(target);
  for (const File& file : files) {
    // The final 0 means that libzip only borrows the bytes. It reads them in `zip_close`, so
    // `files` must stay unchanged until then.
    zip_source_t* const bytes = zip_source_buffer(zip, file.bytes.data(), file.bytes.size(), 0);
    const zip_int64_t index = zip_file_add(zip, file.name.c_str(), bytes, ZIP_FL_ENC_UTF_8);
    if (index < 0) throw std::runtime_error(zip_strerror(zip));
    zip_set_file_compression(zip, zip_uint64_t(index), compresses(file.name) ? ZIP_CM_DEFLATE : ZIP_CM_STORE, 0);
    // Always 1 January 1980, so that the bytes don't depend on the time of packing.
    zip_file_set_dostime(zip, zip_uint64_t(index), 0, 0x21, 0);
  }
  if (zip_close(zip) != 0) throw std::runtime_error(zip_strerror(zip));
  zip_source_open(target);
  // The position at the end is the packed size. The source is then rewound to read everything at
  // once.
  zip_source_seek(target, 0, SEEK_END);
  std::string packed(std::size_t(zip_source_tell(target)), '\0');
  zip_source_seek(target, 0, SEEK_SET);
  zip_source_read(target, packed.data(), packed.size());
  zip_source_close(target);
  zip_source_free(target);
  return packed;
}

std::vector<File> filesOf(const FileSource& folder) {
  // The options file is only meant for packing and doesn't go into the archive.
  std::vector<File> files;
  for (const std::string& name : folder.names())
    if (name != optionsFile) files.push_back({name, folder.read(name).value_or("")});
  return files;
}

bool writeChanged(const Path& file, const std::string& bytes) {
  // A file that doesn't exist gives an empty optional, which equals no string, so it is written.
  if (readFile(file) == bytes) return false;
  writeFile(file, bytes);
  return true;
}

}  // namespace

int packContent(const Path& source, const Path& target) {
  std::vector<Path> folders;
  for (const auto& entry : std::filesystem::directory_iterator(source))
    if (entry.is_directory()) folders.push_back(entry.path());
  // A directory is listed in no particular order. Without sorting, the manifest could differ
  // between runs over the same content.
  std::sort(folders.begin(), folders.end());

  PackageManifest manifest;
  PackageSizes sizes;
  int written = 0;
  for (const Path& folder : folders) {
    const std::string name = folder.filename().string();
    const std::string packed = archive(filesOf(*folderSource(folder.string())));
    // Without a "package.json" the package depends on nothing.
    PackageOptions options;
    if (const std::optional<std::string> text = readText(folder / optionsFile))
      if (const JsonError error = fromJson(*text, options)) throw std::runtime_error(name + ": " + error.text);
    // The hash covers the packed archive and not the files in it, so it changes with any byte of
    // the package.
    manifest.packages.push_back({name, contentHash(packed), options.dependsOn});
    sizes.fileSizeList.push_back({name, std::int64_t(packed.size())});
    sizes.TotalSize += std::int64_t(packed.size());
    written += writeChanged(target / name, packed);
  }
  // Counted like a package: if one of two folders has changed, its new hash changes the manifest
  // too, and the result is 2. The size list isn't counted.
  written += writeChanged(target / manifestPackage, archive({{"AssetBundles.manifest", toJson(manifest)}}));
  writeChanged(target / "filesize.json", toJson(sizes));
  return written;
}

}  // namespace engine
