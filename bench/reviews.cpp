// A drawn frame while a list of a thousand reviews scrolls.
#include <filesystem>

#include "bench.h"
#include "community/book/book_hero_comment_panel.h"
#include "core/base/deployment.h"
#include "engine/base/format.h"
#include "engine/data/draw_ahead.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/list.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tools/tour/traveller.h"

using namespace engine;

namespace {

constexpr int reviews = 1000;
constexpr int frames = 300;  // for four fifths of the way: some three new rows in each

std::vector<BookHeroInfoComment::Data> manyReviews() {
  std::vector<BookHeroInfoComment::Data> rows;
  for (int seq = 0; seq < reviews; ++seq)
    rows.push_back(std::make_shared<BookHeroInfoComment::CommnetData>(BookHeroInfoComment::CommnetData{
        .seq = seq,
        .nickname = format("Reader{0}", seq),
        .like = seq,
        .msg = format("On page {0} she held the line alone, and on the next one too, until the others had caught up.",
                      seq)}));
  return rows;
}

double usualFrame(App& app, List& list) {
  std::vector<double> times;
  for (int frame = 0; frame < frames; ++frame) {
    const bench::ThreadWatch watch;
    list.setVertical(1 - 0.8f * float(frame) / frames);
    app.frame();
    screen().picture();
    times.push_back(watch.milliseconds());
  }
  std::ranges::sort(times);
  return times[frames / 2];
}

}  // namespace

int main() {
  engine::setDrawingAhead(true);  // as in a window
  const Path folder = std::filesystem::temp_directory_path() / "bench-reviews";
  std::filesystem::remove_all(folder);
  folders().data = folder / "data";
  folders().cache = folder / "cache";
  const std::shared_ptr<GameServer> game = LocalServer::gameFor(folders().offered);
  std::optional<LocalServer> server(std::in_place, LocalServer::everything(folders().offered, game), 0);
  deployment().patchServer = server->address();
  App app({.mode = RunMode::Offscreen});
  Traveller player(app, game.get(), "eng", folder);
  player.arrive().go("Menu/Book").go("HistoryContent/maren").go("CommentInfoButton");

  List& list = *findFirst<BookHeroCommentPanel>()->UserCommentScrollView;
  list.setRows<BookHeroInfoComment>(manyReviews());
  bench::figure("road.reviews_scroll", usualFrame(app, list), "ms", "<=4");
  server.reset();  // it reads the traveller's calendar
  std::filesystem::remove_all(folder);
}
