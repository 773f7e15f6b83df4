// Draws a formation as the battle places it: the first child stands where the hero of the first slot does, and so on.
// The front is on the right.
#include <algorithm>

#include "battle/loading/formation_cells.h"
#include "core/assets/resources.h"
#include "core/base/game_object.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rectangle.h"

using namespace engine;

namespace {

constexpr int columns = 5;
constexpr int lowestRow = 1, highestRow = 7;  // rows of the battle's grid that formations use

Vec2 placeOf(int cell) {
  return {float(cell % columns) / (columns - 1), float(cell / columns - lowestRow) / (highestRow - lowestRow)};
}

class FormationPlan : public Component {
  LOCAL_COMPONENT(FormationPlan, Component)

  int formation = 0;
  FIELDS(formation)

  void onCreated() override {
    const Ref<TextAsset> file = Resources::Load<TextAsset>(format("formation/Formation_{0}", formation));
    const std::vector<int> cells = formationCells(file->text);
    const int slots = std::min(object().childCount(), int(cells.size()));
    for (int slot = 0; slot < slots; ++slot) {
      const Vec2 place = placeOf(cells[std::size_t(slot)]);
      object().child(slot)->rectangle()->setAnchor(Anchor{place, place});
    }
  }
};

}  // namespace
