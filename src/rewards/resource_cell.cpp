#include "rewards/resource_cell.h"

#include <algorithm>

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "heroes/inventory/mod_panel.h"
#include "lobby/user_banner.h"
#include "research/research_script.h"

using namespace engine;

REGISTER(RewardPicture)

namespace {

using Thing = RecordTypes::Kind;
constexpr float cellSize = 60;  // the size of cell that the sizes below are meant for

struct Picture {
  Ref<Sprite> sprite;
  Vec2 size;  // 0: the sprite's own size
  Color color = Color{1, 1, 1, 1};
  Vec2 at{0};
};
struct Look {
  std::string name;
  Picture image, border;
};

Ref<Sprite> icon(const std::string& name) { return Resources::Load<Sprite>("etc/" + name); }
Ref<Sprite> icon(const std::string& name, int rank) { return icon(name + std::to_string(rank)); }

// Ids that aren't in the tables get a general name and picture.
Look lookOf(RecordTypes::Kind kind, int id) {
  const Vec2 whole(cellSize), face(56, 63);
  switch (kind) {
    case Thing::Gold: return {Lang::MSG("GOLD"), {icon("gold_big"), whole}, {}};
    case Thing::Chip: return {Lang::MSG("CHIP"), {icon("chip_big"), whole}, {}};
    case Thing::Ball: return {Lang::MSG("BALL"), {icon("ball_normal"), whole}, {}};
    case Thing::BallSuper: return {Lang::MSG("BALL_SUPER"), {icon("ball_super"), whole}, {}};
    case Thing::Mod:
      if (const TableRow<ModScript> mod = ModScript::GET(id))
        return {mod->GetNameWithColor(), {mod->GetImage(), {48, 34}}, {icon("mod", mod->Rank), {60, 55}}};
      return {Lang::MSG("MOD"), {}, {icon("mod", 0), {60, 55}}};
    case Thing::Item:
      if (const TableRow<ItemScript> item = ItemScript::GET(id))
        return {item->GetNameWithColor(), {icon("icon_item"), {42, 42}}, {icon("item", item->Rank), whole}};
      return {Lang::MSG("ITEM"), {icon("icon_item"), {42, 42}}, {icon("item", 0), whole}};
    case Thing::Skin: {
      const TableRow<SkinScript> skin = SkinScript::GET(id);
      return {
          skin ? skin->GetNameWithColor() : "?", {HeroFace::GET_FACE_SPRITE(skin ? skin->GetFace() : ""), face}, {}};
    }
    case Thing::Hero: {
      const TableRow<StageUnitScript> unit = StageUnitScript::GET(id);
      return {unit ? unit->name : Lang::MSG("HERO"), {HeroFace::GET_FACE_SPRITE(HeroFace::keyOf(id)), face}, {}};
    }
    case Thing::Spray:
      if (const TableRow<SprayScript> spray = SprayScript::GET(id))
        return {Lang::MSG("SPRAY"),
                {spray->GetRankIcon(), {30, 34}},
                {icon("spray_color"), {60, 29}, spray->NewColor, {6, -13}}};
      return {Lang::MSG("SPRAY"), {icon("icon_spray"), {30, 34}}, {}};
    case Thing::Banner: {
      const auto goals = ResearchScript::GET_LIST(ResearchScript::BANNER);
      const auto goal = std::ranges::find_if(goals, [id](const auto& g) { return g->Reward == id; });
      return {goal == goals.end() ? Lang::MSG("BANNER") : (*goal)->Name, {UserBanner::GET_ICON_IMAGE(id), Vec2(0)}, {}};
    }
  }
  return {};
}

void show(const SceneObject& cell, std::string_view child, const Picture& picture, float scale) {
  const Ref<Image> image = cell.findByName(child)->get<Image>();
  image->object().setActive(bool(picture.sprite));
  if (!picture.sprite) return;
  image->setSprite(picture.sprite);
  image->setColor(picture.color);
  if (picture.size == Vec2(0))
    image->setNativeSize();
  else
    image->rectangle().setSize(picture.size * scale);
  image->rectangle().setAnchoredPosition(picture.at * scale);
}

// If the cell contains a ModPanel, that shows mods instead of "Border" and "Image".
void show(const SceneObject& cell, Look look, Thing kind, int id, float scale) {
  if (const Ref<ModPanel> tile = cell.getInChildren<ModPanel>()) {
    const bool isMod = kind == Thing::Mod && ModScript::GET(id);
    tile->object().setActive(isMod);
    tile->object().setLocalScale(Vec3(scale * cellSize / tile->object().rectangle()->width()));
    if (isMod) {
      tile->SetData(ModPanel::IMAGE, id, false);
      look = {};
    }
  }
  show(cell, "Border", look.border, scale);
  show(cell, "Image", look.image, scale);
}

template <class Script>
UIDefine::RANK rankIn(int id) {
  const TableRow<Script> row = Script::GET(id);
  return row ? row->Rank : UIDefine::NONE;
}

}  // namespace

UIDefine::RANK rankOfResource(Thing kind, int id) {
  switch (kind) {
    case Thing::Mod: return rankIn<ModScript>(id);
    case Thing::Item: return rankIn<ItemScript>(id);
    case Thing::Skin: return rankIn<SkinScript>(id);
    case Thing::Spray: return rankIn<SprayScript>(id);
    default: return UIDefine::NONE;
  }
}

std::string effectsOfResource(Thing kind, int id) {
  if (const TableRow<ModScript> mod = kind == Thing::Mod ? ModScript::GET(id) : nullptr) return mod->GetBuffStrings();
  const TableRow<ItemScript> item = kind == Thing::Item ? ItemScript::GET(id) : nullptr;
  std::string lines = item ? item->GetAbilityText(false) : "";
  if (lines.ends_with('\n')) lines.pop_back();
  return lines;
}

Ref<Sprite> figureOf(Thing kind, int id) {
  const TableRow<SkinScript> skin = kind == Thing::Skin ? SkinScript::GET(id) : nullptr;
  if (kind != Thing::Hero && !skin) return {};
  const TableRow<StageUnitScript> hero = StageUnitScript::GET(skin ? skin->HeroID : id);
  return hero ? hero->GetHeroImage(skin ? id : 0) : nullptr;
}

std::string RewardPicture::SetData(Thing kind, int id) {
  Look look = lookOf(kind, id);
  if (const TableRow<ItemScript> item = kind == Thing::Item ? ItemScript::GET(id) : nullptr)
    look.image = {item->GetImage(), Vec2(48)};
  if (kind == Thing::Banner) look.image.size = Vec2(cellSize);

  const Ref<Sprite> figure = wholeFigures ? figureOf(kind, id) : nullptr;
  Figure->object().setActive(bool(figure));
  Figure->setSprite(figure);
  const Vec2 size = object().rectangle()->size();
  show(object(), figure ? Look() : look, kind, id, std::min(size.x, size.y) / cellSize);
  return look.name;
}

std::string showResource(SceneObject& cell, Thing kind, int id) {
  const Look look = lookOf(kind, id);
  show(cell, look, kind, id, 1);
  return look.name;
}

void fillResourceCell(SceneObject& cell, const RecordTypes::ItemInfo& item, std::string_view between) {
  const std::string name = showResource(cell, item.kind, item.id);
  // Non-breaking space, so that the sign stays with its number.
  const std::string count = "x\u00A0" + written(item.count);
  cell.findByName("NameAndCount")->getInChildren<Text>()->setText(name + std::string(between) + count);
}
