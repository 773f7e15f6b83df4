#include "modes/war_island/defence/defence_buff_card_select.h"

#include <algorithm>

#include "battle/hud/hp_bar.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/assets/object_pool.h"
#include "core/tables/lang.h"
#include "core/ui/fade.h"
#include "core/ui/popup_message.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/records/record_manager.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "modes/war_island/defence/defence_manager.h"

using namespace engine;

REGISTER(DefenceBuffCard)
REGISTER(DefenceBuffCardSelect)

namespace {

constexpr int noneIndex = DefenceManager::BUFF_NONE_INDEX;
constexpr float grey = 0.5f, lockedGrey = 0.75f;
constexpr Vec3 hpBarPlace{0, 135, 0}, hpBarScale{0.8f, 1, 1};
// Durations in seconds.
constexpr float exitTime = 1.5f;
constexpr float randomChoiceDelay = 2;

DefenceManager& run() { return *DefenceManager::Instance(); }

// A change from black to white takes one second.
Sequence shade(Ref<Image> image, float from, float to) {
  return over(std::abs(to - from), [=](float share) {
    const float level = lerp(from, to, share);
    image->setColor({level, level, level, image->color().a});
  });
}

}  // namespace

// ---- Card

void DefenceBuffCard::write(const std::string& title, const std::string& point, const std::string& desc) const {
  SelectTitle->setText(title);
  SelectPoint->setText(point);
  SelectDesc->setText(desc);
}

bool DefenceBuffCard::isAffordable() const { return buff && run().buffPoint >= buff->point; }

void DefenceBuffCard::setBuff(TableRow<DefenceBuffScript> card) {
  buff = std::move(card);
  if (!buff) return clear();
  Lock->setActive(!isAffordable());
  const std::string price = format("({0}P)", buff->point);
  write(buff->name, isAffordable() ? price : ZQColor::SetColorHtml(ZQColor::RED, price), buff->desc);
}

void DefenceBuffCard::setNoneBuff() {
  setBuff(DefenceBuffScript::GET(0));
  SelectPoint->setText(ZQColor::SetColorHtml(ZQColor::GREEN, format("({0}P)", run().buffPoint)));
}

void DefenceBuffCard::setLoading() {
  write(ZQColor::SetColorHtml(ZQColor::YELLOW, Lang::MSG("DEFENCE_BUFF_SELECT_LOADING")), "", SelectDesc->text());
}

void DefenceBuffCard::clear() {
  write("", "", "");
  Lock->setActive(false);
  setHeroFace("", 0, 0);
}

void DefenceBuffCard::setHeroFace(const std::string& face, int curHp, int baseHp) {
  if (!hpBar) {
    hpBar = copy(ObjectPool::Instance()->loadingprefabs->getPrefab("HPBar"), object())->get<HPBar>();
    hpBar->object().setLocalPosition(hpBarPlace);
    hpBar->object().setLocalScale(hpBarScale);
  }
  SelectHeroFace->object().setActive(!face.empty());
  hpBar->object().setActive(!face.empty());
  if (face.empty()) return;
  SelectHeroFace->setSprite(HeroFace::GET_FACE_SPRITE(face));
  hpBar->UpdateHP(float(curHp), float(baseHp));
}

void DefenceBuffCard::buttonEnabled(bool isOn) const { Take->setInteractable(isOn); }

void DefenceBuffCard::OnBuff() {
  for (const Ref<Image>& image : {backGroundHexagon, backGroundBuff})
    start(isAffordable() ? fadeIn(image) : shade(image, grey, lockedGrey));
}

Sequence DefenceBuffCard::fadeIn(Ref<Image> image) { return shade(image, grey, 1); }
Sequence DefenceBuffCard::fadeOut(Ref<Image> image) { return shade(image, 1, grey); }

// ---- Panel

void DefenceBuffCardSelect::onCreated() { run().warDefenceBuffSelect = this; }

void DefenceBuffCardSelect::onEnabled() {
  animator->rebind();
  isShow = true;
  init();
  Loading->alpha = 1;
  Loading->object().setActive(true);

  RecordManager& records = *RecordManager::Instance();
  if (records.GetPlayEvent(RecordTypes::DEFENCE_BUFF_SELECT) != 0) return;
  DefenceManager::StageEvent(StageEventScript::DEFENCE_KIND::BUFF_SELECT_START, 0);
  records.PlayEvent(RecordTypes::DEFENCE_BUFF_SELECT, 1);
}

void DefenceBuffCardSelect::init() {
  BuffList.at(noneIndex)->setNoneBuff();
  const bool hasSomebodyFallen(DefenceManager::useBuffTarget(DefenceBuffScript::LAST_DEATH, {}));
  for (int sort = 0; sort < noneIndex; ++sort) {
    const TableRow<DefenceBuffScript> card = DefenceBuffScript::GET_SORT_RANDOM(sort, hasSomebodyFallen);
    const GameObject target = card ? DefenceManager::getBuffTarget(*card) : nullptr;
    BuffList[std::size_t(sort)]->setBuff(card);
    run().setBuffTarget(sort, target);
    selectBuffTargetHeroFace(sort, target);
  }

  const auto isAffordable = [](const Ref<DefenceBuffCard>& card) { return card->isAffordable(); };
  const bool hasChoice = std::any_of(BuffList.begin(), BuffList.begin() + noneIndex, isAffordable);
  Title->setText(format(Lang::MSG(run().isHeldForGood() ? "CONQUEST_CONTROL_HELD"
                                  : hasChoice           ? "DEFENCE_ROUND_HELD"
                                                        : "DEFENCE_ROUND_HELD_POOR"),
                        run().round));
}

void DefenceBuffCardSelect::selectBuffTargetHeroFace(int index, const GameObject& hero) const {
  DefenceBuffCard& card = *BuffList.at(std::size_t(index));
  if (!hero) return card.setHeroFace("", 0, 0);
  const StageUnitStatus& status = *hero->get<StageUnitStatus>();
  card.setHeroFace(status.herodata->GetFace(), status.GetCurrentHP(), status.GetBaseHP());
}

void DefenceBuffCardSelect::monsterLoadingComplete() {
  if (!isShow) return;
  start(fadeoutLoadingText());
  for (const Ref<DefenceBuffCard>& card : BuffList) {
    card->object().setActive(true);
    card->Select->setActive(false);
    card->buttonEnabled(card->isAffordable());
    card->OnBuff();
  }
  AbortButton->setActive(true);
  animator->rebind();
  animator->play("BuffCardSelectShow");
}

Sequence DefenceBuffCardSelect::fadeoutLoadingText() const {
  co_await fadeTo(Loading, 0, 1);
  Loading->alpha = 1;
  Loading->object().setActive(false);
}

void DefenceBuffCardSelect::ClickCard(int index) {
  SelectCard(index);
  StopSelectRandomCard();
}

void DefenceBuffCardSelect::ClickNext() {
  if (run().selectedIndex != -1) SelectCard(run().selectedIndex);
}

void DefenceBuffCardSelect::SelectCard(int index) const {
  if (!run().isMonsterLoadingComplete) return;
  BuffList.at(std::size_t(index))->Select->setActive(true);
  run().selectCard(index);
}

void DefenceBuffCardSelect::StartSelectRandomCard() {
  StopSelectRandomCard();
  coSelectRandomCard = start(SelectRandomCard());
}

Sequence DefenceBuffCardSelect::SelectRandomCard() const {
  co_await seconds(randomChoiceDelay);
  std::vector<int> places{noneIndex};
  for (int i = 0; i < noneIndex; ++i)
    if (BuffList[std::size_t(i)]->isAffordable()) places.push_back(i);
  SelectCard(places[std::size_t(randomInt(0, int(places.size())))]);
}

void DefenceBuffCardSelect::OnClickAbort() {
  StopSelectRandomCard();
  PopupMessage::QUESTION({}, "", format(Lang::MSG("DEFENCE_ABORT_QUESTION"), run().round), "", true,
                         whileAlive([] { run().defenceAbort(); }));
}

void DefenceBuffCardSelect::disable() {
  if (!isShow || isPending(&DefenceBuffCardSelect::deactive)) return;
  for (const Ref<DefenceBuffCard>& card : BuffList) {
    card->buttonEnabled(false);
    card->clear();
  }
  AbortButton->setActive(false);
  animator->play("BuffCardSelectExit");
  after(exitTime, &DefenceBuffCardSelect::deactive);
}

void DefenceBuffCardSelect::deactive() {
  isShow = false;
  for (const Ref<DefenceBuffCard>& card : BuffList) card->object().setActive(false);
  AbortButton->setActive(false);
  object().setActive(false);
}
