#include "battle/units/skill_message.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/cinema_play.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/effect_layer_manager.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/game_time_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "core/sound/sound_manager.h"
#include "core/ui/widgets/small_widgets.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "engine/motion/animator.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "engine/ui/theme.h"

using namespace engine;

REGISTER(SkillMessage)

namespace {

constexpr float bannerSeconds = 2;
constexpr float bannerPace = 0.5f;
constexpr float fadedSeconds = 0.4f;  // before a banner's end; its animation has nearly faded it out by then
constexpr Vec2 bannerGap{4, 3};
constexpr float bannerRise = 44;  // how far the banner's animation raises it
constexpr Vec3 overHead{0, 2, 0};
constexpr Vec3 platePlace{394.4f, -233.8f, 0};

// Returns the banner's colour by the unit's race.
Color bannerColor(Unit::RACE race) {
  if (race == Unit::RACE::HISTORY) return themeColor("historyDeep");
  return themeColor(race == Unit::RACE::MYTHOLOGY ? "mythologyDeep" : "literatureDeep");
}

const HeroSkill& skillOf(const StageAIHandler& ai, bool isFix) {
  const HeroData& hero = *ai.status->herodata;
  return isFix ? hero.GetFixedSkill() : hero.GetSelectedSkill();
}

// Collects the skill's targets except objects, so that no skill is wasted on barrels.
void collectWorthyTargets(const StageAIHandler& ai, bool isFix, Units& targets) {
  ai.getSkillTarget(skillOf(ai, isFix), targets, false);
  std::erase_if(targets, [](const GameObject& each) { return Unit::isObject(StageAIHandler::of(each)->unit->kind); });
}

GameObject borrow(const std::string& templateName) {
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  return pool->doInstantiate(pool->loadingprefabs->getPrefab(templateName));
}

// Returns the middle of a label that stands on this point.
Vec2 middleOver(Vec2 foot, Vec2 size) { return {foot.x, foot.y + size.y / 2}; }

Vec2 bannerHome(const SceneObject& unit, Vec2 size) {
  const Ref<CameraManager> camera = battle::camera();
  if (!camera) return Vec2(0);
  return middleOver(Vec2(camera->getUICameraPos(unit.position() + overHead)) + Vec2(0, bannerRise), size);
}

void playSkillSound() {
  if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->PlayUISound(SoundManager::skill_use);
}

}  // namespace

// ---- Conditions for skills

bool SkillMessage::isSkillPlayOK(StageAIHandler& ai, StageAnimationHandler& ani, bool& isFix) {
  const auto isPlayable = [&](bool fixed) {
    isFix = fixed;
    return ani.isSkillOK(fixed) && checkSkillPlayOK(ai, ani, fixed);
  };
  return !ai.isEnd() && (isPlayable(true) || isPlayable(false));
}

bool SkillMessage::checkSkillPlayOK(StageAIHandler& ai, StageAnimationHandler& ani, bool isFix) {
  if (ani.CheckPlayingAttackAndSkill() || ani.IsPlayKnock()) return false;
  if (skillOf(ai, isFix).IsChargeOrCollisionSkill() && ai.buffHandler->getBuffExist(Unit::BUFF_KIND::BUFF_DONT_MOVE))
    return false;
  return isChangeHeroSkillOK(ai.object(), isFix);
}

bool SkillMessage::isChangeHeroSkillOK(const GameObject& unit, bool isFix) {
  StageAIHandler* ai = StageAIHandler::of(unit);
  if (!ai) return false;
  Units targets;
  collectWorthyTargets(*ai, isFix, targets);
  return checkCommonCondition(*ai, *ai->aniHandler, targets);
}

bool SkillMessage::checkCommonCondition(StageAIHandler& ai, StageAnimationHandler& ani, const Units& targets) {
  return !targets.empty() && !ai.isPause && !ani.isDebuffAttack() && ani.checkCommonConditionInState() &&
         checkSkillCondition(ai) && checkSkillUsable();
}

bool SkillMessage::checkSkillUsable() {
  const Ref<StagePlayController> play = battle::play();
  if (!play || play->isOver || play->checkScroll()) return false;
  const Ref<StageHeroManager> heroes = battle::heroes();
  return heroes && heroes->isSkillOK();
}

bool SkillMessage::checkSkillCondition(StageAIHandler& ai) {
  return !ai.buffHandler->getBuffExist(Unit::BUFF_KIND::BUFF_SILENCE);
}

bool SkillMessage::isJoinSkillOK(const GameObject& unit, const Units& targets) {
  StageAIHandler* ai = StageAIHandler::of(unit);
  return ai && !ai->isEnd() && !ai->aniHandler->IsPlayKnock() && checkCommonCondition(*ai, *ai->aniHandler, targets);
}

void SkillMessage::addJoinSkillToTeam(const GameObject& caster, bool isFix) {
  const StageAIHandler* ai = StageAIHandler::of(caster);
  if (!ai || !skillOf(*ai, isFix).IsEnemyTarget()) return;
  const Unit::RACE race = ai->unit->race;
  Units targets;
  ai->getSkillTarget(skillOf(*ai, isFix), targets, false);

  for (const GameObject& each : teamOf(caster)) {
    const StageAIHandler* other = StageAIHandler::of(each);
    if (!other || each == caster) continue;
    const bool withFixed = skillOf(*other, true).isJoinSkillAdd(race);
    if ((withFixed || skillOf(*other, false).isJoinSkillAdd(race)) && isJoinSkillOK(each, targets))
      other->aniHandler->playJoinSkill(withFixed, caster, targets);
  }
}

// ---- Banners

void SkillMessage::makeMsg(const GameObject& unit, const std::string& skillName) {
  const StageAIHandler* ai = StageAIHandler::of(unit);
  if (!ai || !ai->unit || !battle::hub()) return;
  const GameObject banner = borrow("skill_msg");
  if (!banner) return;
  const GameObject thumbnail = banner->findByName("thumbnail"), skill = banner->findByName("skill");
  if (!thumbnail || !skill) return ObjectPool::Instance()->doDestroy(banner);

  const Ref<ThumbnailManager> faces = battle::hub()->thumbnailmanager;
  if (faces) thumbnail->get<Image>()->setSprite(faces->getThumbnail(ai->status->herodata->GetFace()));
  skill->get<Graphic>()->setColor(bannerColor(ai->unit->race));
  skill->getInChildren<Text>()->setText(skillName);
  banner->setParent(battle::hub()->getEffect2dSkillParent(ai->IsBlueTeam()));
  banner->setLocalScale(Vec3(1));
  addSkillMsg(unit, banner);

  const Ref<Animator> animator = banner->get<Animator>();
  if (!animator) return;
  animator->speed = bannerPace;
  animator->setTrigger("On");
  playSkillSound();
}

void SkillMessage::addSkillMsg(const GameObject& unit, const GameObject& banner) {
  SkillMsg fresh{{}, unit, banner, bannerSeconds};
  fresh.size = banner->get<Rectangle>()->size() + bannerGap;
  fresh.home = bannerHome(*unit, fresh.size);
  fresh.mayDrop = false;  // below it are the gauges and the faces
  fresh.settleAmong(takenSpots(skillMsgs));
  fresh.stand();
  skillMsgs.push_back(fresh);
}

std::vector<SkillMessage::TakenSpot> SkillMessage::takenSpots(std::span<const SkillMsg> banners) {
  std::vector<TakenSpot> taken;
  for (const auto& bubble : battle::hub()->BubbleUI->children()) {
    if (!bubble->active()) continue;
    TakenSpot& spot = taken.emplace_back();
    spot.size = bubble->rectangle()->size();
    spot.home = middleOver(Vec2(bubble->position()), spot.size);
  }
  for (const SkillMsg& banner : banners)
    if (banner.remainTime > fadedSeconds) taken.push_back({banner});
  return taken;
}

void SkillMessage::SkillMsg::SetPosition(const std::vector<TakenSpot>& taken, float elapsed) {
  home = bannerHome(*unit, size);
  giveWayTo(taken, elapsed);
  stand();
}

void SkillMessage::SkillMsg::stand() const { msg->setPosition(place() - Vec3(0, bannerRise + size.y / 2, 0)); }

void SkillMessage::onFrameEnd() { SetSkillMsgPosition(gameClock().frameTime); }

void SkillMessage::SetSkillMsgPosition(float elapsed) {
  for (std::size_t i = skillMsgs.size(); i-- > 0;) {
    SkillMsg& banner = skillMsgs[i];
    if (banner.SetTime(elapsed) <= 0 || !banner.msg || !banner.unit || !banner.unit->active()) RemoveSkillMsg(i);
  }
  for (std::size_t i = 0; i < skillMsgs.size(); ++i)
    skillMsgs[i].SetPosition(takenSpots({skillMsgs.data(), i}), elapsed);
}

void SkillMessage::RemoveSkillMsg(std::size_t index) {
  ObjectPool::Instance()->doDestroy(skillMsgs[index].msg);
  skillMsgs.erase(skillMsgs.begin() + std::ptrdiff_t(index));
}

// Shows the name at normal speed during the slow motion of a chain attack. Uses the time scale of chain attacks instead
// of the current one, which is 0 if the battle is also paused.
void SkillMessage::makeMsgForChainSkill(const StageUnitScript& script, const std::string& skillName) const {
  const GameObject plate = borrow("ChainSkillNameEffectPrefab");
  if (!plate) return;
  plate->findByName("SkillNameText")->get<Text>()->setText(skillName);
  for (const Ref<Image>& image : plate->getAllInChildren<Image>()) image->setColor(script.GetRaceColor());
  const GameObject stage = findObject("ChainAttackEffectUI");
  plate->setParent(stage ? stage : battle::hub()->getEffect2dSkillParent(true));
  if (stage) plate->setLayerOfTree(EffectLayerManager::indexOf(EffectLayerManager::chain_attack_effect));
  plate->setLocalPosition(platePlace);
  plate->setLocalScale(Vec3(1));

  const Ref<GameTimeManager> time = battle::hub()->gameTimeManager;
  const float scale = time->GetChainTimeScaleOn() ? time->GetChaindTimeScale() : 1;
  const Ref<Animator> animator = plate->get<Animator>();
  animator->speed = 1 / scale;
  animator->play("ChainSkillname");
  if (const Ref<CinemaPlay> cinema = FxEffectUtil::GetCinemaPlay()) {
    const auto setSpeed = [animator](float speed) {
      if (animator) animator->speed = speed;
    };
    cinema->AddAnimationData(CinemaPlay::SkillMessage, setSpeed, animator->speed);
  }
  ObjectPool::Instance()->doDestroy(plate, scale * animator->clip("ChainSkillname")->length);
  playSkillSound();
}
