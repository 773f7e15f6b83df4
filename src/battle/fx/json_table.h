// Table stored as JSON instead of comma-separated text. These few tables say where things sit on the models, and are
// part of the program, as the models are.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/assets/edited_content.h"
#include "core/assets/resources.h"
#include "core/tables/table.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/data/json.h"
#include "engine/data/own_packages.h"
#include "engine/data/pictures.h"

template <class Entry>
class JsonTable {
 public:
  JsonTable(std::string file, TableLoader init) : name(std::move(file)) { registerTable(name, init); }

  // Returns nullopt and logs an error if the file is missing or isn't a list of such entries.
  std::optional<std::vector<Entry>> read() const {
    std::optional<std::string> text;
    if (editedContent.empty()) text = engine::OwnPackages::text(name + ".json");
    if (!text)
      if (const auto file = Resources::Load<engine::TextAsset>(name)) text = file->text;
    std::vector<Entry> entries;
    const engine::JsonError error = text ? engine::fromJson(*text, entries) : engine::JsonError{"is missing"};
    if (!error) return entries;
    complain(error.text);
    return {};
  }
  // For the editors. Writes one entry per line, so that changes can be read and merged.
  void write(const std::vector<Entry>& entries) const {
    std::string lines;
    for (const Entry& entry : entries) lines += (lines.empty() ? "\n  " : ",\n  ") + engine::toJson(entry);
    writeContentFile(engine::folders().content / "packages/tables" / (name + ".json"), "[" + lines + "\n]\n");
  }
  void complain(const std::string& what) const { engine::logError("table " + name + ": " + what); }

 private:
  const std::string name;
};
