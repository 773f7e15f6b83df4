// Packs folders of content into the archives that a patch server offers.
#pragma once

#include <string>

#include "engine/base/fields.h"
#include "engine/base/files.h"

namespace engine {

// Content of "filesize.json": the sizes of the packages in bytes.
struct PackageSizes {
  struct Entry {
    std::string id;
    std::int64_t size = 0;
    FIELDS(id, size)
  };
  std::int64_t TotalSize = 0;
  std::vector<Entry> fileSizeList;
  FIELDS(TotalSize, fileSizeList)
};

inline constexpr const char* manifestPackage = "AssetBundles";

// Packs each folder in `source` into an archive of the same name in `target`, and adds the manifest package and the
// size list. A folder's "package.json" may name packages that it depends on: {"dependsOn": ["heroes"]}. The same
// content always results in the same bytes, and only changed archives are written. Returns how many were written.
int packContent(const Path& source, const Path& target);

}  // namespace engine
