/*
 * Reads the patterns and derives their name, description and picture from the id alone, so a new
 * pattern needs two texts and a sprite with its number.
 */
#include "data/tables/pattern_script.h"

#include "core/assets/object_pool.h"
#include "core/tables/lang.h"
#include "engine/data/pictures.h"

namespace {

const TableFile<PatternScript> file("pattern", {.checksum = true});

}  // namespace

void PatternScript::read(Cells& row) {
  row.read(id, 0);
  row.read(condition);
  row.read(target);
  row.read(action);
}

std::string PatternScript::GetName() const { return Lang::MSG("PATTERN_NAME_" + std::to_string(id)); }
std::string PatternScript::GetDesc() const { return Lang::MSG("PATTERN_DESC_" + std::to_string(id)); }
engine::Ref<engine::Sprite> PatternScript::GetImage() const {
  // Goes through the ObjectPool, whose instance must exist by then.
  return ObjectPool::Instance()->loadingprefabs->getSprite("pattern/pattern_" + std::to_string(id));
}
