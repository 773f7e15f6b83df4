// The FAQ and the player's inquiries.
#include "community/support/customer_requests.h"
#include "community/support/faq_script.h"
#include "community/support/question_list_view.h"
#include "community/support/question_send_view.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/draw/bitmap.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/list.h"
#include "screen_test.h"

using namespace engine;

namespace {

struct SupportTest : ScreenTest {
  void open() {
    enterLobby();
    go("Setup");
    go("More/Question");
  }
  std::string submit() {
    go("Submit");
    return takeBoxText();
  }
  void fill(const char* field, const char* text) { EXPECT_EQ(typeText(field, text), ""); }
};

struct DeviceWithGallery : Device {
  std::string picture;
  bool hasGallery() const override { return true; }
  void pickImage(std::function<void(const std::string& path)> picked) override { picked(picture); }
};

TEST_F(SupportTest, ProblemTimeIsCheckedByField) {
  const struct {
    const char* (*objectionTo)(const std::string&);
    const char *text, *objection;
  } cases[] = {
      {QuestionSendView::objectionToDate, "260230", nullptr},
      {QuestionSendView::objectionToDate, "2602", "INPUT_FORMAT_ERROR"},
      {QuestionSendView::objectionToDate, "마렌", "INPUT_FORMAT_ERROR"},
      {QuestionSendView::objectionToDate, "261301", "INPUT_FORMAT_ERROR_MONTH"},
      {QuestionSendView::objectionToDate, "260132", "INPUT_FORMAT_ERROR_DAY"},
      {QuestionSendView::objectionToHour, "24", nullptr},
      {QuestionSendView::objectionToHour, "25", "INPUT_FORMAT_ERROR_HOUR"},
      {QuestionSendView::objectionToHour, "-1", "INPUT_FORMAT_ERROR_HOUR"},
      {QuestionSendView::objectionToMinute, "60", nullptr},
      {QuestionSendView::objectionToMinute, "61", "INPUT_FORMAT_ERROR_MINUTE"},
  };
  for (const auto& [objectionTo, text, objection] : cases) EXPECT_STREQ(objectionTo(text), objection) << text;
}

TEST_F(SupportTest, InvalidDateWarnsOnce) {
  open();
  go("ToForm");
  fill("About/Date", "261301");
  input().feedKeyDown(Key::Enter);
  input().feedKeyUp(Key::Enter);
  wait();
  go("OkButton");
  EXPECT_EQ(takeBoxText(), "");
}

TEST_F(SupportTest, FAQKeepsCategoryAfterReading) {
  open();
  go("Kind2");
  go("Item 1");
  EXPECT_EQ(textAt("Letter/Subject"), FAQScript::GET(4)->title);
  EXPECT_TRUE(FAQScript::GET(4)->description.starts_with(textAt("Line(Clone)") + "\n"));
  go("Return");
  EXPECT_EQ(textAt("Item 1"), FAQScript::GET(4)->title);
}

TEST_F(SupportTest, InquiryIsCheckedSentOnceAndAnswered) {
  open();
  go("ToForm");
  EXPECT_NE(press("AddPicture"), "");
  back();
  auto gallery = std::make_unique<DeviceWithGallery>();
  gallery->picture = (folder.path / "blot.png").string();
  writeFile(gallery->picture, encodePng(Bitmap(4, 4)));
  setDevice(std::move(gallery));
  go("ToList");
  EXPECT_TRUE(isShown("NotHaveQeustion"));
  go("ToForm");
  const QuestionSendView& form = *findFirst<QuestionSendView>();
  EXPECT_NE(press("Submit"), "");
  go("Agree");
  EXPECT_EQ(submit(), Lang::MSG("INPUT_FORMAT_ERROR_DATE"));
  fill("About/Date", "240305");
  fill("Hour", "4");
  fill("Minute", "7");
  EXPECT_EQ(submit(), Lang::MSG("INPUT_TEXT"));
  fill("Leaf/Subject", "<size=900>Help");
  fill("Leaf/Contents", "A blot");
  go("Leaf/Contents");
  back();  // takes the focus from the field
  EXPECT_EQ(submit(), Lang::MSG("SELECT_SORT_DESC"));
  form.Sort->setSelected(4);
  go("AddPicture");
  EXPECT_EQ(form.SelectImagePanel->childCount(), 1);
  EXPECT_EQ(submit(), Lang::MSG("QUESTION_COMPLETE"));
  EXPECT_EQ(form.SelectImagePanel->childCount(), 0);
  EXPECT_EQ(ask<CustomerContent>(1).run_time, "24-03-05 04:07:00");
  EXPECT_EQ(findFirst<QuestionListView>()->Inquiries->rowCount(), 1);
  EXPECT_FALSE(isShown("Item 0/State"));

  setWallClock([later = Date::utcNow() + std::chrono::minutes(2)] { return later; });
  wait();
  go("Item 0");
  EXPECT_EQ(textAt("Letter/Subject"), plainText("<size=900>Help"));
  EXPECT_TRUE(isShown("From"));
}

TEST_F(SupportTest, InquiryPagesLoadOnce) {
  open();
  for (int i = 0; i < 23; ++i) {
    ask<CustomerWrite>("Idea", "More hats", QuestionDefine::QuestionSort::Suggest, "", "", "",
                       std::vector<std::string>());
    takeBoxText();
  }
  wait();
  go("ToList");
  List& list = *findFirst<QuestionListView>()->Inquiries;
  for (const int rows : {20, 23, 23}) {
    list.setVertical(0);
    list.moved({0, 0});
    list.moved({0, 0});
    wait();
    EXPECT_EQ(list.rowCount(), rows);
  }
}

}  // namespace
