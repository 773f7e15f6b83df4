#include "battle/fx/mob_dialog.h"

#include <utility>

#include "battle/hud/bubble_talk_handler.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/assets/object_pool.h"
#include "data/tables/dialog_script.h"
#include "data/tables/stage_dec_group_string.h"
#include "engine/base/random.h"

using namespace engine;

REGISTER(MobDialog)

namespace {

constexpr float bubbleSeconds = 1.5f, bubbleHeight = 1.6f;

}  // namespace

void MobDialog::SetData(const TableRow<DialogScript>& row) {
  if (!row) return;
  term = float(row->term);
  rate = float(row->rate);
  texts.clear();
  for (const int id : row->dialogs)
    if (const TableRow<StageDecGroupString> line = StageDecGroupString::GET(id)) texts.push_back(line->dec);
}

void MobDialog::StartMobDialog() {
  cycle.stop();
  if (rate > 0) cycle = start(talkNowAndThen());
}

Sequence MobDialog::talkNowAndThen() {
  while (true) {
    co_await seconds(term);
    if (randomFloat(0, 100) < rate) Talk();
  }
}

void MobDialog::Talk() {
  if (texts.empty() || !activeAndEnabled() || object().get<StageUnitStatus>()->GetCurrentHP() < 1) return;
  SetOffBubble();
  bubble = GetBubble();
  if (!bubble) return;
  bubble->setActive(true);
  bubble->get<BubbleTalkHandler>()->StandOver(object(), bubbleHeight);
  bubble->get<BubbleTalkHandler>()->SetBubbleText(texts[std::size_t(randomInt(0, int(texts.size())))], false);
  after(bubbleSeconds, &MobDialog::SetOffBubble);
}

// Takes a speech bubble from the pool: hidden, and drawn above all older ones.
GameObject MobDialog::GetBubble() {
  pool = ObjectPool::Instance();
  const GameObject fresh = pool->doInstantiate(pool->loadingprefabs->getPrefab("talk_02"));
  if (!fresh) return nullptr;
  fresh->setActive(false);
  fresh->get<BubbleTalkHandler>()->InitBubble(false);
  return fresh;
}

void MobDialog::SetOffBubble() {
  cancel(&MobDialog::SetOffBubble);
  if (bubble && pool) pool->doDestroy(std::exchange(bubble, nullptr));
}
