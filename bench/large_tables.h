// The content as it is shipped, except for tables that `grow` has made longer: it repeats the first row under new ids.
#pragma once

#include <map>

#include "core/assets/resources.h"
#include "engine/base/files.h"
#include "engine/data/pictures.h"

struct LargeTables : IAssetManager {
  static constexpr int firstId = 5000;
  engine::AssetBank shipped{engine::folderSource((engine::folders().content / "packages").string())};
  std::map<std::string, std::unique_ptr<engine::TextAsset>> grown;

  void grow(const std::string& name, int rows) {
    auto& table = grown[name] = std::make_unique<engine::TextAsset>();
    table->text = engine::as<engine::TextAsset>(shipped.load(name, *engine::assetKind<engine::TextAsset>()))->text;
    // The cells keep their leading comma and the line's end: "7,a,b" becomes "5000,a,b", then
    // "5001,a,b". The shipped text must end with a newline, or the first new row joins the last
    // old one.
    const std::string row = table->text.substr(0, table->text.find('\n') + 1), cells = row.substr(row.find(','));
    for (int id = firstId; rows > 0; ++id, --rows) table->text += std::to_string(id) + cells;
  }
  // Only the part after the last slash counts as the name. A grown table answers only requests for
  // text; another kind under the same name still comes from the shipped content.
  engine::Ref<engine::Object> Load(std::string_view path, const engine::AssetKind& type) override {
    const std::string name(path.substr(path.rfind('/') + 1));
    const auto own = grown.find(name);
    return own != grown.end() && &type == engine::assetKind<engine::TextAsset>()
               ? engine::Ref<engine::Object>(own->second.get())
               : shipped.load(name, type);
  }
};
