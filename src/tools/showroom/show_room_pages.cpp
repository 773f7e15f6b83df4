// Pages of the show room for glows and dyes.
#include <algorithm>

#include "engine/ui/text.h"
#include "tools/showroom/scene_show_room.h"
#include "tools/showroom/scene_show_room_item.h"
#include "tools/showroom/show_room_models.h"
#include "tools/small_tools.h"
#include "tools/tool_panel.h"

using namespace engine;

namespace {

// Shows the page whose tab is on.
struct ToolPages : Component {
  LOCAL_COMPONENT(ToolPages, Component)

  std::vector<Ref<Toggle>> tabs;
  std::vector<GameObject> pages;
  FIELDS(tabs, pages)

  void turn() {
    // Tabs and pages belong together by index, so there must be a tab for each page.
    for (std::size_t i = 0; i < pages.size(); ++i) pages[i]->setActive(tabs[i]->isOn());
  }
  OPERATIONS(turn)
};

// Edits the glows in the visible model's SceneShowRoomItem directly and keeps no copy of them. As
// the item panel changes the same component, the inspector reads everything again when it is
// enabled and when the model changes.
struct GlowInspector : Component {
  LOCAL_COMPONENT(GlowInspector, Component)

  Ref<Dropdown> items, side;
  GameObject controls, noGlow;
  tools::NumberFields position, rotation, scale;
  FIELDS(items, side, controls, noGlow, position, rotation, scale)

  void onCreated() override { listen(SceneShowRoom::Instance()->modelChanged, &GlowInspector::onEnabled); }

  void onEnabled() override {
    // Keeps chooseItem from reacting to the selection set here, which would take off the item and
    // equip it again.
    isFilling = true;
    items->setOptions(fitting().EquipItemNames);
    items->setSelected(fitting().SelectItemIndex);
    isFilling = false;
    refresh();
  }

  void chooseItem() {
    if (isFilling) return;
    // Must come before the new index is set, as it resets SelectItemIndex to 0. SelectItem would
    // then equip nothing.
    fitting().DestroyEquipItemsObject();
    fitting().SelectItemIndex = items->selected();
    fitting().SelectItem();
    refresh();
  }

  void refresh() {
    controls->setActive(bool(glow().object));
    noGlow->setActive(!glow().object);
    // While the nine fields are filled one by one, move must not write their mixture of old and
    // new values into the glow.
    isFilling = true;
    tools::showVector(position, glow().Position);
    tools::showVector(rotation, glow().Rotation);
    tools::showVector(scale, glow().Scale);
    isFilling = false;
  }

  void move() {
    // All three vectors must be readable: a single unfinished field holds back the whole change.
    const auto at = tools::vectorIn(position), turn = tools::vectorIn(rotation), size = tools::vectorIn(scale);
    if (isFilling || !at || !turn || !size) return;
    // Replaces the three vectors but keeps the object, to which the next line applies them.
    glow() = {glow().object, *at, *turn, *size};
    isLeft() ? fitting().UpdateEffectTransformL() : fitting().UpdateEffectTransformR();
  }

  void showVariant(int variant) { isLeft() ? fitting().EffectLOn(variant) : fitting().EffectROn(variant); }

  void saveGlows() {
    Text& status = *SceneShowRoom::Instance()->status;
    tools::attempt(status, [&] {
      // The message appears only after a real save; without a glow, clickEffectSave returns false
      // and the old text stays.
      if (fitting().clickEffectSave()) status.setText("Saved item_effect_transfrom.json");
    });
  }
  OPERATIONS(chooseItem, refresh, move, showVariant, saveGlows)

 private:
  static SceneShowRoomItem& fitting() {
    return *SceneShowRoom::Instance()->modelManager->GetModel()->get<SceneShowRoomItem>();
  }
  // Option 1 is the left side, and any other selection counts as the right one.
  bool isLeft() const { return side->selected() == 1; }
  SceneShowRoomItem::Offset& glow() const { return isLeft() ? fitting().EffectL : fitting().EffectR; }

  bool isFilling = false;
};

// Lets the user pick a kept dye or add a new one. The selector's list and the options of the
// dropdown grow together, so that both have the same order.
struct DyePage : Component {
  LOCAL_COMPONENT(DyePage, Component)

  Ref<ShaderColorSelector> selector;
  Ref<Dropdown> kept;
  Ref<TextInput> typed;
  FIELDS(selector, kept, typed)

  void onStarted() override {
    // If loading fails, the page still opens, but keep does nothing from then on.
    isReadable = tools::attempt(status(), [this] { selector->load(); });
    kept->setOptions(selector->colors);
    choose();
  }

  void choose() { typed->setText(kept->option(kept->selected())); }

  void keep() {
    // Dyes are written without "#", which is added just for the check: "ff8000" is parsed as
    // "#ff8000". Text that is no color or is already in the list is ignored.
    if (!isReadable || !Color::parse("#" + typed->text()) || std::ranges::count(selector->colors, typed->text()) > 0)
      return;
    // The dye joins the list before save is called, as save gets no argument and the new dye
    // reaches it only through the selector.
    selector->colors.push_back(typed->text());
    kept->addOption(typed->text());
    if (tools::attempt(status(), [this] { selector->save(); })) status().setText("Saved maskColor.json");
  }
  OPERATIONS(choose, keep)

 private:
  static Text& status() { return *SceneShowRoom::Instance()->status; }

  bool isReadable = false;  // false until the list of dyes is loaded: a damaged one must not be overwritten
};

}  // namespace
