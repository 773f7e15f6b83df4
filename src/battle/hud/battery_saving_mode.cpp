#include "battle/hud/battery_saving_mode.h"

#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battle_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/ui_define.h"
#include "core/ui/zq_color.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/spray_script.h"
#include "engine/base/date.h"
#include "engine/base/format.h"
#include "engine/device/device.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/list.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "rewards/result/result_ui_data.h"

using namespace engine;

REGISTER(DraggedSlider)
REGISTER(BatterySavingMode)
REGISTER(BatterySavingBattleResult)

namespace {

constexpr float gripReach = 48;       // maximum horizontal distance of a touch from the handle's middle
constexpr float restoreValue = 40;    // per frame, while the handle returns
constexpr float fadeTime = 0.5f;      // real seconds
constexpr double statusInterval = 1;  // seconds; not each frame, because the battery's level is read from files

Color faint(ZQColor::Color color) { return ZQColor::GetColor(color, BatterySavingBattleResult::COLOR_ALPHA); }

std::string titleOfRun(const BatterySavingManager::Results& results) {
  const int wins = int(std::ranges::count_if(results, [](const auto& result) { return result->isWin; }));
  const BattleManager& screen = *battle::hub()->battleManager;
  return screen.titleOfRun(wins, int(results.size()) - wins);
}

std::vector<std::pair<std::string, Color>> rewardsOf(const ResultUIData& result) {
  std::vector<std::pair<std::string, Color>> lines;
  const auto addAmount = [&lines](const char* key, int amount) {
    if (amount > 0)
      lines.emplace_back(format("-{0} x{1}", Lang::MSG(key), written(amount)), faint(ZQColor::NORMAL_DARK));
  };
  const auto addThing = [&lines](const std::string& name, int rank) {
    lines.emplace_back("-" + name, UIDefine::GET_RANK_COLOR(rank, BatterySavingBattleResult::COLOR_ALPHA));
  };
  addAmount("GOLD", result.gold);
  addAmount("BALL", result.ball);
  if (const auto spray = SprayScript::GET(result.spray_id); spray && result.spray_id > 0)
    addThing(spray->ColorName, spray->Rank);
  if (const auto mod = ModScript::GET(result.mod_id)) addThing(mod->name, mod->Rank);
  if (const auto item = ItemScript::GET(result.item_id)) addThing(item->name, item->Rank);
  return lines;
}

}  // namespace

void DraggedSlider::onPointerDown(const PointerEvent& event) {
  Control::onPointerDown(event);
  isGrabbed = std::abs(event.position.x - handle->position().x) <= gripReach;
}

void DraggedSlider::onDrag(const PointerEvent& event) {
  if (isGrabbed) Slider::onDrag(event);
}

void BatterySavingMode::onCreated() {
  Icon->changed.add(this, &BatterySavingMode::MoveIcon);
  Icon->released.add(this, &BatterySavingMode::IconMoveStop);
}

void BatterySavingMode::SetActive(bool isActive) {
  if (!isActive) {
    if (object().activeInTree() && !coGlow.running()) coGlow = start(Glow());
    return;
  }
  coGlow.stop();
  object().setActive(true);
  object().get<CanvasGroup>()->alpha = 1;
  IconOpen->setActive(false);
  Icon->setValue(HALF_VALUE);
  showStatus();
}

Sequence BatterySavingMode::Glow() {
  for (float left = fadeTime; left > 0; left -= gameClock().realFrameTime) {
    object().get<CanvasGroup>()->alpha = left / fadeTime;
    co_await nextFrame();
  }
  object().setActive(false);
}

void BatterySavingMode::init(const BatterySavingManager::Results& results) {
  const GameMaster& master = *GameMaster::Instance();
  const int last = master.GetLastRetryCount();
  NoRepeatBattle->setActive(last == 0);
  TitleText->setText(last == 0 ? "" : titleOfRun(results));
  const std::string count = format("{0}/{1}", last - master.GetRetryCount() + 1, last + 1);
  RepeatCount->setText(last == 0 ? "" : format(Lang::MSG("REPEAT_BATTLE_COUNT"), count));
  RepeatCount->setColor(faint(std::ssize(results) == last + 1 ? ZQColor::YELLOW : ZQColor::NORMAL_DARK));
  RepeatUiScroll->setRows<BatterySavingBattleResult>(last == 0 ? BatterySavingManager::Results() : results);
  RepeatUiScroll->setVertical(0);
}

void BatterySavingMode::onFrame() {
  if (gameClock().realTime >= statusDue) showStatus();
}

void BatterySavingMode::showStatus() {
  statusDue = gameClock().realTime + statusInterval;
  const Date now = Date::localNow();
  TimeText->setText(format(Lang::MSG(now.parts().hour < 12 ? "CLOCK_AM" : "CLOCK_PM"), format("{0:hh:mm}", now)));
  DateText->setText(format("{0:yyyy.MM.dd}", now));
  Why->setText(Lang::MSG(battle::isOver() ? "BATTERY_SAVING_OVER" : "BATTERY_SAVING_NO_REPEAT"));

  const float level = device().battery();
  BatteryText->object().parent()->setActive(level >= 0);
  BatteryText->setText(format("{0}%", int(std::lround(level * 100))));
  for (int i = 0; i < std::ssize(BatteryLevelImage); ++i)
    BatteryLevelImage[std::size_t(i)]->setActive(i < int(level * 100 / 20));
  if (const Network network = device().network(); network != Network::None)
    WifiText->setText(network == Network::Local ? "WIFI" : "LTE");
}

void BatterySavingMode::MoveIcon(float value) {
  Icon->handle->rectangle()->setAnchoredPosition({value - HALF_VALUE, 0});
  LineLeft->rectangle()->setWidth(std::max(HALF_VALUE - value, 0.f));
  LineRight->rectangle()->setWidth(std::max(value - HALF_VALUE, 0.f));
}

void BatterySavingMode::IconMoveStop(float value) {
  returning.stop();
  if (value > 0 && value < MAX_VALUE) {
    returning = start(restoreIconPos());
    return;
  }
  IconOpen->setActive(true);
  BatterySavingManager::Instance()->SetMode(false);
}

Sequence BatterySavingMode::restoreIconPos() {
  while (Icon->value() != HALF_VALUE) {
    Icon->setValue(std::clamp(HALF_VALUE, Icon->value() - restoreValue, Icon->value() + restoreValue));
    co_await nextFrame();
  }
}

void BatterySavingBattleResult::SetData(const SharedRef<ResultUIData>& result) {
  Title->setText(result->title);
  Title->setColor(faint(ZQColor::YELLOW));
  Result->setText(result->kind == GameMaster::WARISLAND_DEFENCE ? "" : Lang::MSG(result->isWin ? "WIN" : "DEFEAT"));
  Result->setColor(faint(result->isWin ? ZQColor::YELLOW : ZQColor::RED));
  const auto lines = rewardsOf(*result);
  for (std::size_t i = 0; i < Reward.size(); ++i) {
    Reward[i]->object().setActive(i < lines.size());
    if (i >= lines.size()) continue;
    Reward[i]->setText(lines[i].first);
    Reward[i]->setColor(lines[i].second);
  }
}
