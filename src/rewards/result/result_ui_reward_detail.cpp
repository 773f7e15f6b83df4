// The pages that explain a reward.
#include "rewards/result/result_ui_reward_detail.h"
#include "core/tables/written.h"

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "lobby/main_views.h"
#include "rewards/resource_cell.h"
#include "rewards/result/result_ui_data.h"

using namespace engine;

REGISTER(ResultUIRewardDetail)

namespace {

using Reward = ResultUIManager::Reward;
using Thing = RecordTypes::Kind;

struct Shortcut {
  View view;
  const char *icon, *label;
};
constexpr Shortcut shortcuts[] = {{View::main, "etc/icon_goggle", "GOGGLE"},
                                  {View::hero, "etc/icon_hero", "HERO"},
                                  {View::relayStation, "etc/icon_relaystation", "RELAY_STATION"}};

// Returns the kind and id of the reward; nullopt for rewards that are shown by a sign.
std::optional<std::pair<Thing, int>> thingOf(Reward reward, const ResultUIData& record) {
  switch (reward) {
    case Reward::Gold: return {{Thing::Gold, 0}};
    case Reward::Ball: return {{Thing::Ball, 0}};
    case Reward::Spray: return {{Thing::Spray, record.spray_id}};
    case Reward::Item: return {{Thing::Item, record.item_id}};
    case Reward::Mod: return {{Thing::Mod, record.mod_id}};
    default: return std::nullopt;
  }
}

}  // namespace

void ResultUIRewardDetail::onCreated() {
  for (int place = 1; const Label& caption : DetailRankingText)
    caption->setText(format(Lang::MSG("LEAGUE_RANK"), place++));
}

ResultUIManager& ResultUIRewardDetail::screen() const { return *object().getInParents<ResultUIManager>(); }

void ResultUIRewardDetail::InitData(Heroes heroes, ResultUIManager::Record record) {
  heroDatas = std::move(heroes);
  resultUiData = std::move(record);
}

void ResultUIRewardDetail::ShowDetail(Reward reward, const ResultUIManager::Record& record) {
  resultUiData = record;
  hidePages();
  SetDetailIcon(reward);
  const UserData& user = *UserData::Instance();
  switch (reward) {
    case Reward::Sync:
      explain(format(Lang::MSG("RESULT_DETAIL_SYNC"), written(user.Exp), written(user.GetNextSyncExp())));
      return offerShortcut(View::main);
    case Reward::Gold: explain(Lang::MSG("RESULT_DETAIL_GOLD")); return offerShortcut(View::hero);
    case Reward::Ball: explain(Lang::MSG("RESULT_DETAIL_BALL")); return offerShortcut(View::relayStation);
    case Reward::Spray: explain(Lang::MSG("RESULT_DETAIL_SPRAY")); return offerShortcut(View::hero);
    case Reward::Item: return showItem(record->item_id);
    case Reward::Mod: return showMod(record->mod_id);
    case Reward::Point: return showScores();
    case Reward::BoxPoint: return explain(Lang::MSG("RESULT_DETAIL_BOX"));
    case Reward::Rank: return showLeague();
    default: return;
  }
}

// Explains a reward of a defence: lists the mods of one rank, and treats other rewards as those of the last round.
void ResultUIRewardDetail::ShowDetail(Reward reward, const ResultUIManager::Records& rounds) {
  if (reward < Reward::ModNormal)
    return ShowDetail(reward,
                      rounds.empty() ? ResultUIManager::Record(std::make_shared<ResultUIData>()) : rounds.back());

  modList.clear();
  for (const ResultUIManager::Record& round : rounds)
    if (const TableRow<ModScript> mod = ModScript::GET(round->mod_id))
      if (mod->Rank == int(reward) - int(Reward::ModNormal)) modList.push_back(mod->ID);
  hidePages();
  IconPanel->setActive(false);
  ModListPanel->setActive(true);
  ModIndex = 0;
  if (!modList.empty()) showModList();
}

void ResultUIRewardDetail::hidePages() {
  for (const GameObject& page :
       {DetailPanel1, ItemDetailPanel, RankingDetailPanel, ModListPanel, ModDetailPanel, EquipPanel, GoViewButton})
    page->setActive(false);
}

void ResultUIRewardDetail::SetDetailIcon(Reward reward) {
  const auto thing = thingOf(reward, *resultUiData);
  IconPanel->setActive(true);
  DetailIcon->object().setActive(thing.has_value());
  DetailIconText->object().setActive(thing.has_value());
  DetailSign->object().setActive(!thing);
  if (thing) return DetailIconText->setText(DetailIcon->SetData(thing->first, thing->second));

  DetailSign->setSprite(reward == Reward::Sync       ? SyncSprite
                        : reward == Reward::BoxPoint ? BoxPointSprite
                        : reward == Reward::Rank     ? RankSprite
                                                     : ScoreSprite);
  DetailSignText->setText(reward == Reward::Sync ? UserData::Instance()->GetSync() : "");
}

void ResultUIRewardDetail::explain(const std::string& text) {
  DetailPanel1->setActive(true);
  DetailDesc1->setText(text);
}

void ResultUIRewardDetail::offerShortcut(View view) {
  const Shortcut& way = *std::ranges::find(shortcuts, view, &Shortcut::view);
  shortcut = view;
  GoViewButton->setActive(true);
  GoViewButtonImage->setSprite(Resources::Load<Sprite>(way.icon));
  GoViewButtonText->setText(Lang::MSG(way.label));
}

void ResultUIRewardDetail::OnClickShortcut() {
  screen().goToLobby(shortcut, shortcut == View::main ? MainViews::BuildInitData(true, "", 0) : "");
}

// ---- Items and mods

void ResultUIRewardDetail::showItem(int id) {
  if (IsEquipItem(id)) return InitEquipPanel(Reward::Item, id, 0);
  ItemDetailPanel->setActive(true);
  ItemDetailDesc1->setText(effectsOfResource(Thing::Item, id));
  ItemDetailDesc2->setText(Lang::MSG("RESULT_DETAIL_ITEM"));
  showWearers(id);
  offerShortcut(View::hero);
}

void ResultUIRewardDetail::showWearers(int itemId) {
  while (FaceGroup->childCount() > 1) destroy(FaceGroup->child(1));
  const TableRow<ItemScript> item = ItemScript::GET(itemId);
  const TableRow<ItemKindScript> kind = item ? ItemKindScript::GET(item->KindID) : nullptr;
  for (const int id : kind ? kind->LinkedHeroes : std::vector<int>()) {
    const SharedRef<HeroData> hero = HeroData::GET(id);
    if (!hero || !hero->IsOwn) continue;
    const GameObject face = copy(FacePrototype, FaceGroup);
    face->getInChildren<Image>()->setSprite(HeroFace::GET_FACE_SPRITE(hero->UNIT_SCRIPT->prefab));
    face->setActive(true);
  }
  FaceGroup->setActive(FaceGroup->childCount() > 1);
  NoHero->setActive(!FaceGroup->active());
}

void ResultUIRewardDetail::showMod(int id) {
  if (IsEquipMod(id)) return InitEquipPanel(Reward::Mod, 0, id);
  ItemDetailPanel->setActive(true);
  ItemDetailDesc1->setText(effectsOfResource(Thing::Mod, id));
  ItemDetailDesc2->setText(Lang::MSG("RESULT_DETAIL_MOD"));
  FaceGroup->setActive(false);
  NoHero->setActive(false);
  offerShortcut(View::hero);
}

void ResultUIRewardDetail::showModList() {
  const int id = modList[ModIndex];
  const bool isUpgrade = IsEquipMod(id);
  ModDetailPanel->setActive(!isUpgrade);
  GoViewButton->setActive(false);
  if (isUpgrade) {
    SetEquipPanel(Reward::Mod, 0, id);
  } else {
    DisableSelectHero();
    ModListName->setText(ModListIcon->SetData(Thing::Mod, id));
    ModListDesc->setText(effectsOfResource(Thing::Mod, id));
    offerShortcut(View::hero);
  }
  Text& desc = isUpgrade ? *EquipDetailDesc : *ModListDesc;
  const std::string position = format("\n({0}/{1})", int(ModIndex) + 1, int(modList.size()));
  desc.setText(desc.text() + ZQColor::SetColorHtml(ZQColor::NORMAL_DARK, position));
}

void ResultUIRewardDetail::OnClickNext() {
  if (ModIndex + 1 >= modList.size()) return;
  ++ModIndex;
  showModList();
}

void ResultUIRewardDetail::OnClickPrev() {
  if (ModIndex == 0) return;
  --ModIndex;
  showModList();
}

// ---- Rankings

void ResultUIRewardDetail::showTopFive(const std::vector<TopRanking>& top,
                                       std::string (ResultUIData::*points)(int) const) {
  RankingDetailPanel->setActive(true);
  for (std::size_t i = 0; i < DetailNames.size(); ++i) {
    DetailNames[i]->setText(i < top.size() ? top[i].nickname : "");
    DetailPoints[i]->setText((*resultUiData.*points)(int(i) + 1));
  }
}

void ResultUIRewardDetail::showScores() {
  showTopFive(resultUiData->top_point_ranking_list, &ResultUIData::GetTopRankingPointString);
  std::string points = resultUiData->GetPointString();
  std::ranges::replace(points, '\n', ' ');  // the text has a line break for the reward's slot
  MyPointText->setText(points);
  MyTopPointText->object().setActive(true);
  MyTopPointText->setText(resultUiData->GetMyRankingString());
}

void ResultUIRewardDetail::showLeague() {
  showTopFive(resultUiData->top_league_ranking_list, &ResultUIData::GetLeagueTopRankingString);
  MyPointText->setText(resultUiData->GetMyLeagueRankingString());
  MyTopPointText->object().setActive(false);
}
