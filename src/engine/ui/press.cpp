#include "engine/ui/press.h"

#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text_input.h"

namespace engine {

namespace {

// Shares of an element's width and height at which `reach` looks for a point that isn't covered: first the middle.
constexpr float shares[] = {0.5f, 0.25f, 0.75f, 0.05f, 0.95f};

Ref<SceneObject> locate(std::string_view path) {
  if (const Ref<SceneObject> found = findPath(path); found && found->activeInTree()) return found;
  const std::size_t slash = std::min(path.find('/'), path.size());
  const std::string_view first = path.substr(0, slash), rest = path.substr(std::min(slash + 1, path.size()));
  for (const Ref<SceneObject>& root : sceneRoots()) {
    SceneObject* found = nullptr;
    root->visit(SceneObject::Search::ActiveOnly, [&](const SceneObject& o) {
      if (o.name == first) found = o.find(rest).get();
      return found != nullptr;
    });
    if (found) return found;
  }
  return findPath(path);
}

// Moves the pointer to a visible point of the object. Returns the reason if that is impossible, else an empty text.
std::string reach(const SceneObject& object) {
  const std::string name = object.path();
  if (!object.activeInTree()) return name + " is hidden";
  if (!object.rectangle()) return name + " is no part of the interface";
  const Rect area = object.rectangle()->area();
  Ref<SceneObject> cover;
  for (const float y : shares)
    for (const float x : shares) {
      const Vec2 point(object.toWorld({area.x + x * area.width, area.y + y * area.height, 0}));
      const Vec2 edge = canvasSize() / 2.f;
      if (std::abs(point.x) >= edge.x || std::abs(point.y) >= edge.y) continue;
      const Ref<SceneObject> there = elementAt(point);
      if (there && there->isWithin(object)) {
        pointer().moveTo(point);
        return "";
      }
      if (!cover) cover = there;
    }
  return name + (cover ? " is covered by " + cover->path() : " is out of reach");
}

std::string reach(std::string_view path) {
  const Ref<SceneObject> object = locate(path);
  return object ? reach(*object) : "there is no " + std::string(path);
}

std::string checkUsable(const SceneObject& object) {
  if (const Ref<Control> control = object.getInParents<Control>())
    return control->isUsable() ? "" : control->object().path() + " is switched off";
  for (const SceneObject* o = &object; o; o = o->parent().get())
    for (const auto& component : o->components())
      if (component->info().handlers.press || component->info().handlers.click) return "";
  return object.path() + " doesn't react to a press";
}

std::string pressDown(const Ref<SceneObject>& object) {
  if (!object) return "there is nothing to press";
  if (std::string problem = reach(*object); !problem.empty()) return problem;
  if (std::string problem = checkUsable(*object); !problem.empty()) return problem;
  pointer().press();
  return "";
}

}  // namespace

Ref<SceneObject> findShown(std::string_view path) {
  const Ref<SceneObject> found = locate(path);
  return found && found->activeInTree() ? found : nullptr;
}

std::string hold(const Ref<SceneObject>& object) {
  if (std::string problem = pressDown(object); !problem.empty()) return problem;
  // Otherwise the next frame would move the pointer back to the real one.
  input().feedPointerMove(canvasPixel(pointer().position()));
  return "";
}

std::string hold(std::string_view path) {
  const Ref<SceneObject> object = locate(path);
  return object ? hold(object) : "there is no " + std::string(path);
}

void letGo() { pointer().release(); }

std::string turnWheel(std::string_view path, float notches) {
  if (std::string problem = reach(path); !problem.empty()) return problem;
  pointer().turnWheel(notches);
  return "";
}

std::string press(const Ref<SceneObject>& object) {
  if (std::string problem = pressDown(object); !problem.empty()) return problem;
  letGo();
  return "";
}

std::string press(std::string_view path) {
  const Ref<SceneObject> object = locate(path);
  return object ? press(object) : "there is no " + std::string(path);
}

std::string drag(std::string_view path, Vec2 by) {
  if (std::string problem = reach(path); !problem.empty()) return problem;
  const Vec2 from = pointer().position();
  pointer().press();
  constexpr int steps = 4;
  for (int i = 1; i <= steps; ++i) pointer().moveTo(from + by * (float(i) / steps));
  pointer().release();
  return "";
}

std::string typeText(std::string_view path, const std::string& text) {
  if (std::string problem = press(path); !problem.empty()) return problem;
  const Ref<TextInput> field = as<TextInput>(selectedControl());
  if (!field) return std::string(path) + " takes no text";
  field->type(text);
  return "";
}

}  // namespace engine
