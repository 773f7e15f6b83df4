#include "tutorial/talk_event.h"

#include "battle/setup/story/event_scene_handler.h"
#include "core/object_pool.h"
#include "engine/base/format.h"
#include "engine/base/utf16.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(TalkEvent)

namespace {

// Seconds.
constexpr float LEAD_TIME = 1.1f;
constexpr float LETTER_TIME = 0.02f;
constexpr float READING_TIME = 2;

constexpr Color GRAY{0.25f, 0.25f, 0.25f};
constexpr const char* FRAMES[] = {"{0}", "\"{0}\"", "({0})", "[{0}]"};  // by DESCRIPTION_TYPE

void showSpeaker(Image& portrait, Text& nameText, const std::string& character, bool listens, const std::string& name) {
  const bool hasPortrait = character != "0" && character != "1" && character != "2";
  portrait.setSprite(hasPortrait ? ObjectPool::Instance()->loadingprefabs->getSprite("hero/" + character) : nullptr);
  portrait.setColor(listens ? GRAY : Color{});
  nameText.setText(name);
  nameText.object().setActive(character != "0" && !listens && !name.empty() && name != "0");
}

}  // namespace

void TalkEvent::StartTalk(const std::string& left, const std::string& right, int leftDim, int rightDim,
                          const std::string& leftName, const std::string& rightName, DESCRIPTION_TYPE type,
                          const std::string& description) {
  object().setActive(true);
  showSpeaker(*image_left, *leftNameTxt, left, leftDim != 0, leftName);
  showSpeaker(*image_right, *rightNameTxt, right, rightDim != 0, rightName);
  ChatTxt->setText(format(FRAMES[type], description));
  line_.stop();
  line_ = start(SetTextPrompt(utf16Length(description)));
}

Sequence TalkEvent::SetTextPrompt(std::size_t letters) {
  typing_ = true;
  co_await seconds(LEAD_TIME + LETTER_TIME * float(letters));
  typing_ = false;
  if (kind != EVENT_SCENE) co_return;

  co_await seconds(READING_TIME);
  const Ref<EventSceneHandler> story = object().getInParents<EventSceneHandler>();
  if (story->getNextDescriptionKind() == StageEventScript::DESCRIPTION_KIND::FADE_OUT && !story->isExistNextEvent())
    story->Done();
  else
    story->PlayNextEvent();
}

void TalkEvent::clear() {
  showSpeaker(*image_left, *leftNameTxt, "0", false, "");
  showSpeaker(*image_right, *rightNameTxt, "0", false, "");
}

Sequence TalkEvent::Deactive() {
  object().setActive(false);
  co_return;
}
