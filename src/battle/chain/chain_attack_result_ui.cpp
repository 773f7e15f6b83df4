#include "battle/chain/chain_attack_result_ui.h"

#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/face_sprite.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_script.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/clock.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(ChainAttackResultUI)

namespace {

constexpr float cardStep = 340, cardHeight = 126;
constexpr float faceDelay = 0.5f;
constexpr const char* unfolding = "ActorBackGround";

std::string skillLine(const HeroSkill& skill) {
  const auto colored = [](bool isHostile, const std::string& text) {
    return ZQColor::SetColorHtml(isHostile ? ZQColor::CHAIN_BUFF_ENEMY : ZQColor::CHAIN_BUFF_NOENEMY, text);
  };
  if (const TableRow<BuffScript> buff = skill.Buff1 ? skill.Buff1 : skill.Buff2) {
    const bool isForAll = skill.Target == HeroSkill::TARGET::SELF_AND_TEAM;
    return colored(skill.IsEnemyTarget(), (isForAll ? Lang::MSG("SKILL_TARGET_3") + " " : "") + buff->BuffToString());
  }
  return skill.MyBuff ? colored(false, skill.MyBuff->BuffToString()) : colored(true, Lang::MSG("ChainAttackDamage"));
}

}  // namespace

void ChainAttackResultUI::SetCount(int count) {
  const int shown = count == 1 || count == 2 ? count : int(child.size());
  for (int i = 0; i < int(child.size()); ++i) {
    SceneObject& card = child[std::size_t(i)]->object();
    card.setActive(i < shown);
    if (i < shown) card.rectangle()->setAnchoredPosition({(float(i) - float(shown - 1) / 2) * cardStep, cardHeight});
  }
}

void ChainAttackResultUI::SetFace(int index, const SharedRef<HeroData>& heroData, int damage) {
  const auto place = std::size_t(index);
  ClipPlayer& player = *child.at(place)->object().get<ClipPlayer>();
  player.stop();
  player.state(unfolding)->speed = gameClock().timeScale > 0 ? 1 / gameClock().timeScale : 1;
  player.play(unfolding);

  child[place]->setColor(heroData->UNIT_SCRIPT->GetRaceColor());
  faceImage[place]->setSprite(faceSprite(heroData->GetFace()));
  damageSort[place]->setText(skillLine(heroData->GetChainSkill()));
  damageText[place]->setText(damage == 0 ? "" : ZQColor::SetColorHtml(ZQColor::RED, written(damage)));
}

void ChainAttackResultUI::SetFaceDelay(int index, const SharedRef<HeroData>& heroData, int damage) {
  start(PlaySetFaceDelay(index, heroData, damage));
}

Sequence ChainAttackResultUI::PlaySetFaceDelay(int index, SharedRef<HeroData> heroData, int damage) {
  const GameObject card = child.at(std::size_t(index))->object();
  card->setActive(false);
  if (index > 0) co_await realSeconds(float(index) * faceDelay);
  card->setActive(true);
  SetFace(index, heroData, damage);
}

void ChainAttackResultUI::SetDefaultSpeedAnimation() {
  for (const Ref<Image>& frame : child) frame->object().get<ClipPlayer>()->state(unfolding)->speed = 1;
}
