#include "heroes/hero_prt.h"

#include "data/player/hero_data.h"
#include "data/tables/pattern_script.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_3d_viewer.h"
#include "heroes/hero_face.h"

using namespace engine;

REGISTER(HeroPRT)

namespace {

constexpr Color dimmed{0.5f, 0.5f, 0.5f, 1};

}  // namespace

void HeroPRT::onCreated() { listen(Hero3DViewer::OnEndUpgradeEffectEvent, &HeroPRT::OnEndUpgradeEffectEvent); }

void HeroPRT::OnEndUpgradeEffectEvent(const Hero& hero_data, bool succeed) {
  if (succeed && hero_data == heroData) UpdateData();
}

void HeroPRT::SetData(Hero hero_data, bool with_face) {
  heroData = std::move(hero_data);
  FaceImage->object().setActive(with_face);
  UpdateData();
}

void HeroPRT::UpdateData() {
  const bool wasDimmed = !graphicColors.empty();
  SetColor(false);
  const TableRow<PatternScript> pattern = heroData ? PatternScript::GET(heroData->UNIT_SCRIPT->pattern_id) : nullptr;
  Pattern->object().setActive(pattern != nullptr);
  if (pattern) Pattern->setSprite(pattern->GetImage());
  FaceImage->setSprite(HeroFace::GET_FACE_SPRITE(heroData ? heroData->GetFace() : ""));
  RankText->setText(heroData ? std::to_string(heroData->Rank) : "");
  TechText->setText(heroData ? std::to_string(heroData->Tech) : "");
  Background->setColor(heroData ? heroData->UNIT_SCRIPT->GetRaceColor() : Color{1, 1, 1, 1});
  SetColor(wasDimmed);
}

void HeroPRT::SetClickAction(std::function<void()> click_action) {
  clickAction = std::move(click_action);
  object().get<Button>()->setEnabled(bool(clickAction));
}

void HeroPRT::OnClick() {
  if (const std::function<void()> action = clickAction) action();  // a copy, as the action may set another one
}

void HeroPRT::showBorder(bool shown) { object().find("Border")->setActive(shown); }

HeroPRT::Graphics HeroPRT::GetGraphics() const { return object().getAllInChildren<Graphic>(); }

void HeroPRT::SetBlackAndWhite(const Ref<Material>& mat) {
  for (const Ref<Graphic>& graphic : GetGraphics()) graphic->setMaterial(mat);
}

void HeroPRT::SetColor(bool isBlack) {
  if (isBlack != graphicColors.empty()) return;
  const Graphics graphics = GetGraphics();
  for (std::size_t i = 0; i < graphics.size(); ++i) {
    if (isBlack) graphicColors.push_back(graphics[i]->color());
    graphics[i]->setColor(isBlack ? dimmed.withAlpha(graphicColors[i].a) : graphicColors.at(i));
  }
  if (!isBlack) graphicColors.clear();
}
