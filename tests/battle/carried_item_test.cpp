// Whether the shipped figures and items fit each other, in battle and in the lobby.
#include "battle/fx/item_transfrom_script.h"
#include "battle_test.h"
#include "core/assets/resources.h"
#include "data/tables/item_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/world.h"
#include "engine/view/held_renderer.h"

using namespace engine;

using CarriedItemTest = BattleTest;

TEST_F(CarriedItemTest, ItemsShowInHandAndGlowByGrade) {
  openField();
  for (const TableRow<ItemScript>& item : ItemScript::GET_LIST()) {
    for (const char* place : {"", "_ui"}) {
      const std::string name = StageUnitScript::GET(item->KindID)->prefab + place;
      SCOPED_TRACE(name + " with " + std::to_string(item->ID));
      const GameObject model = copy(Resources::Load<SceneObject>(name));
      ItemTransfromScript::EQUIP_ITEM(model, item->KindID, item.get(), ItemTransfromScript::Auto, true);
      std::map<std::string, int> shown;
      for (const Ref<HeldRenderer>& piece : model->getAllInChildren<HeldRenderer>(SceneObject::Search::ActiveOnly))
        shown[piece->object().name] += bool(piece->sprite);
      EXPECT_EQ(shown["item_" + std::to_string(item->ImageID)], 1);
      EXPECT_EQ(shown["Halo"], item->GetItemEffectIndex() >= 0 ? 1 : 0);
      destroy(model);
    }
  }
  EXPECT_EQ(log.all(), "");
}
