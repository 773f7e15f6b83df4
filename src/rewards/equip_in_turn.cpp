#include "rewards/equip_in_turn.h"

#include <optional>

#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "data/tables/item_script.h"

engine::Sequence equipInTurn(engine::SharedRef<HeroData> hero, std::vector<Equipping>& steps) {
  for (Equipping& step : steps) {
    // The reply may come after this sequence has ended.
    const auto answer = std::make_shared<std::optional<bool>>();
    const auto hear = [answer](bool succeeded) { *answer = succeeded; };
    if (step.isItem()) {
      step.replaced = hero->Item ? hero->Item->ID : 0;
      hero->RequestEquipItem(step.id, hear);
    } else {
      step.replaced = hero->ModID.at(std::size_t(step.slot));
      hero->RequestEquipMod(step.slot, step.id, hear);
    }
    co_await engine::until([&answer] { return answer->has_value(); });
    step.succeeded = **answer;
  }
}
