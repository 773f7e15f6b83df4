#include "battle/chain/chain_attack_controller.h"

#include "battle/numbers/hero_battle_data.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/face_sprite.h"
#include "core/ui/zq_color.h"
#include "data/player/chain_attack.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_requests.h"
#include "data/tables/buff_script.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"

using namespace engine;
using ChainAttackSet = ChainAttackController::ChainAttackSet;
using Ids = LineupManager::Ids;

REGISTER(ChainAttackController)
REGISTER(ChainAttackSet)

namespace {

constexpr int rowsInSight = 3;

}  // namespace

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
    addName(names, hero->name);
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
    const SharedRef<HeroData>& hero = row.set[std::size_t(i)];
    const GameObject place = heroes->child(i);
    place->setActive(hero != nullptr);
    if (!hero) continue;
    place->getInChildren<Image>()->setSprite(faceSprite(hero->GetFace()));
    place->getInChildren<Text>()->setText(GetSkillDesc(*hero));
  }
}

std::string ChainAttackSet::GetSkillDesc(const HeroData& hero) {
  const HeroSkill& skill = hero.GetChainSkill();
  const TableRow<BuffScript> buff = skill.Buff1 ? skill.Buff1 : skill.MyBuff;
  const HeroSkill::TARGET target = skill.Buff1 ? skill.Target : HeroSkill::TARGET::SELF;
  std::string text;
  if (buff) {
    addPhrase(text, Lang::MSG(format("CHAIN_ATTACK_TARGET_{0}", int(target))));
    addPhrase(text, buff->BuffToString());
  }
  if (const int damage = HeroBattleData::GET_SKILL_DAMAGE_TEXT(skill, hero.Rank); damage > 0)
    addPhrase(text,
              ZQColor::SetColorHtml(ZQColor::RED, format(Lang::MSG("CHAIN_ATTACK_TOTAL_DAMAGE"), written(damage))));
  return text;
}

void ChainAttackSet::OnClickApply() { object().getInParents<ChainAttackController>()->ApplySetting(index, isUsed); }
