/*
 * Picks a clan's picture by the CRC-32 of its name.
 */
#include "community/clan/clan_crest.h"

#include "core/assets/resources.h"
#include "engine/base/bytes.h"
#include "engine/data/pictures.h"

using namespace engine;

namespace {

// The remainder selects crest_0 to crest_5; another number would reassign crests.
constexpr unsigned crests = 6;

}  // namespace

Ref<Sprite> crestOf(const std::string& clanName) {
  return Resources::Load<Sprite>("clan/crest_" + std::to_string(crc32(clanName) % crests));
}
