#include "community/book/book_hero_comment_panel.h"

#include <algorithm>

#include "community/book/book_builds.h"
#include "community/book/book_comment_register_popup.h"
#include "community/book/book_hero_facts.h"
#include "community/book/review_requests.h"
#include "core/base/id_list.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/plain_text.h"
#include "core/ui/popup_message.h"
#include "core/ui/prefer_no.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "engine/base/format.h"
#include "engine/ui/canvas.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_slots.h"
#include "heroes/hero/hero_upgrade_panel.h"
#include "rules/errors.h"
#include "tutorial/guides.h"

using namespace engine;
using Ids = std::vector<int>;
using Comment = BookHeroCommentPanel::Comment;
using CommnetData = BookHeroInfoComment::CommnetData;

REGISTER(BookHeroCommentPanel)

namespace {

constexpr float lastTenth = 0.1f;  // position in the list from which the next page is requested
constexpr float scanTime = 1.2f;   // seconds
// Higher numbers of votes are cut to `mostVotes`; a higher level makes a review invalid.
constexpr int mostVotes = 999'999, mostLevel = 999;

Ids sorted(Ids ids) {
  std::ranges::sort(ids);
  return ids;
}

bool isOwn(int id) { return HeroData::GET(id)->IsOwn; }
bool qualifies(int id) { return isOwn(id) && HeroUpgradePanel::isFullyUpgraded(*HeroData::GET(id)); }

// Returns the player's first line-up with exactly these five heroes.
std::optional<HeroReview> sameLineup(const Ids& heroes) {
  for (int kind = 0; kind < LineupManager::PLUG; ++kind) {
    Ids ids;
    for (const auto& hero : LineupManager::Instance()->GetLineup(LineupManager::KIND(kind), true))
      ids.push_back(hero->ID());
    if (sorted(ids) == heroes) return HeroReview{ids, LineupManager::KIND(kind)};
  }
  return {};
}

std::optional<HeroReview> possibleReview(const Ids& heroes) {
  if (heroes.size() > 1) return sameLineup(heroes);
  return isOwn(heroes.front()) ? std::optional(HeroReview{.heroes = heroes}) : std::nullopt;
}

HeroInfo buildOf(const BookReviews::CommentHeroInfo& told) {
  return {.id = told.id,
          .r = told.r,
          .t = told.t,
          .i = told.i,
          .m0 = told.m0,
          .m1 = told.m1,
          .m2 = told.m2,
          .m3 = told.m3,
          .m4 = told.m4};
}

bool isSound(const HeroInfo& build) {
  const auto isLevel = [](int level) { return level >= 0 && level <= mostLevel; };
  const auto isMod = [](int id) { return id == 0 || ModScript::GET(id); };
  return isLevel(build.r) && isLevel(build.t) && (build.i == 0 || ItemScript::GET(build.i)) &&
         std::ranges::all_of(std::array{build.m0, build.m1, build.m2, build.m3, build.m4}, isMod);
}

void markTab(Text& tab, bool isChosen) {
  tab.setColor(ZQColor::GetColor(isChosen ? ZQColor::YELLOW : ZQColor::NORMAL));
  tab.object().find("Highlight")->setActive(isChosen);
}

void storeScan(const CommnetData& review) {
  std::vector<ScanHeroData> builds;
  for (const HeroInfo& hero : review.builds)
    builds.push_back({hero.id, hero.i, {hero.m0, hero.m1, hero.m2, hero.m3, hero.m4}});
  RecordManager& records = *RecordManager::Instance();
  if (review.is_lineup)
    records.SetScanInfo(review.nickname, review.seq, review.clan_name, review.banner, builds, review.formation);
  else
    records.SetScanInfo(review.nickname, review.seq, review.clan_name, review.banner, builds.front());
}

}  // namespace

void BookHeroCommentPanel::onCreated() {
  listen(BookHeroInfoComment::OnClickUpAction, &BookHeroCommentPanel::onClickUp);
  listen(BookHeroInfoComment::OnClickDownAction, &BookHeroCommentPanel::onClickDown);
  listen(BookHeroInfoComment::OnClickCommentAction, &BookHeroCommentPanel::OnClickComment);
  listen(BookHeroInfoComment::OnClickDeleteAction, &BookHeroCommentPanel::OnClickDeleteComment);
  listen(UserCommentScrollView->moved, &BookHeroCommentPanel::ScrollChangeEvent);
  listen(UserCommentScrollView->pulledPastEnd, &BookHeroCommentPanel::reqCommentList);
}

void BookHeroCommentPanel::SetData(const Ids& heroIds) {
  pageHeroes = sorted(heroIds);
  myReview = possibleReview(pageHeroes);
  load(CommentSort::Recommend);
}

void BookHeroCommentPanel::setShown(bool shown) {
  CanvasGroup& cg = *object().get<CanvasGroup>();
  cg.alpha = shown ? 1 : 0;
  cg.touch = shown;
}

// Converts a review from a reply. The replies' records differ in which of these fields they have.
template <class Review>
Comment BookHeroCommentPanel::commentOf(const Review& review) const {
  const auto comment = std::make_shared<CommnetData>();
  comment->is_lineup = isLineup();
  comment->seq = review.seq;
  comment->nickname = review.nickname;
  comment->like = std::clamp(review.like, 0, mostVotes);
  comment->unlike = std::clamp(review.unlike, 0, mostVotes);
  comment->msg = review.msg;
  if constexpr (requires { review.recommend; }) {
    comment->recommend = comment->isMine() ? NoVote : review.recommend;
    comment->clan_name = review.clan_name;
    comment->banner = review.banner;
  }
  if constexpr (requires { review.formation; }) {
    comment->formation = review.formation;
    std::ranges::transform(review.hero_info, std::back_inserter(comment->builds), buildOf);
  } else {
    comment->builds = {buildOf(review.hero_info)};
  }
  const std::optional<Date> written = parseDate(review.wrtime, Zone::Utc);
  if (!written || !fitsPage(*comment)) {
    logWarning(format("the book leaves out the broken review {0}", review.seq));
    return nullptr;
  }
  comment->wrtime = written->toLocal();
  return comment;
}

bool BookHeroCommentPanel::fitsPage(const CommnetData& comment) const {
  Ids heroes;
  for (const HeroInfo& build : comment.builds) heroes.push_back(build.id);
  return sorted(heroes) == pageHeroes && std::ranges::all_of(comment.builds, isSound);
}

// ---- List

void BookHeroCommentPanel::chooseSort(CommentSort choice) {
  SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  load(choice);
}

void BookHeroCommentPanel::load(CommentSort choice) {
  sort = choice;
  page = 0;
  pageMax = false;
  commentDataList.clear();
  beforeCommentData = nullptr;
  showScanned(false);
  reqCommentList();
}

// Adds a page of reviews; the first one takes the place of the list and its tab. After a failure the page is requested
// again only when the player pulls the list, not while it still scrolls.
template <class Reply>
void BookHeroCommentPanel::pageCame(const Reply& reply) {
  setShown(true);
  hasFailed = !reply.IsSucceed();
  if (page == 0) {
    markTab(*UserCommentRecommendRegister, sort == CommentSort::Recommend);
    markTab(*UserCommentNewRegister, sort == CommentSort::New);
    UserCommentScrollView->setVertical(1);
  }
  if (hasFailed) {
    if (page > 0) return;
    NotEnoughData->setActive(false);
    UserCommentScrollView->setRows<BookHeroInfoComment>(commentDataList);
    return showBuilds(nullptr);
  }
  std::vector<Comment> comments;
  if (page == 0 && reply.mine) comments.push_back(commentOf(*reply.mine));
  for (const auto& review : reply.list) comments.push_back(commentOf(review));
  pageMax = reply.list.empty();
  add(comments);
  if (++page == 1) fillList();
}

void BookHeroCommentPanel::reqCommentList() {
  if (pageMax || HttpAgent::awaited<AnalyticsHeroReviewList>() || HttpAgent::awaited<AnalyticsHeroLineUpReviewList>())
    return;  // called repeatedly while the list scrolls
  const auto came = whileAlive([this](const auto& reply) { pageCame(reply); });
  if (isLineup())
    AnalyticsHeroLineUpReviewList::Request(page + 1, sort, joinIds(pageHeroes), came);
  else
    AnalyticsHeroReviewList::Request(page + 1, sort, pageHeroes.front(), came);
}

// Adds the reviews that aren't listed yet. Votes and new reviews shift the pages, so a review can arrive twice.
void BookHeroCommentPanel::add(const std::vector<Comment>& comments) {
  std::vector<Comment> fresh;
  for (const Comment& comment : comments) {
    if (!comment || std::ranges::count(commentDataList, comment->seq, &CommnetData::seq) > 0) continue;
    commentDataList.push_back(comment);
    fresh.push_back(comment);
  }
  if (page > 0) UserCommentScrollView->append(fresh);
}

void BookHeroCommentPanel::fillList() {
  NotEnoughData->setActive(commentDataList.empty());
  UserCommentScrollView->setRows<BookHeroInfoComment>(commentDataList);
  showScanned(false);
  OnClickComment(commentDataList.empty() ? nullptr : commentDataList.front());
}

void BookHeroCommentPanel::ScrollChangeEvent(Vec2 position) {
  if (page > 0 && !hasFailed && position.y < lastTenth) reqCommentList();
}

void BookHeroCommentPanel::showScanned(bool scanned) {
  const bool areAllQualified = std::ranges::all_of(pageHeroes, qualifies);
  CommentRegisterButton->setActive(!scanned && myReview && areAllQualified);
  HeroScanButton->setActive(!scanned && areAllQualified);
  ScanInfoButton->setActive(!scanned && areAllQualified);
  ScanCondition->setActive(!areAllQualified);
  CommentInfoPanel->setActive(!scanned);
  HeroInfoButton->setActive(scanned);
  ScanCommentPanel->setActive(scanned);
  CloseToolTip();
}

// ---- Build

void BookHeroCommentPanel::OnClickComment(const Comment& comment) {
  if (beforeCommentData) beforeCommentData->is_selected = false;
  beforeCommentData = comment;
  if (comment) comment->is_selected = true;
  UserCommentScrollView->redraw();
  showBuilds(comment);
}

void BookHeroCommentPanel::showBuilds(const Comment& comment) {
  heroinfos.clear();
  if (comment)
    heroinfos = comment->builds;
  else
    std::ranges::transform(pageHeroes, std::back_inserter(heroinfos), book::basicBuild);
  ModNickname->setText(comment ? format(Lang::MSG("USER_MOD_NICKNAME"), plainText(comment->nickname)) : "");
  SetDataForLineup(isLineup() ? book::middleSlot : 0);
  isLineup() ? OnChangeLineupInfo(heroinfos, comment ? comment->formation : 0) : OnChangeHeroInfo(heroinfos.front());
}

void BookHeroCommentPanel::SetDataForLineup(int index) {
  SelectedHeroData = book::heroOf(heroinfos.at(std::size_t(index)));
  Facts->SetData(*SelectedHeroData);
  Slots->SetData(*SelectedHeroData);
  CloseToolTip();
}

void BookHeroCommentPanel::OnClickMod(int slot) {
  if (const TableRow<ModScript> mod = ModScript::GET(SelectedHeroData->ModID.at(std::size_t(slot))))
    showToolTip(slot, mod->GetNameWithColor(), mod->GetBuffStrings());
}

void BookHeroCommentPanel::OnClickItem() {
  if (const TableRow<ItemScript> item = SelectedHeroData->Item)
    showToolTip(HeroSlots::itemSlot, item->GetNameWithColor(), item->GetAbilityText(false));
}

// Closes the tooltip if it describes this slot already.
void BookHeroCommentPanel::showToolTip(int slot, const std::string& name, const std::string& text) {
  const bool isAnotherSlot = std::exchange(slotInToolTip, slot) != slot;
  ToolTip->setActive(!ToolTip->active() || isAnotherSlot);
  ToolTipText->setText(name + "\n\n" + text);
}

// Votes, or takes the vote back. Does nothing if the player has voted the other way, or has written the review.
void BookHeroCommentPanel::vote(const Comment& comment, Vote control) {
  const Vote before = comment->recommend, cast = before == NoVote ? control : NoVote;
  if (comment->isMine() || (before != NoVote && before != control)) return;
  const auto counted = whileAlive([this, comment, control, cast](const HttpHandler& reply) {
    if (!reply.IsSucceed()) return;
    (control == For ? comment->like : comment->unlike) += cast == NoVote ? -1 : 1;
    comment->recommend = cast;
    UserCommentScrollView->redraw();
  });
  if (comment->is_lineup) return AnalyticsHeroLineUpReviewRecommend::Request(comment->seq, cast, counted);
  AnalyticsHeroReviewRecommend::Request(comment->seq, cast, counted);
}

// ---- The player's own review

void BookHeroCommentPanel::OnClickCommentRegister() {
  if (!myReview) return;
  const auto written = whileAlive([this, review = *myReview](const std::string& text) {
    review.send(text, whileAlive([this, review] {
                  BookCommentRegisterPopup::TAKEN();
                  PopupMessage::MSG(
                      {}, "",
                      review.told(review.lineup ? "REGISTER_LINE_UP_COMMMENT_OK" : "REGISTER_HERO_COMMMENT_OK2"));
                  OnClickRecommendRegister();
                }));
  });
  CloseToolTip();
  isLineup() ? BookCommentRegisterPopup::SHOW(myReview->heroes, written)
             : BookCommentRegisterPopup::SHOW(pageHeroes.front(), written);
}

void BookHeroCommentPanel::OnClickDeleteComment(const Comment& comment) {
  const auto answered = whileAlive([this, seq = comment->seq](const HttpHandler& reply) {
    if (!reply.IsSucceed()) return;
    std::erase_if(commentDataList, [seq](const Comment& listed) { return listed->seq == seq; });
    fillList();
    PopupMessage::MSG({}, "", Lang::MSG("COMMENT_DELETE_OK"));
  });
  preferNo(PopupMessage::QUESTION({}, "", Lang::MSG("COMMENT_DELETE_QUESTION"), "", true, [comment, answered] {
    if (comment->is_lineup) return AnalyticsHeroLineUpReviewDelete::Request(comment->seq, answered);
    AnalyticsHeroReviewDelete::Request(comment->seq, answered);
  }));
}

// ---- Scans

void BookHeroCommentPanel::OnClickScan() {
  CloseToolTip();
  if (!beforeCommentData) return guide(Tutorial::GUIDE_IMPOSSIBLE_SCAN);
  start(coScan());
}

Sequence BookHeroCommentPanel::coScan() {
  IgnoreClicks::ON(*this, scanTime);
  ScanMask->setActive(true);
  SoundManager::instance()->PlayUISound(SoundManager::research_item);
  co_await seconds(scanTime);
  ScanMask->setActive(false);
  const Comment comment = beforeCommentData;
  if (!std::ranges::all_of(comment->builds, isOwn, &HeroInfo::id)) {
    PopupMessage::MSG_WARNING({}, Lang::ERROR_MSG(int(Error::HeroNotOwned)));
    co_return;
  }
  storeScan(*comment);
  PopupMessage::MSG({}, Lang::MSG("NOTICE"), Lang::MSG("SCAN_COMPLETE"));
}

void BookHeroCommentPanel::OnClickScanInfo() {
  CloseToolTip();
  const ScanData* const scan = RecordManager::Instance()->GetScanInfo(pageHeroes);
  if (!scan) return guide(Tutorial::GUIDE_NO_SCAN_INFO);
  const auto came = whileAlive([this](const auto& reply) {
    if (reply.IsSucceed()) return scanCame(commentOf(reply));
    if (reply.E == codeOf(Error::NotFound)) RecordManager::Instance()->RemoveScanInfo(pageHeroes);
  });
  if (isLineup()) return AnalyticsHeroLineUpReviewInfo::Request(scan->comment_seq, came);
  AnalyticsHeroReviewInfo::Request(scan->comment_seq, came);
}

void BookHeroCommentPanel::scanCame(const Comment& comment) {
  if (!comment) return;
  comment->is_selected = true;
  showScanned(true);
  showBuilds(comment);
  scanComment->SetData(comment, true);
}

void BookHeroCommentPanel::OnClickHeroInfo() {
  showScanned(false);
  showBuilds(beforeCommentData);
}
