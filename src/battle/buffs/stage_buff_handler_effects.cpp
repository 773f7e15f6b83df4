// StageBuffHandler: what the player sees of a buff, its effects on the unit and the text that announces it.
#include <algorithm>

#include "battle/buffs/buff_text_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/hud/setting_panel.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/tables/buff_kind.h"
#include "data/tables/buff_string.h"
#include "engine/view/particles.h"

using namespace engine;

namespace {

// Stops the effect's particles from looping. Returns the seconds until they end.
float playOnlyOnce(const FxEffect& effect) {
  float longest = 0;
  for (const Ref<ParticleSystem>& particles : effect.particles()) {
    particles->loop = false;
    longest = std::max(longest, particles->duration);
  }
  return longest;
}

}  // namespace

bool StageBuffHandler::Effect::isShown() const { return object && ObjectPool::useOf(object) == use; }

void StageBuffHandler::playEffect(const BuffScript& script) {
  addEffect(script, script.Effect1);
  addEffect(script, script.Effect2);
}

void StageBuffHandler::addEffect(const BuffScript& script, const std::string& effectName) {
  if (!isViewEffect || isExistEffect(effectName)) return;
  if (!SettingManager::Instance()->GetBattleSettings(SettingPanel::EFFECT_EFFECT)) return;

  const GameObject effect = FxEffectUtil::MakeFxEffectAtActorNode(FxEffectUtil::effectNamed(effectName), object(),
                                                                  EffectLayerManager::buff_debuff_effect);
  if (!effect) return;
  const auto over = std::ranges::find_if(effectList, [](const Effect& old) { return !old.isShown(); });
  Effect& entry = over == effectList.end() ? effectList.emplace_back() : *over;
  entry.name = effectName;
  entry.object = effect;
  entry.use = ObjectPool::useOf(effect);
  entry.parent = nullptr;
  if (script.EffectLoop == 0) ObjectPool::Instance()->doDestroy(effect, playOnlyOnce(*effect->get<FxEffect>()));
}

bool StageBuffHandler::isExistEffect(const std::string& effectName) const {
  return std::ranges::any_of(effectList,
                             [&](const Effect& effect) { return effect.name == effectName && effect.isShown(); });
}

int StageBuffHandler::getEffectCount(const std::string& effectName) const {
  return int(std::ranges::count_if(buffList, [&effectName](const BuffPtr& buff) {
    return buff->Script->Effect1 == effectName || buff->Script->Effect2 == effectName;
  }));
}

void StageBuffHandler::removeEffect(const std::string& effectName) {
  if (getEffectCount(effectName) > 0) return;  // another buff shows it too
  std::erase_if(effectList, [&effectName](const Effect& effect) {
    if (effect.name != effectName) return false;
    if (effect.isShown()) ObjectPool::Instance()->doDestroy(effect.object);
    return true;
  });
}

void StageBuffHandler::DetachEffectsParent() {
  for (Effect& effect : effectList) {
    if (!effect.isShown() || effect.parent) continue;
    effect.parent = effect.object->parent();
    effect.object->setParent(nullptr, Keep::World);
  }
}

void StageBuffHandler::SetEffectsParent() {
  for (Effect& effect : effectList) {
    const GameObject parent = std::exchange(effect.parent, nullptr);
    if (!effect.isShown() || !parent) continue;
    effect.object->setParent(parent, Keep::World);
    effect.object->setLocalPosition(Vec3(0));
  }
}

// Shows the text that announces a buff: "Attack up", "Damage taken down", "Stun".
void StageBuffHandler::setBuffString(const BuffScript& script, bool isBig) const {
  const TableRow<BuffString> wording = BuffString::GET(int(script.Kind));
  if (!wording || script.Kind == BUFF_KIND::BUFF_LOW_UNIT_DEATH) return;  // announced only if it succeeds

  std::string text = wording->parameter;
  if (wording->output != 0) {
    const bool isMoreBetter = wording->output == 1, isMore = script.IsDebuff() != isMoreBetter;
    text = twoWords(text, Lang::MSG(isMore ? "BUFF_STRING_BUFF" : "BUFF_STRING_DEBUFF"));
  }
  using enum BuffTextManager::TEXT_TYPE;
  anihandler->SetBuffText(script.IsDebuff() ? DEBUFF : BUFF, text, isBig);
}
