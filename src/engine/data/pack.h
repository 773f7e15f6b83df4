// Makes the archives that a patch server offers from folders of content.
#pragma once

#include <string>

#include "engine/base/fields.h"
#include "engine/base/files.h"

namespace engine {

// The file "filesize.json": how much there is to fetch.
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

// Each folder below `source` becomes an archive of its name in `target`, beside the manifest package and the size list.
// A folder's "package.json" may name others that it needs: {"dependsOn": ["heroes"]}. The same content gives the same
// bytes, and only what has changed is written. Returns how many archives were written.
int packContent(const Path& source, const Path& target);

}  // namespace engine
