// Texts of the ranking rewards: the board, and Ann's comments.
#include <algorithm>

#include "core/base/file_in_output.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/fade.h"
#include "core/ui/ignore_clicks.h"
#include "data/player/user_data.h"
#include "data/records/record_data.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/data/json.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "rewards/weekly/podium.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rewards/weekly/weekly_reward_view.h"
#include "rules/rankings.h"
#include "tutorial/talk_event.h"
#include "tutorial/text_typer.h"

using namespace engine;

namespace {

constexpr float unfoldingTime = 0.5f, shieldTime = 0.5f, fadingTime = 0.5f;  // seconds
constexpr int speechCount = 3;

// An empty key gives an empty line.
std::string lines(std::initializer_list<std::string_view> keys) {
  std::string text;
  for (const std::string_view key : keys) text += (key.empty() ? "" : Lang::MSG(key)) + "\n";
  return text;
}

std::string helpText() {
  std::string single, shared;
  for (const auto& [first, last, gold, chip] : ranking::prizes)
    if (first == last)
      single += format(Lang::MSG("REWARD_HELP_0"), first, written(gold), written(chip)) + "\n";
    else
      shared += format(Lang::MSG("REWARD_HELP_1"), first, last, written(gold), written(chip)) + "\n";
  return lines({"REWARD_HELP_TITLE_0", ""}) + single + "\n" + shared +
         lines({"REWARD_HELP_2", "", "REWARD_HELP_3", "REWARD_HELP_5", "REWARD_HELP_4", "", "REWARD_HELP_6",
                "REWARD_HELP_7", "REWARD_HELP_8", "", "REWARD_HELP_TITLE_1", "", "REWARD_HELP_11", "", "REWARD_HELP_12",
                "REWARD_HELP_13"});
}

std::string RewardDataToString(const RewardData& place) {
  const TableRow<WeeklyRewardScript> ranking = WeeklyRewardScript::GET(place.id);
  return "- " + (ranking ? ranking->name : "?") + " " +
         (place.rank > ranking::lastPaidPlace ? Lang::MSG("REWARD_RANK_OVER_100") : placeText(place.rank));
}

// Returns a line for each place, the best first.
std::string placeLines(std::vector<RewardData> places) {
  std::ranges::sort(places, {}, [](const RewardData& place) { return std::pair(place.rank, place.id); });
  std::string text;
  for (const RewardData& place : places) text += RewardDataToString(place) + "\n";
  return text;
}

std::string rewardText(const std::vector<RewardData>& places, int gold, int chip) {
  return lines({"REWARD_GET_LIST", ""}) + placeLines(places) + lines({"", "REWARD_GET_RESOURCES_LIST", ""}) +
         format("- {0}: {1}\n- {2}: {3}\n", Lang::MSG("GOLD"), written(gold), Lang::MSG("CHIP"), written(chip));
}

std::string placesText(const std::vector<RewardData>& places, bool isMonthly) {
  return lines({"REWARD_CURRENT_MY_RANK", ""}) + (isMonthly ? lines({"REWARD_HELP_14", ""}) : "") +
         (places.empty() ? lines({"REWARD_CURRENT_MY_RANK_ERROR"}) : placeLines(places)) +
         lines({"", "REWARD_HELP_5", "REWARD_HELP_4"});
}

}  // namespace

// ---- Board

void WeeklyRewardView::OnClickHelpButton() {
  if (selectedBoardContentType == HELP) return CloseBoard();
  SetBoardText(HELP, helpText());
}

void WeeklyRewardView::OnClickMyRankButton() {
  if (selectedBoardContentType == REWARD || selectedBoardContentType == MY_RANK) return CloseBoard();
  showOwnBoard();
}

// Shows the unclaimed reward if there is one, or else the player's places.
void WeeklyRewardView::showOwnBoard() { isEnableGetReward() ? SetGetRewardBoard() : SetMyRankBoard(); }

void WeeklyRewardView::SetGetRewardBoard() {
  const UserData& user = *UserData::Instance();
  SetBoardText(REWARD, selectedRewardSort == MONTHLY
                           ? rewardText(user.monthly_reward_data, user.monthly_reward_gold, user.monthly_reward_chip)
                           : rewardText(user.weekly_reward_data, user.weekly_reward_gold, user.weekly_reward_chip));
}

void WeeklyRewardView::SetMyRankBoard() {
  const UserData& user = *UserData::Instance();
  const bool isMonthly = selectedRewardSort == MONTHLY;
  SetBoardText(MY_RANK,
               placesText(isMonthly ? user.current_monthly_reward_data : user.current_weekly_reward_data, isMonthly));
}

void WeeklyRewardView::SetBoardText(BOARD_CONTENT_TYPE type, std::string text) {
  selectedBoardContentType = type;
  boardText = std::move(text);
  if (!coSetBoardText.running()) coSetBoardText = start(openBoard());
}

Sequence WeeklyRewardView::openBoard() {
  BoardScroll->setVertical(1);
  if (!Board->active()) {
    Board->setActive(true);
    co_await seconds(unfoldingTime);
  }
  BoardText->setText(boardText);
}

void WeeklyRewardView::CloseBoard() {
  coSetBoardText.stop();
  selectedBoardContentType = NONE;
  boardText.clear();
  BoardText->setText("");
  Board->setActive(false);
}

// ---- Ann

void WeeklyRewardView::loadSpeechData() {
  fileName = format("WeeklyReward{0}.json", RecordData::getUserCode());
  if (!speechData) FileInOutput::readRecord(fileName, speechData.emplace());
}

void WeeklyRewardView::speakOnce(int id) {
  const TableRow<WeeklyRewardScript> ranking = WeeklyRewardScript::GET(id);
  if (!ranking || std::ranges::count(speechData->IDList, id) > 0) return;
  SetAnneSpeech(format(Lang::MSG(format("REWARD_ANN_SPEECH_{0}", randomInt(0, speechCount))), ranking->desc));
  speechData->IDList.push_back(id);
  SaveSpeechFile();
}

// A failed write, as on a full disk, is only logged.
void WeeklyRewardView::SaveSpeechFile() const {
  guarded("saving " + fileName, [this] { FileInOutput::writeStringToFile(toJson(*speechData), fileName); });
}

void WeeklyRewardView::SetAnneSpeech(const std::string& text) {
  IgnoreClicks::ON(*this, shieldTime);
  coFadeOutTalkEvent.stop();
  talkEvent->object().setActive(true);
  start(bringForward(true));
  talkEvent->SetKind(TalkEvent::UI_MSG);
  talkEvent->StartTalk("ann_1", "0", 0, 0, Lang::MSG("ANN_NAME"), "0", TalkEvent::GENERAL, text);
}

void WeeklyRewardView::OnClickTalkEventBack() {
  if (talkEvent->isTyping()) return talkEvent->textTyper->SetFullText();
  if (!coFadeOutTalkEvent.running()) coFadeOutTalkEvent = start(FadeOutTalkEvent());
}

Sequence WeeklyRewardView::FadeOutTalkEvent() {
  co_await bringForward(false);
  talkEvent->hide();
}

// Fades between Ann at her desk and the talk event, which shows her in front.
Sequence WeeklyRewardView::bringForward(bool isInFront) {
  return over(fadingTime, [this, isInFront, remark = talkEvent->object().get<CanvasGroup>()](float share) {
    remark->alpha = isInFront ? share : 1 - share;
    Ann->alpha = 1 - remark->alpha;
  });
}
