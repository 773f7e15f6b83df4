#include "rewards/history/record_view.h"
#include "core/base/setting_manager.h"
#include "data/player/add_resource_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player_test.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/inspect.h"
#include "engine/ui/press.h"

using namespace engine;

namespace {

using From = RecordTypes::Place;

struct RecordViewTest : PlayerTest {
  void addEntry(From place, const AddResourceData& reward) { records.ItemGet(place, reward, "3,66"); }

  // Returns the visible rows from the top: each one's title, then what was received.
  std::vector<std::vector<std::string>> rows() {
    std::vector<std::vector<std::string>> all;
    for (const Ref<Record>& row : findAll<Record>()) {
      if (!row->object().activeInTree()) continue;
      std::vector<std::string>& texts = all.emplace_back(1, row->Title->text());
      for (int i = 1; i < row->ResourcesGroup->childCount(); ++i)
        texts.push_back(row->ResourcesGroup->child(i)->getInChildren<Text>(SceneObject::Search::ActiveOnly)->text());
    }
    return all;
  }
};

}  // namespace

TEST_F(RecordViewTest, PlacesHaveDescriptions) {
  UIDataManager::Instance()->Init();
  struct {
    From place;
    const char *data, *told;
  } const cases[] = {{From::World, "3,66", "66% won back"},
                     {From::Defence, "21,27", "First round 21, last round 27"},
                     {From::Attendance, "12", "Day 12"},
                     {From::Attendance, "0", "The Super Pass doubles each gift"},
                     {From::Mission, "1,3", "A Story Regained"},
                     {From::Mission, "1,2", "Turning Pages"},
                     {From::Mission, "1,999", "?"},
                     {From::ToChips, "Spray", "Scrapped: Spray"},
                     {From::ToChips, "item", "Scrapped: Item"},
                     {From::Exploration, "1,1", "1 h on the History shelf"},
                     {From::Exploration, "1,2", "8 h on the History shelf"},
                     {From::Package, "super_pass", "Super Pass"},
                     {From::Summon, "", "Against ?"}};
  for (const auto& [place, data, told] : cases) EXPECT_EQ(Record::GET_PLACE_DESC(place, data), told);
  EXPECT_EQ(Record::GET_PLACE_TITLE(From::World, "3,66"), "[Margin Road]");
  for (int place = 0; place <= 33; ++place) EXPECT_TRUE(Record::GET_PLACE_SPRITE(From(place))) << place;
  EXPECT_FALSE(Record::GET_PLACE_SPRITE(From::None));
}

TEST_F(RecordViewTest, NewestRecordsComeFirst) {
  UIDataManager::Instance()->Init();
  records.loginComplete();
  addEntry(From::World, AddResourceData().AddGold(1200).AddChip(2).AddBall(3).AddBallSuper(4).AddHero(1));
  addEntry(From::League, AddResourceData().AddHero(1));
  addContentFolders();
  const GameObject canvas = create("Interface");
  canvas->add<Canvas>();
  const GameObject view = copy(Resources::Load<SceneObject>("RecordView"), canvas);
  app->runFor(0.3f);
  EXPECT_EQ(rows(), (std::vector<std::vector<std::string>>{{"[League]",
                                                            "Maren x\u00A0"
                                                            "1"},
                                                           {"[Margin Road]",
                                                            "Gold x\u00A0"
                                                            "1,200",
                                                            "Chips x\u00A0"
                                                            "2",
                                                            "Paper balls x\u00A0"
                                                            "3"}}));

  addEntry(From::Ball, AddResourceData().AddGold(5));
  app->runFor(0.3f);
  EXPECT_EQ(rows().size(), 2u) << "the list stays while it is read";
  view->setActive(false);
  view->setActive(true);
  app->runFor(0.3f);
  ASSERT_EQ(rows().size(), 3u);
  EXPECT_EQ(rows()[0], (std::vector<std::string>{"[Paper Balls]",
                                                 "Gold x\u00A0"
                                                 "5"}));
  EXPECT_EQ(rows()[1].size(), 2u) << "nothing is left of what the row showed before";
}

TEST_F(RecordViewTest, PlacesFitInAllLanguages) {
  addContentFolders();
  ASSERT_TRUE(loadScene("Records"));
  for (std::size_t i = 0; i < Lang::langValues.size(); ++i) {
    EXPECT_EQ(press("Next language"), "");
    for (int row = 5; row < 34; row += 6) {
      app->runFor(0.2f);
      findAll<List>().at(0)->show(row);
      app->runFor(0.1f);
      EXPECT_EQ(faultsInSight(), std::vector<std::string>())
          << SettingManager::Instance()->getLocalString() << ", " << row;
    }
  }
  EXPECT_EQ(log.all(), "");
}
