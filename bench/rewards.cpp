// Times of the advisor's recommendation and the summary of ball openings, with a thousand different mods and as many
// items.
#include "app/script_manager.h"
#include "bench.h"
#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "engine/app/app.h"
#include "engine/data/draw_ahead.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/list.h"
#include "frames.h"
#include "large_tables.h"
#include "rewards/advisor/result_ui_auto_equip.h"
#include "rewards/history/reward_history.h"

using namespace engine;

namespace {

constexpr int each = 1000, scrolledFrames = 200;

void measureRecommendation(const AddResourceData& things) {
  for (const int id : things.mod) UserData::Instance()->IncMod(id, 1);
  for (const int id : things.item) UserData::Instance()->IncItem(id, 1);
  std::vector<HeroData> heroes;
  for (int id = 1; id <= 5; ++id) heroes.emplace_back(id, 50, 50);
  const auto recommend = [&] {
    for (const HeroData& hero : heroes) {
      ResultUIAutoEquip::GetRecommendItem(hero);
      ResultUIAutoEquip::GetRecommendMods(hero);
    }
  };
  bench::figure("rewards.recommendation_for_five", bench::nanoseconds(recommend) / 1e6, "ms", "<=5");
}

void measureHistory(App& app, const AddResourceData& things) {
  const GameObject canvas = create("Canvas");
  canvas->add<Canvas>();
  RewardHistory& history = *copy(Resources::Load<SceneObject>("RewardHistory"), canvas)->get<RewardHistory>();
  history.AddResource(things);
  const auto drawn = [&app](const auto& step) { return bench::drawnFrame(app, step); };
  const double opening =
      std::max({drawn([&] { history.Show(RelayStationView::BallKind::Normal, {}); }),
                drawn([&] { history.OnClickHistoryPanel(0); }), drawn([&] { history.OnClickButton(); })});
  bench::figure("rewards.history_longest_frame", opening, "ms", "<=50");
  double scrolling = 0;
  for (int frame = 0; frame < scrolledFrames; ++frame) scrolling += drawn([&] { history.HistoryScroll->show(frame); });
  bench::figure("rewards.history_scroll_frame", scrolling / scrolledFrames, "ms", "<=4");
}

}  // namespace

int main() {
  const engine::DrawingAhead ahead;  // draws pictures ahead, as a window does
  folders().data = std::filesystem::temp_directory_path() / "bench-rewards";
  App app({.mode = RunMode::Offscreen});
  addContentFolders();
  auto tables = std::make_unique<LargeTables>();
  tables->grow("mod", each);
  tables->grow("item", each);
  Resources::assetManager = std::move(tables);
  Lang::Instance()->init();
  ScriptManager::LoadAllScripts();

  AddResourceData things;
  for (int id = LargeTables::firstId; id < LargeTables::firstId + each; ++id) things.AddMod(id).AddItem(id);
  measureRecommendation(things);
  measureHistory(app, things);
}
