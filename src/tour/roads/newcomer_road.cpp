// New player: the first start, the download, the first login and the first tutorial. Then the second start.
#include "tour/tour_script.h"
#include "tour/tutorial_driver.h"
#include "tutorial/tutorial_manager.h"

namespace {

// The step of the first tutorial at which beLedIn() tries both heroes. It has to follow the
// numbering of the tutorial: with another number the choice would go by without its picture.
constexpr int lastChoice = 108;

// Begins at the GameStart scene and not with arrive(), because there is no account yet.
// joinAsGuest() creates it.
void download(TourDriver& player) {
  player.openScene("GameStart").wait(0.4f);
  // The button is named after the language of this tour, so each supported language needs one
  // under Languages.
  player.go("Languages/" + player.language(), 0.1f).look("language");
  player.go("popupLang/Ok", 1).look("name").wait(3);
  player.look("download").go("Words/Begin", 0.6f).look("quiz");
  player.go("Left answer", 0.6f).go("Right answer", 0.6f).go("Left answer", 0.6f).go("Left answer", 0.6f).look("votes");
  player.go("Bookmarks/homeButton", 0.6f).look("hero");
  player.go("Pictures/After", 0.2f).go("Bookmarks/Tips", 0.6f).go("patchText/Yes").look("patching");
  // How long patching takes isn't known in advance, so this waits until the button appears.
  player.go("End/Stay", 3).untilShown("End/PatchAndStartButton", 0.2f).look("ready");
  player.go("End/PatchAndStartButton", 0.4f);
}

void joinAsGuest(TourDriver& player) {
  player.go("Use/Read", 0.8f).look("terms").go("Body/Close", 0.2f);
  player.go("ToggleUse", 0).go("ToggleInfo", 0.2f).look("agreement");
  player.go("Agree", 0.2f).look("account");
  player.go("JoinSelect/Body/Guest", 1.2f).look("guest").go("YesButton", 0.5f);
  // The account gets the driver's own nickname, the name under which other roads prepare the
  // player's account.
  player.type("inputCreateId", player.nickname()).look("nickname");
  player.go("CreateIdBtn", 0).untilLoading(0.5f).look("loading");
  player.throughLoading();
}

void beLedIn(TourDriver& player) {
  followTutorial(player.app(), [&](int step) {
    player.look("step-" + std::to_string(step));
    // Selects the right hero for the picture and then the left one again, so the tutorial goes on
    // with the left hero. The step is left only after this function has returned.
    if (step == lastChoice) player.go("RightHeroImage").look("chosen").go("LeftHeroImage");
  });
  player.wait(1).look("first-gifts");
  closeLoginPopups(player.app());
  player.look("lobby");
}

// Starts again: nothing has to be downloaded, and the login needs only a touch.
void comeBack(TourDriver& player) {
  player.restart()
      .wait(1)
      .look("second-start")
      .untilShown("TouchButton")
      .look("log-in")
      .go("TouchButton", 0)
      .throughLoading();
  // Fails if the end of the tutorial wasn't kept, as the player would then be led in a second
  // time.
  player.expect(!TutorialManager::Instance()->isPlayTutorial(), "the tutorial is over");
}

// Each part needs the one before: joining needs the patched client, the tutorial needs the login,
// and the second start needs a finished tutorial.
void play(TourDriver& player) {
  download(player);
  joinAsGuest(player);
  beLedIn(player);
  comeBack(player);
}

const TourScript road(TourScript::Start, "newcomer", play);

}  // namespace
