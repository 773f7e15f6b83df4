#include "battle/chain/chain_attack_controller.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "core/ui/face_sprite.h"
#include "core/ui/zq_color.h"
#include "data/player/chain_attack.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_script.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "net/requests/lineup_requests.h"

using namespace engine;
using ChainAttackSet = ChainAttackController::ChainAttackSet;
using Heroes = LineupManager::Heroes;
using Ids = LineupManager::Ids;

REGISTER(ChainAttackController)
REGISTER(ChainAttackSet)

namespace {

constexpr int rowsInSight = 3;

Heroes fitFor(Unit::CHAIN_KIND place, Heroes lineup) {
  std::erase_if(lineup, [place](const auto& hero) {
    return !hero || hero->Rank < ChainAttack::leastRank || hero->UNIT_SCRIPT->chain_kind != place;
  });
  return lineup;
}

Ids idsOf(const ChainAttackController::Set& set) {
  Ids ids;
  for (const auto& hero : set) ids.push_back(hero ? hero->ID() : 0);
  return ids;
}

Ids defaultOf(const Heroes& lineup) {
  const auto sets = ChainAttackController::MakeChainAttackSetList(lineup);
  return idsOf(sets.empty() ? ChainAttackController::Set() : sets.front());
}

// The stored set, unless the other fills a place that it leaves empty.
const Ids& fullerOf(const Ids& stored, const Ids& other) {
  const auto fills = [&](std::size_t place) { return stored.at(place) == 0 && other.at(place) != 0; };
  return stored.at(0) == 0 || fills(1) || fills(2) ? other : stored;
}

}  // namespace

std::vector<ChainAttackController::Set> ChainAttackController::MakeChainAttackSetList(const Heroes& lineup) {
  using enum Unit::CHAIN_KIND;
  const Heroes firsts = fitFor(FIRST, lineup), seconds = fitFor(SECOND, lineup), finishers = fitFor(FINISH, lineup);
  std::vector<Set> sets;
  for (const auto& first : firsts)
    for (const auto& second : seconds)
      for (const auto& finish : finishers) sets.push_back({first, second, finish});
  for (const auto& first : firsts)
    for (const auto& second : seconds) sets.push_back({first, second, nullptr});
  for (const auto& first : firsts) sets.push_back({first, nullptr, nullptr});
  return sets;
}

std::string ChainAttackController::GetFirstChainAttackSet(const Heroes& lineup) { return joinIds(defaultOf(lineup)); }

bool ChainAttackController::IsUsedSet(const Set& set, const Ids& stored) { return idsOf(set) == stored; }

std::string ChainAttackController::GetNewChainAttackSet(LineupManager::KIND kind) {
  const LineupManager& lineups = *LineupManager::Instance();
  return joinIds(fullerOf(lineups.GetChainAttackers(kind), defaultOf(lineups.GetLineup(kind, true))));
}

std::string ChainAttackController::GetNewChainAttackSet(LineupManager::KIND kind, int slot_index, int old_hero_id,
                                                        int new_hero_id) {
  const LineupManager& lineups = *LineupManager::Instance();
  const Ids stored = lineups.GetChainAttackers(kind);
  Heroes lineup = lineups.GetLineup(kind, false);
  const bool changesPlaces = lineups.GetLineupIndex(kind, new_hero_id) >= 0;
  if (!changesPlaces) lineup.at(std::size_t(slot_index)) = HeroData::GET(new_hero_id);
  const bool attackerLeaves = !changesPlaces && std::ranges::count(stored, old_hero_id) > 0;
  return joinIds(attackerLeaves ? defaultOf(lineup) : fullerOf(stored, defaultOf(lineup)));
}

void ChainAttackController::SetAllChainAttackers() {
  ChainAttack sets;
  for (int number = 0; number < LineupManager::MAX; ++number) {
    const auto kind = LineupManager::KIND(number);
    sets.of(kind) = kind <= LineupManager::CONQUEST ? GetNewChainAttackSet(kind) : LineupManager::noChainAttack;
  }
  HeroSetAllChainAttack::Request(sets);
}

// ---- The panel

void ChainAttackController::SetChainAttackSet(LineupManager::KIND kind, std::function<void()> close) {
  lineupkind = kind;
  turnOffAction = std::move(close);
  chainAttackSets = MakeChainAttackSetList(LineupManager::Instance()->GetLineup(kind, false));
  noChainAttackSetDesc->setActive(chainAttackSets.empty());

  const Ids stored = LineupManager::Instance()->GetChainAttackers(kind);
  std::vector<ChainAttackSet::Row> rows;
  int selectedIndex = -1;
  for (const Set& set : chainAttackSets) {
    rows.push_back({set, IsUsedSet(set, stored), int(rows.size())});
    if (rows.back().isUsed) selectedIndex = rows.back().index;
  }
  const bool isNearEnd = std::ssize(rows) - selectedIndex < rowsInSight;
  scrollRect->setRows<ChainAttackSet>(std::move(rows));
  scrollRect->setVertical(isNearEnd ? 0 : 1);
}

void ChainAttackController::ApplySetting(int index, bool isUsed) {
  if (isUsed) return;
  const auto replied = whileAlive([this](const HeroSetChainAttack& reply) {
    if (!reply.chain_attack.empty()) SetNoticeText(reply.chain_attack);
    TurnOff();
  });
  HeroSetChainAttack::Request(lineupkind, joinIds(idsOf(chainAttackSets.at(std::size_t(index)))), replied);
}

void ChainAttackController::TurnOff() {
  if (const auto close = std::exchange(turnOffAction, {})) close();
}

void ChainAttackController::SetNoticeText(const std::string& set) {
  std::string names;
  for (const int id : splitIds(set).value_or(Ids())) {
    const TableRow<StageUnitScript> hero = StageUnitScript::GET(id);
    if (!hero) break;
    names += (names.empty() ? "" : ", ") + hero->name;
  }
  notice->setText(names.empty() ? Lang::MSG("NO_CHAIN_ATTACK_ATTACKER")
                                : format(Lang::MSG("CHAIN_ATTACK_ATTACKER_SET_READY"), names));
}

void ChainAttackController::SetNoticeTextForFormation(const std::string& text) { notice->setText(text); }

// ---- A row

void ChainAttackSet::SetData(const Row& row) {
  index = row.index;
  isUsed = row.isUsed;
  usedMark->setActive(isUsed);
  for (int i = 0; i < LineupManager::chainMax; ++i) {
    const std::shared_ptr<HeroData>& hero = row.set[std::size_t(i)];
    const GameObject place = heroes->child(i);
    place->setActive(hero != nullptr);
    if (!hero) continue;
    place->getInChildren<Image>()->setSprite(faceSprite(hero->GetFace()));
    place->getInChildren<Text>()->setText(GetSkillDesc(*hero));
  }
}

std::string ChainAttackSet::GetSkillDesc(const HeroData& hero) {
  const HeroSkill& skill = hero.UNIT_SCRIPT->GetSkill(ChainAttack::skillIndex);
  const TableRow<BuffScript> buff = skill.Buff1 ? skill.Buff1 : skill.MyBuff;
  const HeroSkill::TARGET target = skill.Buff1 ? skill.Target : HeroSkill::TARGET::SELF;
  std::string text =
      buff ? Lang::MSG(format("CHAIN_ATTACK_TARGET_{0}", int(target))) + ", " + buff->BuffToString() : "";
  if (skill.Damage <= 0) return text;
  const std::string damage = format(Lang::MSG("CHAIN_ATTACK_TOTAL_DAMAGE"), skill.Damage);
  return text + (buff ? ", " : "") + ZQColor::SetColorHtml(ZQColor::RED, damage);
}

void ChainAttackSet::OnClickApply() { object().getInParents<ChainAttackController>()->ApplySetting(index, isUsed); }
