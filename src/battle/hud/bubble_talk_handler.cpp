#include "battle/hud/bubble_talk_handler.h"

#include "battle/setup/loading/factory_manager.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(BubbleTalkHandler)

void BubbleTalkHandler::InitBubble(bool isEventScene) {
  bubbleText->setFontSize(isEventScene ? 13 : 15);
  object().setParent(FactoryManager::Instance()->ResourceManager->BubbleUI, Keep::World);
  object().setLocalScale(Vec3(1));
}

void BubbleTalkHandler::SetBubbleText(const std::string& speech, bool) { bubbleText->setText(speech); }
