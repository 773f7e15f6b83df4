#include "heroes/hero/hero_dress_panels.h"

#include "data/player/follow_account.h"
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "data/player/user_data.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_3d_viewer.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero_face.h"
#include "heroes/hero_list_for_panel.h"
#include "heroes/inventory/spray_panel.h"

using namespace engine;

REGISTER(HeroDressPanel)
REGISTER(HeroSkinPanel)
REGISTER(HeroSprayPanel)

void HeroDressPanel::reset() {
  oldID = shownID = worn(*heroData);
  fillCells();
}

void HeroDressPanel::leaveHero() {
  if (!heroData) return;
  wear(*heroData, oldID);
  repaintFaces(heroData);
}

void HeroDressPanel::repaintFaces(const SharedRef<HeroData>& hero) const {
  for (const Ref<HeroFace>& face : HeroBook().HeroList->object().getAllInChildren<HeroFace>())
    if (face->heroData() == hero) face->RefeshHeroData();
}

void HeroDressPanel::tryOn(int id) {
  const bool mayApply = id != oldID && (id == 0 || isOwned(id));
  Cost->setActive(mayApply);
  Apply->setInteractable(mayApply);
  putOn(*heroData, id);
}

void HeroDressPanel::putOn(HeroData& hero, int id) {
  wear(hero, id);
  const SharedRef<HeroData>& shown = HeroBook().LastUpdateHeroData;
  if (&hero == shown.get() && std::exchange(shownID, id) != id) HeroBook().HeroViewer->SetData(shown);
}

// Scrolls to the cell's row, but stops at the list's end, so that the list doesn't spring back.
void HeroDressPanel::scrollTo(const SceneObject& cell) {
  Rectangle& content = *contentTransform->rectangle();
  const float room = std::max(content.size().y - content.above()->size().y, 0.f);
  const float top = cell.localPosition().y + cell.rectangle()->area().top();
  content.setAnchoredPosition({0, std::min(content.inner().top() - top, room)});
}

void HeroDressPanel::OnClickCancel() {
  if (activeAndEnabled()) putOn(*heroData, oldID);
  Hide();
}

void HeroDressPanel::OnClickApply() {
  const int id = worn(*heroData);
  if (id == oldID || (id != 0 && !isOwned(id))) return;
  request(id, whileAlive([this, id](bool succeeded) {
            if (succeeded) changed(id);
            OnClickCancel();
          }));
}

void HeroDressPanel::changed(int id) {
  oldID = id;
  putOn(*heroData, id);
  repaintFaces(heroData);
  HeroBook().ChangeSkinSlotColor();
  HeroBook().ChangeSpraySlotColor();
}

// ---- Skins

int HeroSkinPanel::worn(const HeroData& hero) const { return hero.GetSkinID(); }
void HeroSkinPanel::wear(HeroData& hero, int id) const { hero.ApplySkin(id); }
bool HeroSkinPanel::isOwned(int id) const { return UserData::Instance()->IsOwnSkin(id); }

void HeroSkinPanel::request(int id, Answer answer) const {
  HeroEquipSkin::Request(heroData->ID(), id, [answer](const HeroEquipSkin& reply) { answer(reply.IsSucceed()); });
}

void HeroSkinPanel::fillCells() {
  for (const auto& cell : contentTransform->children()) cell->setActive(false);
  int position = 0;
  showCell(position++, 0, heroData->UNIT_SCRIPT->prefab);
  for (const TableRow<SkinScript>& skin : SkinScript::GET_LIST_FROM_HERO(heroData->ID()))
    showCell(position++, skin->ID, skin->GetFace());
}

void HeroSkinPanel::showCell(int position, int skin, const std::string& faceKey) {
  GameObject cell = contentTransform->child(position);
  if (!cell) cell = copy(Resources::Load<SceneObject>("HeroFace"), contentTransform);
  cell->name = "Skin" + std::to_string(skin);
  cell->setActive(true);
  const Ref<HeroFace> face = cell->get<HeroFace>();
  const bool isWorn = skin == worn(*heroData);
  face->SetData(heroData->UNIT_SCRIPT->race, faceKey);
  face->SetClickAction([this, face, skin] { pressed(face, skin); });
  skin == 0 || isWorn || isOwned(skin) ? face->ShowWithNormal() : face->ShowWithTransparent();
  if (!isWorn) return;
  face->OnClick();
  scrollTo(*cell);
}

void HeroSkinPanel::pressed(const Ref<HeroFace>& face, int skin) {
  if (selectedHeroFace && selectedHeroFace != face) selectedHeroFace->Deselected();
  selectedHeroFace = face;
  tryOn(skin);
  Choice->setText(heroData->GetName());
}

// ---- Sprays

int HeroSprayPanel::worn(const HeroData& hero) const { return hero.GetSprayID(); }
void HeroSprayPanel::wear(HeroData& hero, int id) const { hero.ApplySpray(id); }
bool HeroSprayPanel::isOwned(int id) const { return UserData::Instance()->IsOwnSpray(id); }

void HeroSprayPanel::request(int id, Answer answer) const {
  HeroEquipSpray::Request(heroData->ID(), id, [answer](const HeroEquipSpray& reply) { answer(reply.IsSucceed()); });
}

void HeroSprayPanel::onCreated() {
  HeroDressPanel::onCreated();
  const GameObject prototype = Resources::Load<SceneObject>("SprayPanel");
  const auto addCell = [&](const TableRow<SprayScript>& spray) {
    const Ref<SprayPanel> cell = copy(prototype, contentTransform)->get<SprayPanel>();
    cell->SetData(spray, false);
    cell->object().name = "Spray" + std::to_string(cell->ID());
    cell->SetClickAction([this, cell] { pressed(cell); });
    cells.push_back(cell);
  };
  followAccount(*this, &HeroSprayPanel::showCounts);
  addCell(nullptr);
  for (const TableRow<SprayScript>& spray : SprayScript::GET_LIST()) addCell(spray);
}

void HeroSprayPanel::showCounts() {
  for (const Ref<SprayPanel>& cell : cells) cell->SetCount();
}

void HeroSprayPanel::fillCells() {
  if (selectedSprayPanel) selectedSprayPanel->Deselected();
  selectedSprayPanel = nullptr;
  for (const Ref<SprayPanel>& cell : cells) {
    cell->SetCount();
    cell->initLock(cell->ID());
    if (cell->ID() != worn(*heroData)) continue;
    cell->OnClick();
    scrollTo(cell->object());
  }
}

void HeroSprayPanel::pressed(const Ref<SprayPanel>& cell) {
  if (selectedSprayPanel == cell) return cell->ChangeLock();
  if (selectedSprayPanel) selectedSprayPanel->Deselected();
  selectedSprayPanel = cell;
  tryOn(cell->ID());
  Choice->setText(cell->Name());
}
