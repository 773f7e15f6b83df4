#include "net/hero_requests.h"

#include "core/logger.h"

namespace {

void tell(const char* request) { Logger::Warning("{0}: there is no server to ask yet", request); }

}  // namespace

void HeroUpgrade::Request(int, int, int, Callback) { tell("HeroUpgrade"); }
void HeroOverclock::Request(int, int, int, Callback) { tell("HeroOverclock"); }
void ModEquip::Request(int, int, int, Callback) { tell("ModEquip"); }
void ItemEquip::Request(int, int, Callback) { tell("ItemEquip"); }
