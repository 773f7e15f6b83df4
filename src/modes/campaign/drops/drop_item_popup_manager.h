// The popup that lists what a mode can drop. Only the lobby has one, "DropPopup"; elsewhere these calls do nothing.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/ui/view.h"
#include "modes/campaign/drops/drop_lists.h"

class ModPanel;
class SprayPanel;

class DropItem : public engine::Component {
  COMPONENT(DropItem, engine::Component)
  using Item = DropRow;

  void SetData(const Item& row);

  engine::Ref<SprayPanel> sprayPanel;
  engine::Ref<ModPanel> modPanel;
  engine::Ref<engine::Image> itemImage;
  GameObject legendaryItemImage, heroSkinImage;  // heroSkinImage has a child for a hero, a skin and a legendary skin
  engine::Ref<engine::Text> nameText, descText, dropRateText;
  FIELDS(sprayPanel, modPanel, itemImage, legendaryItemImage, heroSkinImage, nameText, descText, dropRateText)

 private:
  void showPicture(DropRow::DROP_TYPE type) const;
  void SetText(const std::string& name, std::string desc) const;
};

class DropItemPopupManager : public engine::Component {
  COMPONENT(DropItemPopupManager, engine::Component)
  using DROP_TYPE = DropRow::DROP_TYPE;

  static bool isShown();
  static void hide();
  static void SetWorldDropPopup(const StageDataScript& stage);
  static void SetLeagueDropPopup();
  static void SetDefenceDropPopup();
  static void SetSummonDropPopup();
  static void SetConquestDropPopup();  // the drops of the king, the conquest's last boss
  static void SetBallSuperDropPopup();

  engine::Ref<engine::Text> Subject, PieceDesc, PieceGaugeText;
  engine::Ref<engine::List> Rows;
  GameObject SuperballPanel;
  std::vector<GameObject> PieceImages;  // pictures by progress; the first one is always shown
  engine::Ref<engine::Gauge> PieceGauge;
  FIELDS(Subject, PieceDesc, PieceGaugeText, Rows, SuperballPanel, PieceImages, PieceGauge)

  void onFrame() override;

 private:
  static engine::Ref<DropItemPopupManager> show(const std::string& subject, DropRows rows);
  void showPieces(int opened) const;

  View shownIn{};
};
