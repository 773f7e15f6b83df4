/*
 * Decides which finds are announced and turns a find into a sentence in the reader's language. The
 * sender asks isWorthTelling and limits the data with sharedData; the receiver calls wordsFor,
 * which looks up the place and the thing in its own tables. Both sides rely on the ids that aren't
 * used being 0.
 */
#include "community/chat/loot_words.h"

#include "core/tables/lang.h"
#include "core/ui/zq_color.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/number.h"

using namespace engine;

namespace {

constexpr int bestCommonGrade = 3;  // legendary items are announced above this grade

struct Name {
  std::string colored, plain;
};

bool namesStage(RecordTypes::Place place) {
  return place == RecordTypes::Place::World || place == RecordTypes::Place::WorldFirstClear;
}

// For "12,3" the part before the comma gives stage 12. Without a comma the whole text is parsed,
// and text without a number counts as stage 0. Places that don't name a stage ignore the data.
std::optional<std::string> placeOf(const LootingData& loot) {
  const std::string name = nameOf(loot.place);
  if (!enumNamed<RecordTypes::Place>(name)) return std::nullopt;
  const std::string text = Lang::MSG("Place" + name);
  if (!namesStage(loot.place)) return text;
  const auto stage = StageDataScript::GET(parseInt(loot.data.substr(0, loot.data.find(','))).value_or(0));
  return stage ? std::optional(format(text, stage->Name)) : std::nullopt;
}

// The first id found in its table wins, in the order mod, item, skin, hero.
std::optional<Name> thingOf(const LootingData& loot) {
  if (const auto mod = ModScript::GET(loot.mod_id)) return Name{mod->GetNameWithColor(), mod->GetName()};
  if (const auto item = ItemScript::GET(loot.item_id)) return Name{item->GetNameWithColor(), item->GetName()};
  if (const auto skin = SkinScript::GET(loot.skin_id)) return Name{skin->GetNameWithColor(), skin->Name};
  if (const auto hero = StageUnitScript::GET(loot.hero_id))
    return Name{ZQColor::SetColorHtml(ZQColor::YELLOW, hero->name), hero->name};
  return std::nullopt;
}

}  // namespace

// A legendary item of grade 3 stays quiet, one of grade 4 is announced. A hero is announced for
// any positive id, without a look at the table.
bool isWorthTelling(const LootingData& loot) {
  if (const auto mod = ModScript::GET(loot.mod_id)) return mod->Rank == UIDefine::SUPER;
  if (const auto item = ItemScript::GET(loot.item_id))
    return item->Rank == UIDefine::LEGENDARY && item->Grade > bestCommonGrade;
  if (const auto skin = SkinScript::GET(loot.skin_id)) return skin->Rank == UIDefine::LEGENDARY;
  return loot.hero_id > 0;
}

std::string sharedData(RecordTypes::Place place, const std::string& data) { return namesStage(place) ? data : ""; }

std::optional<std::string> wordsFor(const LootingData& loot) {
  const std::optional<std::string> place = placeOf(loot);
  const std::optional<Name> thing = thingOf(loot);
  if (!place || !thing) return std::nullopt;
  // ToHangleConsonant3 gets the plain name, so that colour markup doesn't reach it.
  return format(Lang::MSG("GUILD_MEMBER_GET_ALARM"), *place, thing->colored, Lang::ToHangleConsonant3(thing->plain));
}
