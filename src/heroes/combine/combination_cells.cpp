#include "heroes/combine/combination_cells.h"

#include "core/ui/zq_color.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/panel.h"
#include "engine/ui/text.h"
#include "rewards/resource_cell.h"

using namespace engine;

REGISTER(PopupCombinationSourceData)
REGISTER(PopupCombinationDestinationData)
REGISTER(PopupCombinationItem)

namespace {

std::string countOf(const Piece& piece, int count) {
  return piece.kind == Piece::Kind::Hero ? "" : format("x {0}", count);
}

}  // namespace

void PopupCombinationSourceData::SetData(const Picking& picking, int index) {
  row = index;
  const auto& [piece, rank, count, picked] = picking.row(index);
  Picture->SetData(piece.kind, piece.id);
  nameText->setText(piece.nameWithGrade());
  countText->setText(countOf(piece, count));
  selectedCountText->setText(picked > 0 ? std::to_string(picked) : ZQColor::SetColorHtml(ZQColor::NORMAL, "0"));
  Select->setActive(picked > 0);
  object().get<Panel>()->setStyle(picked > 0 ? "insetPicked" : "inset");
  allCheckImage->setActive(picking.IsAllSelected(index));
  Minus->setInteractable(picked > 0);
  Plus->setInteractable(picking.mayAdd(index));
  All->setInteractable(picked > 0 || picking.mayAdd(index));
}

void PopupCombinationDestinationData::SetData(const Picking::SourceData& source) {
  Picture->SetData(source.piece.kind, source.piece.id);
  NameText->setText(source.piece.nameWithColor());
  CountText->setText(countOf(source.piece, source.selectCount));
}

void PopupCombinationItem::SetData(const Picking::SourceData* source) {
  const bool wasFilled = Picture->object().active(), isFilled = source != nullptr;
  Picture->object().setActive(isFilled);
  if (isFilled) Picture->SetData(source->piece.kind, source->piece.id);
  if (isFilled != wasFilled) object().get<Animator>()->play(isFilled ? "on" : "off");
}
