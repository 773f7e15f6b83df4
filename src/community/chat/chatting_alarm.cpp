#include "community/chat/chatting_alarm.h"

#include "engine/motion/animator.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(ChattingAlarm)

namespace {

constexpr float widest = 640;  // longer texts wrap to a second line
constexpr float frame = 64;    // width of the bell and the margins

}  // namespace

void ChattingAlarm::SetText(const std::string& text) {
  AlramText->setText(text);
  object().rectangle()->setWidth(std::min(AlramText->preferredWidth(), widest) + frame);
  object().get<Animator>()->play("on");
}
