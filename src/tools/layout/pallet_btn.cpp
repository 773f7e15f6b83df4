/*
 * Fills a list row from its Entry and passes clicks on to a manager named there. SetData must come
 * first, with the manager that the row's click handler uses, because the handlers don't check for
 * null.
 */
#include "tools/layout/pallet_btn.h"

#include "engine/ui/text.h"
#include "tools/layout/defence_wave_manager.h"
#include "tools/layout/map_tool_manager.h"

using namespace engine;
using Tool::PalletBtn;

REGISTER(PalletBtn)

void PalletBtn::SetData(const Entry& shown) {
  entry = shown;
  object().name = entry.label;
  object().getInChildren<Text>()->setText(entry.label);
  if (number) number->setText(std::to_string(entry.number));
}

void PalletBtn::OnClickUnit() { entry.mapManager->SetUnit(entry.unitId); }
void PalletBtn::OnClickLoadFile() { entry.mapManager->SetLoadFile(entry.unitId); }
void PalletBtn::OnClickSaveFile() { entry.mapManager->SetSaveFile(entry.unitId); }
void PalletBtn::OnClickSelectGrid() { entry.defenceManager->SetSelectedGrid(entry.label); }
