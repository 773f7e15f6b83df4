// Panel beside a hero or a line-up that is fully upgraded. It shows the build that the player scanned from another
// player in the hero book, copies it, and accepts the player's own review.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/records/record_data_scan_info.h"
#include "engine/base/event.h"

class HeroSlots;
class UserBanner;

class HeroScanPanel : public engine::Component {
  COMPONENT(HeroScanPanel, engine::Component)

  static inline engine::Event<> OnChangeHeroData;  // a scanned build was equipped or refused

  static constexpr int noLineup = -1;
  void SetData(int hero_id) { SetData(noLineup, hero_id); }
  void SetData(int lineup_kind, int hero_id);

  void OnClickScanInfo();
  void OnClickCancel();
  void OnClickScanApply();
  void OnClickMod(int slot);
  void OnClickItem();
  void CloseToolTip();
  void OnClickRegisterComment();
  OPERATIONS(OnClickScanInfo, OnClickCancel, OnClickScanApply, OnClickMod, OnClickItem, CloseToolTip,
             OnClickRegisterComment)

  GameObject RegisterCommentButton, ScanInfoButton;
  GameObject Build;  // contains the banner, the slots, and the buttons to close and to copy
  engine::Ref<HeroSlots> HeroSlotsPanel;
  engine::Ref<UserBanner> UserBannerPanel;
  GameObject ToolTip, ScanEffect;
  engine::Ref<engine::Text> ToolTipText;
  FIELDS(RegisterCommentButton, ScanInfoButton, Build, HeroSlotsPanel, UserBannerPanel, ToolTip, ScanEffect,
         ToolTipText)

  void onDisabled() override { OnClickCancel(); }

 private:
  std::vector<int> heroIds() const;  // the single hero, or the five of the line-up by slot
  const ScanHeroData* build() const;
  void showBuild(bool shown);
  void showToolTip(int slot, const std::string& name, const std::string& text);
  void checkAndEquip(const ScanHeroData& wanted, const std::string& nickname);
  engine::Sequence EquipScanData(ScanHeroData wanted);

  int selectHeroId = 0;
  int lineupKind = noLineup;
  int slotInToolTip = 0;  // a mod's slot, or HeroSlots::itemSlot
  std::optional<ScanData> scanData;
};
