#include "rewards/advisor/result_ui_auto_equip.h"

#include <algorithm>
#include <optional>

#include "core/ui/ignore_clicks.h"
#include "core/ui/zq_color.h"
#include "data/player/ability_text.h"
#include "data/player/hero_data.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "net/http_agent.h"
#include "rewards/advisor/result_ui_lulu_advice.h"
#include "rewards/resource_cell.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;

REGISTER(ResultUIAutoEquip)

namespace {

constexpr float stampDelay = 0.3f;  // seconds

// In the order of ItemAbilities. The last three come from items only.
constexpr float Ability::* stats[] = {&Ability::Hp,
                                      &Ability::Atk,
                                      &Ability::Def,
                                      &Ability::AtkSpeed,
                                      &Ability::MoveSpeed,
                                      &Ability::CriticalRate,
                                      &Ability::CriticalDamage,
                                      &Ability::RandomDamage,
                                      &Ability::Regen,
                                      &Ability::BreakRegen};
constexpr std::size_t statsOfTheHero = 7;

std::string statNumber(float Ability::* stat, float value) {
  return abilityNumber(stat == &Ability::CriticalDamage ? (1 + value) * 100 : value);
}

template <class Script>
std::string nameOf(int id) {
  const TableRow<Script> row = Script::GET(id);
  return row ? row->GetNameWithColor() : "";
}

std::vector<std::string> buffsOf(int modId) {
  std::vector<std::string> texts;
  if (const TableRow<ModScript> mod = ModScript::GET(modId))
    for (int slot = 0; slot < ModScript::BUFF_MAX; ++slot)
      if (const TableRow<BuffScript> buff = mod->GetBuff(slot)) texts.push_back(buff->BuffToString());
  return texts;
}

void beginList(SceneObject& list, SceneObject& noChange, bool isEmpty) {
  while (list.childCount() > 0) destroy(list.child(0));
  list.setActive(!isEmpty);
  noChange.setActive(isEmpty);
}

}  // namespace

bool ResultUIAutoEquip::IsUnitF(int index) const {
  return std::size_t(index) < heroDatas.size() && canImprove(*heroDatas[std::size_t(index)]);
}

bool ResultUIAutoEquip::IsEnableAutoEquip() const {
  return std::ranges::any_of(heroDatas, [](const auto& hero) { return canImprove(*hero); });
}

// ---- Pages

void ResultUIAutoEquip::InitUI() {
  const bool isPossible = IsEnableAutoEquip();
  SetPage(isPossible ? GUIDE : NO_ENABLE_UNIT);
  LuluAdvice->SetHelpText("BATTLE_RESULT_DEFEAT_TITLE",
                          isPossible ? "LULU_ADVICE_TO_WIN_BATTLE_1" : "LULU_ADVICE_TO_WIN_BATTLE_2");
  LuluAdvice->SetDefeatRewardRank();
}

void ResultUIAutoEquip::SetPage(AUTO_EQUIP_PAGE_KIND kind) {
  ResultUILuluAdvice& advisor = *LuluAdvice;
  const bool isFirst = kind == GUIDE || kind == NO_ENABLE_UNIT;
  DisableStamps();
  object().setActive(true);
  GuidePanel->setActive(kind == GUIDE);
  advisor.UnitPanel->setActive(kind == SELECT_UNIT || kind == NO_ENABLE_UNIT);
  RecommendPanel->setActive(kind == RECOMMEND);
  ResultPanel->setActive(kind == RESULT);
  HeroPanel->setActive(kind == RECOMMEND || kind == RESULT);

  ToGuideButton->setActive(kind == RECOMMEND);
  advisor.StartAutoEquipButton->setActive(kind == RECOMMEND);
  advisor.ToUnitButton->setActive(kind == GUIDE || kind == RESULT || (kind == NO_ENABLE_UNIT && advisor.isDefence()));
  advisor.AutoEquipButton->setActive(kind == GUIDE);
  advisor.GoHeroButton->setActive(isFirst);
  if (kind == NO_ENABLE_UNIT) advisor.screen().toGuideButton->setActive(false);
  advisor.screen().markAdvice(isFirst);
  if (!isFirst) advisor.DefeatRewardRank->setActive(false);
}

void ResultUIAutoEquip::onDisabled() {
  DisableStamps();
  if (ToGuideButton) ToGuideButton->setActive(false);
}

// ---- Choosing a hero

void ResultUIAutoEquip::SetSelectUnitPage() {
  SetPage(SELECT_UNIT);
  LuluAdvice->SetHelpText("LULU_ADIVICE_TITLE_0", "LULU_ADVICE_TO_MOD_ITEM_EQUIP_0");
  stamping = start(showStamps());
}

Sequence ResultUIAutoEquip::showStamps() {
  co_await seconds(stampDelay);
  for (std::size_t i = 0; i < SelectedUnitButtons.size(); ++i) {
    if (!IsUnitF(int(i))) continue;
    LuluAdvice->screen().putOnCard(SelectedUnitButtons[i], *heroDatas[i]);
    SelectedUnitButtons[i]->setActive(true);
  }
}

void ResultUIAutoEquip::DisableStamps() {
  stamping.stop();
  for (const GameObject& stamp : SelectedUnitButtons)
    if (stamp) stamp->setActive(false);
}

void ResultUIAutoEquip::SelectUnit(int index) {
  selectedHeroData = heroDatas.at(std::size_t(index));
  SetPage(RECOMMEND);
  SetRecommendPage();
}

// ---- Recommendation

void ResultUIAutoEquip::SetRecommendPage() {
  const HeroData& hero = *selectedHeroData;
  HeroEffect->setActive(false);
  HeroImage->setSprite(hero.UNIT_SCRIPT->GetHeroImage(0));
  HeroName->setText(hero.GetName());

  const TableRow<ItemScript> item = GetRecommendItem(hero);
  recommended = GetRecommendMods(hero);
  SetRecommendItemInfo(item.get());
  SetRecommendModsInfo(recommended);
  if (item) recommended.insert(recommended.begin(), Equipping::item(item->ID));
  LuluAdvice->SetHelpText("LULU_ADIVICE_TITLE_1", "LULU_ADVICE_TO_MOD_ITEM_EQUIP_1");
}

void ResultUIAutoEquip::SetRecommendItemInfo(const ItemScript* item) {
  const HeroData& hero = *selectedHeroData;
  const Ability own = hero.UNIT_SCRIPT->GetAbilityForUI(hero.Rank);
  const Ability added = item ? item->GetAbility(hero.Tech) : Ability();
  for (std::size_t i = 0; i < ItemAbilities.size(); ++i) {
    const float value = (i < statsOfTheHero ? own.*stats[i] : 0) + added.*stats[i];
    const float gain = item ? value - hero.*stats[i] : 0;
    ItemAbilities[i]->findByName("Up")->setActive(gain > 0);
    ItemAbilities[i]->findByName("Down")->setActive(gain < 0);
    Text& text = *ItemAbilities[i]->find("Value")->get<Text>();
    text.setText(statNumber(stats[i], value));
    text.setColor(ZQColor::GetColor(gain > 0 ? ZQColor::BLUE : gain < 0 ? ZQColor::RED : ZQColor::NORMAL));
  }
}

void ResultUIAutoEquip::SetRecommendModsInfo(const Steps& mods) {
  beginList(*ModRecommendContent, *RecommendNoModChange, mods.empty());
  for (const Equipping& mod : mods)
    for (const std::string& buff : buffsOf(mod.id)) SetModChangeText(ModRecommendContent, true, buff);
  for (const Equipping& mod : mods)
    for (const std::string& buff : buffsOf(selectedHeroData->ModID[std::size_t(mod.slot)]))
      SetModChangeText(ModRecommendContent, false, buff);
}

void ResultUIAutoEquip::SetModChangeText(const GameObject& list, bool isGained, const std::string& text) {
  const GameObject row = copy(ModPrototype, list);
  row->find("Plus")->setActive(isGained);
  row->find("Minus")->setActive(!isGained);
  row->find("Desc")->get<Text>()->setText(text);
  row->setActive(true);
}

// ---- Equipping

void ResultUIAutoEquip::StartAutoEquip() {
  IgnoreClicks::ON(*this, HttpAgent::longestWait);
  LuluAdvice->screen().pauseAutoRetry();
  start(EquipItemMods());
}

// Sends one request after the other, and goes on after one that is refused.
Sequence ResultUIAutoEquip::EquipItemMods() {
  HeroData& hero = *selectedHeroData;
  Steps steps = recommended;
  for (Equipping& step : steps) {
    const auto answer = std::make_shared<std::optional<bool>>();
    const auto hear = [answer](bool succeeded) { *answer = succeeded; };
    if (step.isItem()) {
      step.replaced = hero.Item ? hero.Item->ID : 0;
      hero.RequestEquipItem(step.id, hear);
    } else {
      step.replaced = hero.ModID.at(std::size_t(step.slot));
      hero.RequestEquipMod(step.slot, step.id, hear);
    }
    co_await until([answer] { return answer->has_value(); });
    step.succeeded = **answer;
  }
  IgnoreClicks::OFF(*this);
  std::erase_if(steps, [](const Equipping& step) { return !step.succeeded; });
  SetPage(RESULT);
  SetResultPage(steps);
  LuluAdvice->screen().resumeAutoRetry();
}

void ResultUIAutoEquip::SetResultPage(const Steps& done) {
  HeroEffect->setActive(!done.empty());
  if (done.empty())
    LuluAdvice->SetHelpText("BATTLE_RESULT_DEFEAT_TITLE", "AUTO_EQUIP_REFUSED");
  else
    LuluAdvice->SetHelpText("LULU_ADIVICE_TITLE_2", "LULU_ADVICE_TO_MOD_ITEM_EQUIP_2");
  LuluAdvice->screen().RemoveRewardAfterEquip(showNewItem(done), showNewMods(done));
}

// showNewItem and showNewMods show what was equipped and what it replaced, but return only the ids of the former.
int ResultUIAutoEquip::showNewItem(const Steps& done) {
  const Equipping item = !done.empty() && done.front().isItem() ? done.front() : Equipping();
  BeforeItemName->setText(nameOf<ItemScript>(item.replaced));
  CurrentItemName->setText(nameOf<ItemScript>(item.id));
  ItemImage->SetData(RecordTypes::Kind::Item, item.id);
  ItemImage->object().setActive(item.id > 0);
  ResultNoItemChange->setActive(item.id == 0);
  return item.id;
}

std::vector<int> ResultUIAutoEquip::showNewMods(const Steps& done) {
  std::vector<int> gained, lost;
  for (const Equipping& step : done) {
    if (step.isItem()) continue;
    gained.push_back(step.id);
    if (step.replaced > 0) lost.push_back(step.replaced);
  }
  beginList(*ModResultContent, *ResultNoModChange, gained.empty());
  for (const int id : gained) SetModChangeText(ModResultContent, true, nameOf<ModScript>(id));
  for (const int id : lost) SetModChangeText(ModResultContent, false, nameOf<ModScript>(id));
  return gained;
}
