#include "battle/hud/battle_hero_info.h"

#include "battle/buffs/ibuff.h"
#include "core/ui/memory_pool.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "data/tables/buff_string.h"
#include "data/tables/pattern_script.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "rules/battles.h"

using namespace engine;

REGISTER(BattleHeroInfo)

namespace {

constexpr int usualLines = 10;
constexpr int lessIsGood = 2;  // value of BuffString::output
constexpr float tick = 0.1f;   // seconds

// The values that a line shows.
struct Figures {
  float value = 0, value2 = 0, timer = 0;
  bool isDebuff = false;
};

bool shareALine(const IBuff& a, const IBuff& b) {
  return a.Script && b.Script && a.Script->Kind == b.Script->Kind && a.IsPassive() == b.IsPassive();
}

// Sums up the percentages of one kind of buff. The time is that of the buff that ends first. nullopt if the sum is 0.
std::optional<Figures> summed(const IBuff& buff, const BuffString& words, const Buffs& all) {
  float sum = 0, shortest = std::numeric_limits<float>::max();
  for (const BuffPtr& other : all) {
    if (!shareALine(buff, *other)) continue;
    sum += other->Script->Value;
    shortest = std::min(shortest, other->removeTime);
  }
  if (sum == 0) return {};
  return Figures{sum, 0, buff.IsPassive() ? 0 : shortest, words.output == lessIsGood ? sum > 0 : sum < 0};
}

// For kinds without percentages: the values of this buff alone. nullopt if a buff of the kind has ended, which removes
// the line.
std::optional<Figures> single(const IBuff& buff, bool isRemove) {
  if (isRemove) return {};
  return Figures{buff.Script->Value, buff.Script->Value2, buff.removeTime, buff.Script->IsDebuff()};
}

// Returns 0, which isn't shown, for a buff that lasts as long as the battle or the round. BUFF_HP_UNDER_GET has the id
// of another buff in place of its time.
float shownTime(const IBuff& buff, float timer) {
  if (buff.Script->Kind == Unit::BUFF_KIND::BUFF_HP_UNDER_GET) return buff.Script->Timer;
  return timer > battleTimeLimit ? 0 : std::max(timer, 0.f);
}

}  // namespace

void BattleHeroInfo::ShowHeroInfo(const HeroData& hero, const std::vector<Buff>& buffs) {
  if (!_pool) {
    _pool = object().add<MemoryPool>();
    _pool->Create(TextPrototype, usualLines, object());
  }
  isActive = true;
  for (Lines* lines : {&activeBuffDataList, &passiveBuffDataList})
    while (!lines->empty()) removeLine(*lines, lines->end() - 1);

  NameText->setText(hero.GetName());
  const TableRow<PatternScript> pattern = PatternScript::GET(hero.UNIT_SCRIPT->pattern_id);
  PatternNameText->setText(pattern ? pattern->GetName() : "");
  PatternDescText->setText(pattern ? pattern->GetDesc() : "");
  // Collects all buffs before it makes the lines, because the sum of a kind decides which column its line is in.
  buffList.clear();
  std::ranges::copy_if(buffs, std::back_inserter(buffList), &IBuff::isShown);
  for (const Buff& buff : buffList) SetBuffStringAtKind(buff, false);
  verticalScrollMax();
}

void BattleHeroInfo::AddBuff(const Buff& buff) {
  if (!isActive || !buff->isShown()) return;
  buffList.push_back(buff);
  SetBuffStringAtKind(buff, false);
  verticalScrollMax();
}

void BattleHeroInfo::RemoveBuff(const Buff& buff) {
  if (isActive && std::erase(buffList, buff) > 0) SetBuffStringAtKind(buff, true);
}

void BattleHeroInfo::RefreshBuff() {
  for (std::size_t i = activeBuffDataList.size(); i-- > 0;) SetBuffStringAtKind(activeBuffDataList[i].ibuff, false);
}

void BattleHeroInfo::SetBuffStringAtKind(Buff buff, bool isRemove) {
  const TableRow<BuffString> words = buff && buff->Script ? BuffString::GET(int(buff->Script->Kind)) : nullptr;
  if (!words) return;
  Lines& lines = buff->IsPassive() ? passiveBuffDataList : activeBuffDataList;
  auto line = std::ranges::find_if(lines, [&buff](const BuffData& data) { return shareALine(*data.ibuff, *buff); });
  const std::optional<Figures> figures = words->type == "%" ? summed(*buff, *words, buffList) : single(*buff, isRemove);
  if (!figures) return removeLine(lines, line);

  if (line == lines.end()) line = lines.insert(line, {newLine(figures->isDebuff ? DebuffContents : BuffContents), {}});
  const Color helpful = buff->IsPassive() ? ZQColor::GetColor(ZQColor::NORMAL) : BuffColor.value;
  *line = {line->buffText, buff, figures->value, figures->value2, shownTime(*buff, figures->timer)};
  line->SetText(figures->isDebuff ? DebuffColor.value : helpful);
}

void BattleHeroInfo::BuffData::SetText(Color color) const {
  buffText->setColor(color);
  SetText();
}

void BattleHeroInfo::BuffData::SetText() const {
  buffText->setText(BuffString::GET(int(ibuff->Script->Kind))->BuffToString(buffValue, buffTimer, buffValue2));
}

void BattleHeroInfo::BuffData::RefreshText() {
  buffTimer = std::max(buffTimer - tick, 0.f);
  SetText();
}

Ref<Text> BattleHeroInfo::newLine(const GameObject& column) {
  const GameObject line = _pool->NewItem();
  line->setParent(column);
  line->toFirstSibling();
  return line->get<Text>();
}

void BattleHeroInfo::removeLine(Lines& lines, Lines::iterator line) {
  if (line == lines.end()) return;
  _pool->RemoveItem(line->buffText->object());
  lines.erase(line);
}

void BattleHeroInfo::verticalScrollMax() { BuffScrollView->setVertical(1); }
