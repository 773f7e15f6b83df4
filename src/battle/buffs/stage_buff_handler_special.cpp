// StageBuffHandler: revivals, revivals of team mates, and buffs that are added when the hit points fall below a
// threshold. Each has a number of uses, its row's Value2, and is removed after the last.
#include <algorithm>

#include "battle/ai/battle_target_manager.h"
#include "battle/buffs/buff_text_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "core/base/mathfx.h"
#include "core/tables/lang.h"
#include "data/tables/buff_kind.h"

using namespace engine;
using enum Unit::BUFF_KIND;

namespace {

StageBuffHandler::SpecialBuff reserve(IBuff& buff) {
  return {buff.shared_from_this(), Mathfx::ROUND(buff.Script->Value2)};
}

}  // namespace

void StageBuffHandler::AddRevival(IBuff& buff) { revivals.push_back(reserve(buff)); }
void StageBuffHandler::AddSupportRevival(IBuff& buff) { supportRevivals.push_back(reserve(buff)); }
void StageBuffHandler::AddHPUnderGet(IBuff& buff) { hpUnderGets.push_back(reserve(buff)); }

bool StageBuffHandler::SpecialBuff::IsSameSpecialBuff(IBuff::BUFF_ADD_TYPE addType, int addIndex,
                                                      int addBuffIndex) const {
  return ibuff->AddType == addType && ibuff->AddIndex == addIndex && ibuff->AddBuffIndex == addBuffIndex;
}

void StageBuffHandler::useFirst(SpecialBuffs& list) {
  if (!list.empty()) useOnce(list, BuffPtr(list.front().ibuff));
}

void StageBuffHandler::useOnce(SpecialBuffs& list, const BuffPtr& buff) {
  const auto entry = std::ranges::find(list, buff, &SpecialBuff::ibuff);
  if (entry == list.end() || !entry->UseBuff()) return;
  list.erase(entry);
  removePassiveBuff(*buff);
}

TableRow<BuffScript> StageBuffHandler::GetRevivalBuffScript(bool isSupport) {
  const SpecialBuffs& list = isSupport ? supportRevivals : revivals;
  if (list.empty()) return {};
  const TableRow<BuffScript> script = list.front().ibuff->Script;
  isSupport ? UseSupportRevival() : UseRevival();
  return script;
}

Ref<StageBuffHandler> StageBuffHandler::GetSupporterBuffHandler() const {
  for (const GameObject& mate : teamOf(object()))
    if (const auto theirs = mate->get<StageBuffHandler>();
        theirs && theirs.get() != this && !theirs->status->isDie() && theirs->IsPossibleSupportRevival())
      return theirs;
  return {};
}

void StageBuffHandler::playRevivalBuffText() const {
  anihandler->SetBuffText(BuffTextManager::TEXT_TYPE::BUFF, Lang::MSG("REVIVAL"));
}

void StageBuffHandler::playOurTeamRevivalBuffText() const {
  anihandler->SetBuffText(BuffTextManager::TEXT_TYPE::BUFF, Lang::MSG("TEAM_REVIVAL"));
}

// Called for each hit. For each BUFF_HP_UNDER_GET whose threshold the damage crosses, adds the buff whose id is in the
// row's Timer. One hit adds no kind twice.
void StageBuffHandler::CheckUseHPUnderGet(int damage) {
  if (hpUnderGets.empty()) return;
  std::vector<BUFF_KIND> given;
  for (const BuffPtr& buff : thresholdsCrossedBy(damage)) {
    const int id = Mathfx::ROUND(buff->Script->Timer);
    const TableRow<BuffScript> reward = BuffScript::GET(id);
    const BUFF_KIND kind = reward ? reward->Kind : NONE;
    if (std::ranges::count(given, kind) > 0) continue;
    given.push_back(kind);
    addActiveBuff(id, nullptr);
    useOnce(hpUnderGets, buff);
  }
}

// Returns the buffs whose hit-point threshold this damage crosses, the highest threshold first.
Buffs StageBuffHandler::thresholdsCrossedBy(int damage) const {
  const auto maximum = float(status->GetBaseHP());
  const float before = (float(status->curHp) + float(damage)) / maximum * 100;
  const float now = float(status->curHp) / maximum * 100;
  Buffs crossed;
  for (const SpecialBuff& entry : hpUnderGets)
    if (const float mark = entry.GetHPRate(); before > mark && now <= mark) crossed.push_back(entry.ibuff);
  std::ranges::stable_sort(crossed, std::greater(), [](const BuffPtr& buff) { return buff->Script->Value; });
  return crossed;
}

const StageBuffHandler::SpecialBuffs* StageBuffHandler::GetSpecialBuffList(BUFF_KIND kind) const {
  if (kind == BUFF_REVIVAL) return &revivals;
  if (kind == BUFF_SUPPORT_REVIVAL) return &supportRevivals;
  return kind == BUFF_HP_UNDER_GET ? &hpUnderGets : nullptr;
}

bool StageBuffHandler::IsOnceBuff(bool isFirstStart, BUFF_KIND kind) {
  return !isFirstStart && (kind == BUFF_REVIVAL || kind == BUFF_SUPPORT_REVIVAL);
}

// Used-up buffs aren't added again, except that a revival renews BUFF_HP_UNDER_GET.
bool StageBuffHandler::IsSpecialBuffAddOK(bool isFirstStart, bool isRevival, const BuffManager::Buff& buff) const {
  const BUFF_KIND kind = buff.buffScript->Kind;
  if (isFirstStart || !GetSpecialBuffList(kind) || (isRevival && kind == BUFF_HP_UNDER_GET)) return true;
  return GetSpecialIBuff(buff) != nullptr;
}

BuffPtr StageBuffHandler::GetSpecialIBuff(const BuffManager::Buff& buff) const {
  for (const SpecialBuff& entry : *GetSpecialBuffList(buff.buffScript->Kind))
    if (entry.IsSameSpecialBuff(buff.addType, buff.addIndex, buff.addBuffIndex)) return entry.ibuff;
  return nullptr;
}

// Removes only those that come from skills, not those from mods.
void StageBuffHandler::RemoveAllSpecialBuff() {
  for (SpecialBuffs* list : {&revivals, &supportRevivals, &hpUnderGets})
    std::erase_if(*list,
                  [](const SpecialBuff& entry) { return entry.ibuff->AddType == IBuff::BUFF_ADD_TYPE::PASSIVE; });
}
