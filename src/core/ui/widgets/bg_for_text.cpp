#include "core/ui/widgets/bg_for_text.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(BGforText)

namespace {

Vec2 towards(BGforText::direction direction) {
  switch (direction) {
    case BGforText::direction::up: return {0, 1};
    case BGforText::direction::down: return {0, -1};
    case BGforText::direction::right: return {1, 0};
    case BGforText::direction::left: return {-1, 0};
  }
  return Vec2(0);
}

}  // namespace

void BGforText::SetText(const std::string& text) {
  const Vec2 offset = towards(_direction) * _padding;
  Rectangle& textArea = _text->rectangle();
  _text->setText(text);
  textArea.setWidth(_width);
  textArea.followContent(false, true);
  object().rectangle()->setSize(Vec2(_width, textArea.height()) + glm::abs(offset));
  textArea.setAnchoredPosition(offset);
}
