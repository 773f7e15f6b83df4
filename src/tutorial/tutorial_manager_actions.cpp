// The presses that a completed step makes for the player. If the step's view isn't open, nothing happens.
#include <functional>
#include <map>

#include "app/game_master.h"
#include "community/book/book_hero_info_view.h"
#include "community/book/book_view.h"
#include "community/ranking/smart_goggles.h"
#include "core/sound/sound_manager.h"
#include "data/tables/unit.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "heroes/combine/popup_combination.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero/hero_dress_panels.h"
#include "heroes/hero/hero_upgrade_panel.h"
#include "heroes/inventory/item_detail.h"
#include "heroes/inventory/item_view.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "heroes/lineup/hero_lineup_panel.h"
#include "heroes/lineup/lineup_view.h"
#include "lobby/main_board.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/drops/drop_item_popup_manager.h"
#include "modes/campaign/world/event_stage.h"
#include "modes/campaign/world/world_stage_info.h"
#include "modes/campaign/world/world_view.h"
#include "modes/war_island/hub/war_island_view.h"
#include "research/research_panel.h"
#include "research/research_view.h"
#include "rewards/result/result_ui_manager.h"
#include "tutorial/lessons/click_school_board.h"
#include "tutorial/lessons/click_school_popup_manager.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using SELECT = TutorialScript::SELECT;

namespace {

using Action = std::function<void()>;

constexpr int heroTab = 2, bannerTab = 4, etcTab = 5;  // tabs of the research view
constexpr int heroCombination = 5;

// Calls an operation on the first visible component of that type.
template <class Screen, class Operation, class... Arguments>
Action on(Operation operation, Arguments... arguments) {
  return [=] {
    if (const Ref<Screen> screen = findFirst<Screen>()) std::invoke(operation, *screen, arguments...);
  };
}

Action push(View view) {
  return [view] {
    if (const Ref<UIViewManager> views = UIViewManager::Instance()) views->PushView(view);
  };
}

// Opens a view in its initial state, which the next steps expect.
template <class Screen>
Action pushTidied(View view) {
  return [view] {
    if (const Ref<Screen> screen = findFirst<Screen>(SceneObject::Search::All)) screen->InitForTutorial();
    push(view)();
  };
}

void pressFirstLesson(ClickSchoolBoard& board) {
  if (const Ref<Button> entry = board.subMenuParent->getInChildren<Button>(SceneObject::Search::ActiveOnly))
    entry->press();
}

const std::map<SELECT, Action>& actions() {
  using enum TutorialScript::SELECT;
  static const std::map<SELECT, Action> all{
      {HERO, pushTidied<HeroBookView>(View::hero)},
      {BOOK, push(View::book)},
      {MOD, push(View::mod)},
      {MISSION, push(View::mission)},
      {ITEM, push(View::item)},
      {LEAGUE, push(View::league)},
      {WORLD, pushTidied<WorldView>(View::world)},
      {WARISLAND, push(View::WarIsland)},
      {RELAY_STATION, push(View::relayStation)},
      {RESEARCH, push(View::research)},
      {GOALS, on<MainBoard>(&MainBoard::OnClickClickSchoolButton)},
      {SMART_GOGGLE, [] { SmartGoggles::SHOW(); }},
      {SMART_GOGGLE_CLOSE, on<SmartGoggles>(&SmartGoggles::OnClickBack)},
      {SPLIT_COMBINE_OPEN, [] { PopupCombination::SHOW(); }},
      {SPLIT_COMBINE_CLOSE, on<PopupCombination>(&PopupCombination::Close)},
      {BACK, on<TopPanel>(&TopPanel::OnClickBackButton)},
      {STAMP_SUPERPASS_EFFECT, on<TopPanel>(&TopPanel::ShowStampEffect)},
      {DROP_ITEM_POPUP_CLOSE, DropItemPopupManager::hide},

      {WORLD_MAIN_STAGE, on<WorldView>(&WorldView::OnClickStage, 0)},
      {WORLD_MAIN_LINEUP, on<HeroLineupController>(&HeroLineupController::OnClickLineupButton)},
      {WORLD_MAIN_LINEUP_FORMATION, on<HeroLineupPanel>(&HeroLineupPanel::OnClickSelectFormation)},
      {WORLD_MAIN_LINEUP_CHAIN_ATTACK, on<LineupView>(&LineupView::OpenChainAttackSetting)},
      {WORLD_MAIN_LINEUP_WORLD_1_UPGRADE, on<WorldStageInfo>(&WorldStageInfo::OnClickUpgrade)},
      {WORLD_MAIN_LINEUP_WORLD_1_DOWNGRADE, on<WorldStageInfo>(&WorldStageInfo::OnClickDowngrade)},
      {WORLD_MAIN_LINEUP_WORLD_1_DROP_ITEM_POPUP_OPEN,
       on<HeroLineupController>(&HeroLineupController::OnClickDropInfo)},
      {WORLD_MAIN_LINEUP_DR_SPARK_WEEKLY_MISSION,
       on<WorldView>([](WorldView& map) { map.EventStages.at(0)->OnClick(); })},
      {WORLD_MAIN_EXPLORATION_HISTORY, on<WorldView>(&WorldView::OnClickExploration, int(Unit::RACE::HISTORY))},
      {WARISLAND_DEFENCE, on<WarIslandView>(&WarIslandView::OnClickDefence)},
      {WARISLAND_SUMMON, on<WarIslandView>(&WarIslandView::OnClickSummon)},
      {WARISLAND_CONQUEST, on<WarIslandView>(&WarIslandView::OnClickConquest)},

      {HERO_UPGRADE, on<HeroBookView>(&HeroBookView::OnClickMenuUpgrade)},
      {FIRST_MOD_SELECT, on<HeroBookView>(&HeroBookView::OnClickModSlot, 0)},
      {HERO_ABILITY, on<HeroBookView>(&HeroBookView::OnClickAbilityPanel)},
      {HERO_SKILL, on<HeroBookView>(&HeroBookView::OnClickSkillPanel, true)},
      {HERO_WORK, on<HeroBookView>(&HeroBookView::OnClickContentsPanel)},
      {HERO_CONTENTS_PANEL, on<HeroBookView>(&HeroBookView::OnClickContentsPanel)},
      {UPGRADE_SELECT_RANK, on<HeroUpgradePanel>(&HeroUpgradePanel::OnClickRankUp)},
      {UPGRADE_SELECT_TECH, on<HeroUpgradePanel>(&HeroUpgradePanel::OnClickTechUp)},
      {UPGRADE_SELECT_UPGRADE, on<HeroUpgradePanel>(&HeroUpgradePanel::OnClickApply)},
      {HERO_SPRAY, on<HeroBookView>(&HeroBookView::OnClickMenuSpray)},
      {HERO_SPRAY_CANCLE, on<HeroSprayPanel>(&HeroSprayPanel::OnClickCancel)},
      {HERO_SKIN, on<HeroBookView>(&HeroBookView::OnClickMenuSkin)},

      {RELAY_STATION_DROP_POPUP, DropItemPopupManager::SetBallSuperDropPopup},
      {RESEARCH_TAB, on<ResearchView>(&ResearchView::OnClickBottomButton, etcTab)},
      {RESEARCH_HERO, on<ResearchView>(&ResearchView::OnClickBottomButton, heroTab)},
      {RESEARCH_BANNER, on<ResearchView>(&ResearchView::OnClickBottomButton, bannerTab)},
      {RESEARCH_INFO, on<ResearchPanel>(&ResearchPanel::OnClickResearchInfo)},
      {RESEARCH_START, on<ResearchPanel>(&ResearchPanel::OnClickResearchStart)},
      {CLICK_SCHOOL_FIRST, on<ClickSchoolBoard>(pressFirstLesson)},
      {CLICK_SCHOOL_START, on<ClickSchoolPopupManager>(&ClickSchoolPopupManager::ClickStudyButton)},
      {CLICK_SCHOOL_END, on<ClickSchoolPopupManager>(&ClickSchoolPopupManager::ClickStudyButton)},
      {ITEM_SPLIT_COMBINE, on<PopupCombination>(&PopupCombination::OnClickDivisionButton, heroCombination)},
      {ITEM_FIRST, on<ItemView>(&ItemView::SelectFirstItemForTutorial)},
      {ITEM_ROUTE, on<ItemDetail>(&ItemDetail::OnClickObtainPath)},
      {ITEM_HERO, on<ItemDetail>(&ItemDetail::OnClickHero)},
      {BOOK_MYTH_FIRST_HERO, on<BookView>(&BookView::OnClickFaceForTutorial)},
      {BOOK_MYTH_FIRST_HERO_COMMENT_INFO,
       on<BookView>([](BookView& book) { book.HeroInfoView->OnClickCommentInfo(); })},
  };
  return all;
}

}  // namespace

void TutorialManager::doSelect(const TutorialScript& step) {
  if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->PlayUISound(SoundManager::button_touch);
  // These run only if their panel is open. Otherwise the scene wouldn't change, and nothing would end the pause.
  const auto startBattle = [this](HeroLineupController& panel) {
    isPause = true;
    panel.OnClickBattleButton();
  };
  const auto leaveResult = [this](ResultUIManager& result, void (ResultUIManager::*way)()) {
    isPause = true;
    (result.*way)();
    close(false);
  };
  switch (step.select) {
    case SELECT::VR_CLASS: return showTutorialVR();
    case SELECT::HERO_IMAGE_OPEN: return showHeroImage(step.next_Id);
    case SELECT::WORLD_NORMAL_BATTLE:
    case SELECT::LEAGUE_BATTLE_START: return on<HeroLineupController>(startBattle)();
    case SELECT::LEAGUE_BATTLE_START_GOLD_OK: isPause = true; return GameMaster::Instance()->SceneToLeague(true);
    case SELECT::BATTLE_RESULT_MAIN: return on<ResultUIManager>(leaveResult, &ResultUIManager::ReturnMain)();
    case SELECT::BATTLE_RESULT_EXIT: return on<ResultUIManager>(leaveResult, &ResultUIManager::Exit)();
    case SELECT::CLICK_SCHOOL_LEARNING:
      return on<ClickSchoolBoard>(&ClickSchoolBoard::SetSubMenuForTutorial, guideSort)();
    default:
      if (actions().contains(step.select)) actions().at(step.select)();
  }
}
