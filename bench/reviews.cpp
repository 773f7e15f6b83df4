// A drawn frame while a list of a thousand reviews scrolls.

#include "bench.h"
#include "community/book/book_hero_comment_panel.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/list.h"
#include "visit.h"

using namespace engine;

namespace {

constexpr int reviews = 1000;
constexpr int frames = 300;  // for four fifths of the list: some three new rows in each frame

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

}  // namespace

int main() {
  bench::Visit visit;
  TourDriver& player = visit.player();
  App& app = player.app();
  player.arrive().go("Menu/Book").go("HistoryContent/maren").go("CommentInfoButton");

  List& list = *findFirst<BookHeroCommentPanel>()->UserCommentScrollView;
  list.setRows<BookHeroInfoComment>(manyReviews());
  const auto scroll = [&list](int frame) { list.setVertical(1 - 0.8f * float(frame) / frames); };
  bench::figure("road.reviews_scroll", bench::drawnFrames(app, frames, scroll).median(), "ms", "<=4");
}
