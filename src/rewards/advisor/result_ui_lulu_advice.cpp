#include "rewards/advisor/result_ui_lulu_advice.h"

#include "core/tables/lang.h"
#include "engine/ui/text.h"

REGISTER(ResultUILuluAdvice)

// A blank page is shown only to whoever has asked for it.
void ResultUILuluAdvice::InitUI(std::shared_ptr<ResultUIData> data, const std::vector<std::shared_ptr<HeroData>>&) {
  resultData = std::move(data);
  SetAdvicePageLuluDesc();
  if (!UnitPanel->active()) SetAdvicePage();
}

void ResultUILuluAdvice::SetAdvicePage() { object().setActive(true); }

void ResultUILuluAdvice::SetAdvicePageLuluDesc() {
  DefeatHelpTitle->setText(Lang::MSG("BATTLE_RESULT_DEFEAT_TITLE"));
  DefeatHelpDesc->setText(Lang::MSG("LULU_ADVICE_TO_WIN_BATTLE_0"));
}
