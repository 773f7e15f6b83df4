/*
 * Shows one research goal as a card and takes the player from its conditions to the finished
 * research. SetData comes first, as the other methods read the goal that it stores; UpdateData
 * then derives the conditions, the sort value and the visible button from the current player data.
 * A click on the information button opens the conditions and replaces it with a button that either
 * starts the research or tells where to get what is missing. After a successful start the card is
 * updated, an effect runs, and then the list's action is called. The cards share one static
 * reference to the card of the banner in use, so that equipping another banner can update both.
 */
#include "research/research_panel.h"

#include "community/book/book_view.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup_message.h"
#include "data/player/user_data.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/base/split.h"
#include "engine/ui/gauge.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/lobby_requests.h"
#include "lobby/ui_view_manager.h"
#include "lobby/user_banner.h"
#include "research/research_requests.h"
#include "rewards/banner_script.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(ResearchPanel)

namespace {

// Added to the goal's id for sorting: goals that can be started come first, then banners that have been won; other
// completed goals come last.
constexpr int readyOrder = -20'000'000, bannerOrder = -10'000'000, doneOrder = 1'000'000;
constexpr int secretGoal = 510;      // hidden until the player reaches its sync rate
constexpr float successTime = 2.2f;  // seconds

void show(Image& image, const Ref<Sprite>& sprite) {
  image.setSprite(sprite);
  image.object().setActive(true);
}

// Replaces plain red and green, which are too dark on this background.
std::string lightened(std::string text) {
  // The inner loop ends because neither light tag contains the dark tag that it replaces.
  for (const auto& [dark, light] : {std::pair{"<color=red>", "<color=#FF8A7A>"}, {"<color=green>", "<color=#9BDB52>"}})
    for (std::size_t at; (at = text.find(dark)) != text.npos;) text.replace(at, std::string_view(dark).size(), light);
  return text;
}

// Opens the hero book. From there the player returns to the current tab, whatever tab the screen was opened on.
void openBook(int hero, int skin) {
  UIViewManager::Instance()->SaveDataPushView("", View::book, BookView::BuildInitData(hero, true, skin));
}

// Starts the goal's tutorial. Waits for the end of a running one, which may have led the player to this research.
Sequence goOnWithTutorial(int step) {
  // Lets the success effect, which takes the same time, finish before looking at the tutorial's
  // state.
  co_await seconds(successTime);
  co_await until([] { return !TutorialManager::Instance()->isPlayTutorial(); });
  TutorialManager::Instance()->goTutorialIndex(step);
}

}  // namespace

void ResearchPanel::SetData(const TableRow<ResearchScript>& research_script, std::function<void()> list_update_action) {
  researchScript = research_script;
  listUpdateAction = std::move(list_update_action);
  showReward();
  UpdateData();
}

// Shows the reward. If its table doesn't have it, only the goal's name is shown.
void ResearchPanel::showReward() {
  const int reward = researchScript->Reward;
  // Hides all the reward pictures, which are siblings, so that one from an earlier goal doesn't
  // remain. The cases below turn on the one that fits.
  for (const auto& picture : RewardNone->parent()->children()) picture->setActive(false);
  Title->setText(researchScript->Name);
  switch (researchScript->Kind) {
    case ResearchScript::MOD:
      if (const TableRow<ModScript> mod = ModScript::GET(reward)) {
        Title->setText(mod->GetNameWithColor());
        show(*RewardMod, mod->GetImage());
      }
      break;
    case ResearchScript::ITEM:
      if (const TableRow<ItemScript> item = ItemScript::GET(reward)) {
        Title->setText(item->GetNameWithColor());
        show(*RewardItem, item->GetImage());
      }
      break;
    case ResearchScript::HERO:
      if (const TableRow<StageUnitScript> hero = StageUnitScript::GET(reward)) show(*RewardHero, hero->GetHeroImage(0));
      break;
    case ResearchScript::SKIN:
      if (const TableRow<SkinScript> skin = SkinScript::GET(reward)) {
        Title->setText(skin->GetNameWithColor());
        show(*RewardSkin, StageUnitScript::GET(skin->HeroID)->GetHeroImage(reward));
      }
      break;
    case ResearchScript::BANNER:
      if (const TableRow<BannerScript> banner = BannerScript::GET(reward)) {
        // A banner without a background gets an empty sprite and a disabled image. The object
        // itself stays active, because the icon is found beneath it and must remain visible.
        show(*RewardBanner, banner->b_i_p_id ? UserBanner::GET_ICON_BACKGROUND_IMAGE(banner->b_i_p_id) : Ref<Sprite>());
        RewardBanner->setEnabled(banner->b_i_p_id != 0);
        RewardBanner->object().find("Icon")->get<Image>()->setSprite(UserBanner::GET_ICON_IMAGE(reward));
      }
      break;
    case ResearchScript::ETC:
      (reward < 1 ? RewardNone : RewardBallSuper)->setActive(true);
      RewardBallSuper->find("Text")->get<Text>()->setText(UIDefine::TEXT_WITH_COUNT(Lang::MSG("BALL_SUPER"), reward));
      break;
  }
}

void ResearchPanel::UpdateData() {
  // Starts again from the id, so that repeated updates don't add up. Goal 12 gets -19,999,988 when
  // it can be started, 12 while conditions are unmet, -9,999,988 as a won banner and 1,000,012 as
  // another completed goal.
  SortValue = researchScript->ID;
  markImage->setActive(researchScript->isMeetCondition());
  Desc->setActive(false);
  Progress->object().parent()->setActive(!IsComplete());
  conditions = IsComplete() ? ResearchConditions() : conditionsOf(*researchScript);
  // Has to return before the next check: a completed goal has empty conditions, whose firstUnmet
  // is empty too, and it would be sorted and labelled as ready to start.
  if (IsComplete()) return showComplete();

  if (conditions.firstUnmet.empty()) SortValue += readyOrder;
  // Three of four conditions fill the bar to 0.75. A goal without conditions gets a full bar
  // instead of a division by zero.
  Progress->setFill(conditions.count > 0 ? float(conditions.met) / float(conditions.count) : 1);
  ProgressText->setText(conditions.firstUnmet.empty() ? Lang::MSG("RESEARCH_READY")
                                                      : format("{0} / {1}", conditions.met, conditions.count));
  InfoButton->get<Text>()->setText(Lang::MSG(conditions.firstUnmet.empty() ? "RESEARCH_GET" : "RESEARCH_INFO"));
  showButton(InfoButton);
}

void ResearchPanel::refresh() {
  // An active start or trace button means that the player has opened the conditions. This must be
  // read before UpdateData, which closes the description and brings back InfoButton.
  const bool isAsked = ResearchButton->active() || TraceButton->active();
  UpdateData();
  // Does nothing if the goal has been completed in the meantime.
  if (isAsked) OnClickResearchInfo();
}

void ResearchPanel::showComplete() {
  const bool isBanner = researchScript->Kind == ResearchScript::BANNER;
  const bool isInUse = isBanner && UserData::Instance()->Banner == researchScript->Reward;
  SortValue += isBanner ? bannerOrder : doneOrder;
  // Remembered for OnClickEquip, which must update this card when another banner takes its place.
  if (isInUse) linkedPanelForBanner = this;
  CompleteButton->find("Text")->get<Text>()->setText(Lang::MSG(isBanner ? "EQUIP_ON" : "RESEARCH_COMPLETE"));
  // The banner in use shows CompleteButton, with its text for an equipped banner, since there is
  // nothing left to equip.
  showButton(isBanner && !isInUse ? EquipButton : CompleteButton);
}

// The five buttons take turns: turning one on turns the other four off.
void ResearchPanel::showButton(const GameObject& button) {
  for (const GameObject& each : {InfoButton, ResearchButton, TraceButton, CompleteButton, EquipButton})
    each->setActive(each == button);
}

bool ResearchPanel::IsSync() const {
  // The sync rate matters for the secret goal alone; any other goal is listed at once.
  return researchScript->ID != secretGoal || UserData::GetSyncRate(UserData::Instance()->Exp) >= researchScript->Sync;
}

// ---- Buttons

void ResearchPanel::describe(const std::string& text) {
  DescText->setText(lightened(text));
  Desc->setActive(true);
}

// Uses the conditions of the last UpdateData, so text and button agree with the bar on the card.
// The count is checked rather than the text, which has a heading even without conditions.
void ResearchPanel::OnClickResearchInfo() {
  if (IsComplete()) return;
  describe(conditions.count > 0 ? conditions.text : Lang::MSG("RESEARCH_NO_CONDITION"));
  showButton(conditions.firstUnmet.empty() ? ResearchButton : TraceButton);
}

// Mods, items and banners are described in the same box as the conditions, while heroes and skins
// open the book. The button at the bottom stays as it is.
void ResearchPanel::OnClickReward() {
  const int reward = researchScript->Reward;
  switch (researchScript->Kind) {
    case ResearchScript::MOD: return describe(ModScript::GET(reward)->GetBuffStrings());
    case ResearchScript::ITEM: return describe(ItemScript::GET(reward)->GetAbilityText(false));
    case ResearchScript::HERO: return openBook(reward, 0);
    case ResearchScript::SKIN: return openBook(SkinScript::GET(reward)->HeroID, reward);
    case ResearchScript::BANNER: return setBannerDesc();
    case ResearchScript::ETC: return;
  }
}

// The fourth part of the reply's banner is the figure or date that the banner shows about the player.
void ResearchPanel::setBannerDesc() {
  const TableRow<BannerScript> banner = BannerScript::GET(researchScript->Reward);
  BannerIdInfo::Request(
      banner->ID, whileAlive([this, banner](const BannerIdInfo& reply) {
        const auto parts = split(reply.banner, ';');
        // A reply such as "a;b;c;120" has its figure at index 3. With fewer parts the card is left
        // unchanged.
        if (!reply.IsSucceed() || parts.size() < 4) return;
        describe(format("[{0}]\n{1}\n<color=#{2}>{3}</color>", Lang::MSG("BANNER_INFO"), banner->info_desc,
                        banner->Info == BannerScript::SYNC ? "B85FF1FF" : "FF8000FF",
                        banner->ConvertInfo(std::string(parts[3]))));
      }));
}

void ResearchPanel::OnClickEquip() {
  BannerChange::Request(researchScript->Reward, whileAlive([this](const BannerChange& reply) {
                          if (!reply.IsSucceed()) return;
                          // The card of the previous banner comes first, so that it can offer
                          // EquipButton again. The other way round, this card's update would
                          // already have put itself into linkedPanelForBanner, and the previous
                          // card would keep its old state. Both updates rely on UserData naming
                          // the new banner by now.
                          if (linkedPanelForBanner) linkedPanelForBanner->UpdateData();
                          UpdateData();
                        }));
}

void ResearchPanel::OnClickResearchTrace() {
  // TraceButton is shown when a condition is unmet, so firstUnmet holds a key here.
  const ResearchTrace trace = whereToGet(*researchScript, conditions.firstUnmet);
  PopupMessage::MSG({}, trace.title, lightened(trace.text));
}

void ResearchPanel::OnClickResearchStart() {
  // An empty refusal means that the research may start; otherwise its text is shown and no request
  // is sent.
  if (const std::string refusal = researchScript->refusal(); !refusal.empty()) {
    PopupMessage::MSG_WARNING({}, refusal);
    return;
  }
  ResearchReward::Request(researchScript->ID, whileAlive([this](const ResearchReward& reply) {
                            // After a failure the card is worked out again from the current data,
                            // with the opened conditions still open.
                            if (!reply.IsSucceed()) return refresh();
                            UpdateData();
                            start(ShowResearchSucceed());
                            // A TutorialID of 0 means that no tutorial follows.
                            if (const int step = researchScript->TutorialID)
                              TutorialManager::Instance()->start(goOnWithTutorial(step));
                          }));
}

Sequence ResearchPanel::ShowResearchSucceed() {
  // Clicks are ignored for as long as the effect runs.
  IgnoreClicks::ON(*this, successTime);
  ResearchEffect->setActive(true);
  SoundManager::instance()->PlayUISound(SoundManager::research_item);
  co_await seconds(successTime);
  ResearchEffect->setActive(false);
  // Comes last, so that the list isn't updated while the effect is still visible on the card.
  listUpdateAction();
}

// Hides the effect if the card is disabled while it runs, so that it isn't still there when the
// card appears again.
void ResearchPanel::onDisabled() {
  if (ResearchEffect) ResearchEffect->setActive(false);
}
