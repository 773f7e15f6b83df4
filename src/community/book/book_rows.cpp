#include "community/book/book_rows.h"

#include "core/base/time_util.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/plain_text.h"
#include "core/ui/zq_color.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(BookAnalyticsHero)
REGISTER(BookAnalyticsLineup)
REGISTER(BookMyHeroComment)
REGISTER(BookMyLineupComment)

namespace {

void showRank(Text& label, int rank) {
  label.setText(rank >= 1 && rank <= 3 ? format("TOP.{0}", rank) : format(Lang::MSG("LEAGUE_RANK"), rank));
  label.setColor(ZQColor::GetColor(rank == 1 ? ZQColor::YELLOW : rank == 3 ? ZQColor::ORANGE : ZQColor::NORMAL));
}

void showRates(const auto& cell, const auto& row) {
  showRank(*cell.Rank, row.rank);
  cell.Comment->setText(written(row.vote));
  cell.Use->setText(format("{0}%", row.use_rate));
  cell.Win->setText(format("{0}%", row.win_rate));
}

void showReview(const auto& cell, const auto& row) {
  cell.RegisterDate->setText(plainText(TimeUtil::localTimeText(row.wrtime)));
  cell.Comment->setText(plainText(row.msg));
  cell.RecommendCount->setText(written(row.like));
  cell.NotRecommendCount->setText(written(row.unlike));
}

void showHero(const auto& cell, int id) {
  book::showFace(*cell.HeroFaceImage, id);
  cell.HeroName->setText(StageUnitScript::GET(id)->name);
}

}  // namespace

void BookAnalyticsHero::SetData(const BookStatistics::AnalyticsHeroData& row) {
  data = row;
  showHero(*this, row.hero_id);
  showRates(*this, row);
  GiveDamage->setText(written(row.give_damage));
  GetDamage->setText(written(row.get_damage));
}

void BookAnalyticsLineup::SetData(const BookStatistics::AnalyticsLineupData& row) {
  data = row;
  book::showFaces(Lineup, row.line_up_id);
  showRates(*this, row);
  book::showFaces({Chain1, Chain2, Chain3}, {row.chain1, row.chain2, row.chain3});
}

void BookMyHeroComment::SetData(const BookOwnReviews::MyCommentHeroData& row) {
  data = row;
  showHero(*this, row.hero_id);
  showReview(*this, row);
}

void BookMyLineupComment::SetData(const BookOwnReviews::MyCommentLineupData& row) {
  data = row;
  book::showFaces(Lineup, row.line_up_id);
  showReview(*this, row);
}
