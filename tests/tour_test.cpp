#include "tour/tour.h"

#include "core/deployment.h"
#include "engine/data/pack.h"
#include "game_test.h"
#include "server/local_server.h"

using namespace engine;

using TourTest = GameTest;

// From the first start to the lobby, into a battle and out of it, as a player goes; on the way nothing is to be
// complained of, neither in the log nor in what the pictures show.
TEST_F(TourTest, TheMainRoadIsOpen) {
  const Deployment before = deployment();
  packContent(folders().content / "packages", folder.path / "offered");
  const LocalServer server(LocalServer::everything(folder.path / "offered"), 0);
  deployment().patchServer = server.address();
  app.reset();
  app = std::make_unique<App>(AppOptions{.mode = RunMode::Offscreen});
  EXPECT_TRUE(playTour(*app, folder.path / "pictures"));
  EXPECT_EQ(log.all(), "");
  app.reset();  // its connections end before the server does
  deployment() = before;
}
