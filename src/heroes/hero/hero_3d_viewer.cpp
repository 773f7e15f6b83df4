#include "heroes/hero/hero_3d_viewer.h"

#include "app/game_master.h"
#include "battle/fx/item_effect_transfrom_script.h"
#include "battle/fx/item_transfrom_script.h"
#include "core/sound/sound_manager.h"
#include "core/tables/written.h"
#include "core/ui/ignore_clicks.h"
#include "data/player/hero_data.h"
#include "data/tables/figures.h"
#include "data/tables/item_script.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/view/renderer.h"
#include "heroes/hero/hero_texts.h"
#include "heroes/hero_marks.h"

using namespace engine;

REGISTER(Hero3DViewer)

namespace {

constexpr float shieldTime = 3;  // seconds
constexpr Vec3 modelTurn{12, 165, 0};
constexpr float stepAside = 104;  // interface units, in the line-up's layout

// Scale of the model. Only this hero is shown larger than the others.
float HeroScale(const StageUnitScript& unit) { return unit.prefab == "zhishen" ? 200.f / 180 : 1; }

// Equips the model with the hero's item. Legendary skins keep the weapon that they are drawn with.
void equip(const GameObject& model, const HeroData& hero) {
  const bool IsChangeItem = hero.GetSkinRank() != UIDefine::LEGENDARY;
  ItemTransfromScript::EQUIP_ITEM(model, hero.ID(), hero.Item.get(), ItemTransfromScript::Auto, IsChangeItem);
  ItemEffectTransfromScript::SET_EFFECT_SKIN(*model, hero.GetSkinID(),
                                             hero.Item ? hero.Item->GetItemEffectIndex() : -1);
}

// Colours only this model's material: a spray that is tried on must not show on other models of the hero.
void spray(const GameObject& model, const HeroData& hero) {
  const GameObject part = model->findByName(hero.GetFace());
  if (const Ref<Renderer> body = (part ? part : model)->get<Renderer>())
    body->material().colors["_MaskColor"] = hero.GetSpray();
}

}  // namespace

GameObject Hero3DViewer::makeModel(const HeroData& hero, const GameObject& place) {
  const GameObject dressed = figureNamed(hero.GetModelForUI());
  const GameObject prototype = dressed ? dressed : unitFigure(*hero.UNIT_SCRIPT, "{0}_ui");
  if (!prototype) return nullptr;
  const GameObject model = copy(prototype, place);
  model->setLocalPosition(Vec3(0));
  model->setLocalRotation(model->localRotation() * fromEuler(modelTurn));
  model->setLocalScale(Vec3(HeroScale(*hero.UNIT_SCRIPT)));
  equip(model, hero);
  spray(model, hero);
  return model;
}

void Hero3DViewer::SetData(SharedRef<HeroData> hero) {
  if (hero) LastUpdateHeroData = std::move(hero);
  if (!LastUpdateHeroData || LastUpdateHeroData->ID() == 0) return;
  const HeroData& shown = *LastUpdateHeroData;
  FloorImage->setSprite(shown.UNIT_SCRIPT->GetFloorImage());
  UpdateRankTechText(shown.Rank, shown.Tech);
  UpdatePower(0);
  Marks->SetData(*shown.UNIT_SCRIPT);
  HeroName->setText(shown.GetName());
  StatValues->setText(basicValuesText(shown, false));

  appearing.stop();
  destroy(heroObjects);
  destroy(showEffectClone);
  heroObjects = makeModel(shown, HeroPlace);
  if (heroObjects) appearing = start(appear());
}

Sequence Hero3DViewer::appear() {
  showEffectClone = copy(ShowEffect, ShowEffect->parent());
  showEffectClone->setActive(true);
  co_await until([] { return GameMaster::Instance()->isLoadingComplete; });
  PlayCheer();
}

void Hero3DViewer::UpdateRankTechText(int rank, int tech) {
  RankText->setText(std::to_string(rank));
  TechText->setText(std::to_string(tech));
}

void Hero3DViewer::UpdatePower(int power) {
  PowerText->setText(written(power == 0 && LastUpdateHeroData ? LastUpdateHeroData->Power : power));
}

void Hero3DViewer::ChangeForLineup() {
  HeroDescLeft->setActive(true);
  StatTitles->setText(StageUnitScript::GET_BASIC_ABILITY_TITLES());
  Rectangle& stand = *Place->rectangle();
  stand.setAnchoredPosition({stepAside, stand.anchoredPosition().y});
}

// ---- Model

void Hero3DViewer::TurnActivePlace(bool on) {
  Place->setActive(on);
  if (on && heroObjects) heroObjects->get<ClipPlayer>()->queue("idle");
}

void Hero3DViewer::PlayCheer() {
  if (!heroObjects) return;
  if (const Ref<SoundClip> cheer = SoundManager::instance()->GetCheerSound(*LastUpdateHeroData))
    SoundManager::PlayAudioClip(heroObjects->getOrAdd<AudioSource>(), cheer, false);
  playThenRest("cheer");
}

void Hero3DViewer::PlayFail() {
  if (heroObjects) playThenRest("fail");
}

void Hero3DViewer::playThenRest(const char* clip) {
  ClipPlayer& player = *heroObjects->get<ClipPlayer>();
  player.crossFade(clip);
  player.queue("idle");
}

// ---- Upgrades

Sequence Hero3DViewer::ShowUpgradeSucceed(Action callback) {
  IgnoreClicks::ON(*this, shieldTime, object());
  SoundManager::instance()->PlayUISound(SoundManager::upgrade_succeed);
  upgradeEffect->setActive(true);
  co_await seconds(1);
  PlayCheer();
  co_await seconds(1);
  upgradeEffect->setActive(false);
  OnEndUpgradeEffectEvent(LastUpdateHeroData, true);
  callback();
}

Sequence Hero3DViewer::ShowOverclockSucceed(Action callback) {
  IgnoreClicks::ON(*this, shieldTime, object());
  co_await seconds(shieldTime);
  OnEndUpgradeEffectEvent(LastUpdateHeroData, true);
  callback();
}

void Hero3DViewer::playOverclock(bool succeeded) {
  coEffect.stop();
  coEffect = start(overclock(succeeded));
}

Sequence Hero3DViewer::overclock(bool succeeded) {
  const GameObject effect = succeeded ? overclockSucceedEffect : overclockFailedEffect;
  CloseEffect();
  co_await nextFrame();
  SoundManager::instance()->PlayUISound(succeeded ? SoundManager::overclock_succeed : SoundManager::overclock_failed);
  effect->setActive(true);
  co_await seconds(1);
  succeeded ? PlayCheer() : PlayFail();
  co_await seconds(2.8f);
  effect->setActive(false);
}

void Hero3DViewer::CloseEffect() {
  overclockSucceedEffect->setActive(false);
  overclockFailedEffect->setActive(false);
}

void Hero3DViewer::onDisabled() {
  for (const GameObject& effect : {upgradeEffect, overclockSucceedEffect, overclockFailedEffect, showEffectClone})
    if (effect) effect->setActive(false);
}
