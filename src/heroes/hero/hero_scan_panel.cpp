#include "heroes/hero/hero_scan_panel.h"

#include <algorithm>
#include <map>
#include <set>

#include "community/book/book_comment_register_popup.h"
#include "community/book/book_view.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "data/player/account_events.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/super_mods.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "heroes/hero/build_request.h"
#include "heroes/hero/hero_review.h"
#include "heroes/hero/hero_slots.h"
#include "heroes/hero/hero_texts.h"
#include "lobby/ui_view_manager.h"
#include "lobby/user_banner.h"
#include "tutorial/guides.h"

using namespace engine;
using Mods = std::array<int, HeroData::MOD_MAX>;

REGISTER(HeroScanPanel)

namespace {

constexpr float effectTime = 1.2f;  // seconds

Mods modsOf(const ScanHeroData& build) { return {build.m0, build.m1, build.m2, build.m3, build.m4}; }

int rankOfMod(int id) {
  const TableRow<ModScript> mod = ModScript::GET(id);
  return mod ? mod->Rank : UIDefine::NONE;
}

// Returns the mods that the hero doesn't carry yet, by slot; 0 where the slot stays as it is.
Mods newMods(const ScanHeroData& build, const HeroData& hero) {
  Mods mods = modsOf(build);
  for (std::size_t slot = 0; slot < mods.size(); ++slot)
    if (mods[slot] == hero.ModID[slot]) mods[slot] = 0;
  return mods;
}

// Whether the inventory has everything that the hero doesn't carry yet.
bool isInInventory(const ScanHeroData& build, const HeroData& hero) {
  const UserData& user = *UserData::Instance();
  const Mods mods = newMods(build, hero);
  int items = 0;
  const bool hasItem = (hero.Item && hero.Item->ID == build.i) || user.GetItemCount(build.i, items);
  return hasItem && std::ranges::all_of(mods, [&](int id) {
           int held = 0;
           return id == 0 || (user.GetModCount(id, held) && held >= std::ranges::count(mods, id));
         });
}

// Whether the hero may carry that many super mods. Slots that the build leaves empty keep their mod.
bool hasRoomForSupers(const ScanHeroData& build, const HeroData& hero) {
  int supers = 0;
  for (std::size_t slot = 0; const int id : modsOf(build)) {
    const int worn = hero.ModID[slot++];
    supers += rankOfMod(id > 0 ? id : worn) == UIDefine::SUPER;
  }
  return supers <= mostSuperMods(hero.Tech);
}

// Returns the reason why the hero can't get that build; empty if it can.
std::string scanApplyCheck(const ScanHeroData& build, const HeroData& hero, const std::string& nickname) {
  if (build.i == hero.UNIT_SCRIPT->default_item && modsOf(build) == Mods{}) return Lang::MSG("SCAN_ERROR_NONE_EQUIP");
  if (!isInInventory(build, hero))
    return format(Lang::MSG("SCAN_APPLY_ERROR"), nickname, Lang::ToHangleConsonant4(nickname));
  std::set<int> supers;
  for (const int id : modsOf(build))
    if (rankOfMod(id) == UIDefine::SUPER) supers.insert(id);
  if (supers.size() > 1 && std::min(hero.Rank, hero.Tech) < ModScript::techForSecondSuper)
    return format(Lang::MSG("SCAN_APPLY_ERROR2"), nickname);
  return hasRoomForSupers(build, hero) ? "" : Lang::MSG("INVALID_SUPER_MOD");
}

bool losesSomethingPrecious(const ScanHeroData& build, const HeroData& hero) {
  const Mods mods = newMods(build, hero);
  bool loses = hero.Item && hero.Item->ID != build.i && hero.Item->Rank > UIDefine::RARE;
  for (std::size_t slot = 0; slot < mods.size(); ++slot)
    loses |= mods[slot] != 0 && rankOfMod(hero.ModID[slot]) > UIDefine::RARE;
  return loses;
}

// Names the item and the mods that the build replaces, as they are lost; empty if there are none.
std::string lossesFor(const ScanHeroData& build, const HeroData& hero) {
  std::string names;
  if (hero.Item && hero.Item->ID != build.i) addName(names, hero.Item->GetNameWithColor());
  for (std::size_t slot = 0; const int id : newMods(build, hero))
    if (const TableRow<ModScript> worn = ModScript::GET(hero.ModID[slot++]); worn && id != 0)
      addName(names, worn->GetNameWithColor());
  return names.empty() ? "" : format(Lang::MSG("AUTO_EQUIP_LOSSES"), names);
}

// Returns the super mods of which `mods` would use the player's last copy. That one stays in the inventory, and the
// player pays for a copy.
std::vector<TableRow<ModScript>> lastCopies(const Mods& mods) {
  std::vector<TableRow<ModScript>> last;
  std::map<int, int> wanted;
  for (const int id : mods) {
    int held = 0;
    if (rankOfMod(id) != UIDefine::SUPER) continue;
    if (UserData::Instance()->GetModCount(id, held) && ++wanted[id] == held) last.push_back(ModScript::GET(id));
  }
  return last;
}

std::string costsOf(const ScanHeroData& build, const HeroData& hero) {
  std::string costs = lossesFor(build, hero);
  for (const TableRow<ModScript>& mod : lastCopies(newMods(build, hero)))
    costs += (costs.empty() ? "" : "\n") + format(Lang::MSG("SCAN_APPLY_PRICE"), mod->GetNameWithColor());
  return costs;
}

bool isPayable(const Mods& mods) {
  const UserData& user = *UserData::Instance();
  const int copies = int(lastCopies(mods).size());
  const int gold = copies * ModScript::lastSuperGold, chips = copies * ModScript::lastSuperChips;
  if (user.Gold >= gold && user.Chip >= chips) return true;
  PopupMessage::NOT_ENOUGH_GOLD_CHIP(user.Gold < gold ? gold : 0, user.Chip < chips ? chips : 0);
  return false;
}

void openBook(const std::vector<int>& ids) {
  UIViewManager::Instance()->GoView(View::book, ids.size() == 1
                                                    ? BookView::BuildInitData(ids[0], false, 0)
                                                    : BookView::BuildInitData(ids[0], ids[1], ids[2], ids[3], ids[4]));
}

}  // namespace

void HeroScanPanel::SetData(int lineup_kind, int hero_id) {
  selectHeroId = hero_id;
  lineupKind = lineup_kind;
  const ScanData* stored = RecordManager::Instance()->GetScanInfo(heroIds());
  scanData = stored ? std::optional(*stored) : std::nullopt;
  OnClickCancel();
}

std::vector<int> HeroScanPanel::heroIds() const {
  if (lineupKind == noLineup) return {selectHeroId};
  std::vector<int> ids;
  for (const auto& hero : LineupManager::Instance()->GetLineup(LineupManager::KIND(lineupKind), true))
    ids.push_back(hero->ID());
  return ids;
}

const ScanHeroData* HeroScanPanel::build() const {
  if (!scanData) return nullptr;
  const auto found = std::ranges::find(scanData->ScanHerodata, selectHeroId, &ScanHeroData::id);
  return found == scanData->ScanHerodata.end() ? nullptr : &*found;
}

// ---- Viewing the build

void HeroScanPanel::OnClickScanInfo() {
  if (!scanData) return guide(Tutorial::GUIDE_NO_SCAN_INFO);
  if (!build()) {
    PopupMessage::MSG_WARNING({}, Lang::MSG("SCAN_INFO_SHOW_ERROR"));
    return;
  }
  HeroData hero(selectHeroId, 0, 0);
  hero.Item = ItemScript::GET(build()->i);
  hero.ModID = modsOf(*build());
  showBuild(true);
  HeroSlotsPanel->SetData(hero);
  UserBannerPanel->SetDataByNickName(scanData->nickname);
}

void HeroScanPanel::OnClickCancel() {
  showBuild(false);
  UserBannerPanel->object().setActive(false);
  CloseToolTip();
}

void HeroScanPanel::showBuild(bool shown) {
  Build->setActive(shown);
  RegisterCommentButton->setActive(!shown);
  ScanInfoButton->setActive(!shown);
}

void HeroScanPanel::OnClickMod(int slot) {
  if (!build() || slot < 0 || slot >= HeroData::MOD_MAX) return;
  if (const TableRow<ModScript> mod = ModScript::GET(modsOf(*build())[std::size_t(slot)]))
    showToolTip(slot, mod->GetNameWithColor(), mod->GetBuffStrings());
}

void HeroScanPanel::OnClickItem() {
  if (const TableRow<ItemScript> item = build() ? ItemScript::GET(build()->i) : nullptr)
    showToolTip(HeroSlots::itemSlot, item->GetNameWithColor(), item->GetAbilityText(false));
}

// Closes the tooltip if it describes this slot already.
void HeroScanPanel::showToolTip(int slot, const std::string& name, const std::string& text) {
  const bool isAnotherSlot = std::exchange(slotInToolTip, slot) != slot;
  ToolTip->setActive(!ToolTip->active() || isAnotherSlot);
  ToolTipText->setText(name + "\n\n" + text);
}

void HeroScanPanel::CloseToolTip() { ToolTip->setActive(false); }

// ---- Copying the build

void HeroScanPanel::OnClickScanApply() {
  if (!build()) return;
  const std::string nickname = plainText(scanData->nickname);
  const std::string question =
      format(Lang::MSG("SCAN_APPLY_QUESTION"), nickname, StageUnitScript::GET(selectHeroId)->name);
  PopupMessage::QUESTION({}, "", question, costsOf(*build(), *HeroData::GET(selectHeroId)), true,
                         whileAlive([this, wanted = *build(), nickname] { checkAndEquip(wanted, nickname); }));
}

void HeroScanPanel::checkAndEquip(const ScanHeroData& wanted, const std::string& nickname) {
  const HeroData& hero = *HeroData::GET(wanted.id);
  if (const std::string objection = scanApplyCheck(wanted, hero, nickname); !objection.empty()) {
    PopupMessage::MSG_WARNING({}, objection);
    return;
  }
  if (!isPayable(newMods(wanted, hero))) return;
  const auto equip = whileAlive([this, wanted] { start(EquipScanData(wanted)); });
  if (!losesSomethingPrecious(wanted, hero)) return equip();
  PopupMessage::QUESTION({}, "", Lang::MSG("SCAN_APPLY_HIGH_RANK_QUESTION"),
                         Lang::MSG("SCAN_APPLY_HIGH_RANK_QUESTION_DESC"), true, equip);
}

Sequence HeroScanPanel::EquipScanData(ScanHeroData wanted) {
  IgnoreClicks::ON(*this, effectTime);
  ScanEffect->setActive(true);
  SoundManager::instance()->PlayUISound(SoundManager::research_item);
  co_await seconds(effectTime);
  ScanEffect->setActive(false);

  const SharedRef<HeroData> hero = HeroData::GET(wanted.id);
  const auto equipped = whileAlive([this, hero](const HeroEquipBuild& reply) {
    if (reply.IsSucceed()) {
      hero->Item = ItemScript::GET(reply.item_id);
      std::ranges::copy(reply.mod_id, hero->ModID.begin());
      hero->updateAbility();
      AccountEvents::heroChanged(*hero);
      PopupMessage::MSG({}, "", Lang::MSG("SCAN_APPLY_OK"));
    }
    OnClickCancel();
    OnChangeHeroData();
  });
  HeroEquipBuild::Request(wanted.id, wanted.i, newMods(wanted, *hero), equipped);
}

// ---- The player's review

void HeroScanPanel::OnClickRegisterComment() {
  HeroReview review{.heroes = heroIds()};
  if (lineupKind != noLineup) review.lineup = LineupManager::KIND(lineupKind);
  const auto registered = whileAlive([review] {
    BookCommentRegisterPopup::TAKEN();
    const char* key = review.lineup ? "REGISTER_LINE_UP_COMMMENT_QUESTION" : "REGISTER_HERO_COMMMENT_OK";
    PopupMessage::QUESTION({}, "", review.told(key), "", true, [review] { openBook(review.heroes); });
  });
  const auto written = [review, registered](const std::string& text) { review.send(text, registered); };
  review.lineup ? BookCommentRegisterPopup::SHOW(review.heroes, written)
                : BookCommentRegisterPopup::SHOW(selectHeroId, written);
}
