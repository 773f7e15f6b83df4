/*
 * Connects the editors' panels with their data: errors become a status text, numbers go to and
 * from text fields, and pixels become points of the plane y = 0. A drag calls `groundAt` once at
 * the press and hands that point to `pan` with each later pointer position.
 */
#include "tools/tool_panel.h"

#include <cmath>
#include <stdexcept>

#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "engine/view/camera.h"

using namespace engine;

bool tools::attempt(Text& status, const std::function<void()>& work) {
  try {
    work();
    // Success leaves the old status text in place. Exceptions that don't derive from
    // std::runtime_error pass on to the caller.
    return true;
  } catch (const std::runtime_error& problem) {
    status.setText(problem.what());
    return false;
  }
}

bool tools::isTyping() {
  const Ref<Control> control = selectedControl();
  return control && control->activeAndEnabled() && control->object().get<TextInput>();
}

// Rounds to three decimals, as angles computed from a rotation are inexact. Adding zero turns -0 into 0.
void tools::showNumber(TextInput& field, float number) {
  field.setText(format("{0}", std::round(number * 1000) / 1000 + 0.f));
}

void tools::showVector(const NumberFields& fields, Vec3 value, std::size_t first) {
  for (int i = 0; i < 3; ++i) showNumber(*fields[first + std::size_t(i)], value[i]);
}

std::optional<Vec3> tools::vectorIn(const NumberFields& fields, std::size_t first) {
  // `at` throws std::out_of_range if there are fewer than `first` + 3 fields.
  const auto number = [&](std::size_t i) { return parseFloat(fields.at(first + i)->text()); };
  if (!number(0) || !number(1) || !number(2)) return {};
  return Vec3(*number(0), *number(1), *number(2));
}

std::optional<Vec3> tools::groundAt(const Camera& camera, Vec2 pixel) {
  const Ray ray = camera.rayThrough(pixel);
  const std::optional<float> far = ray.hitPlane(Vec3(0), axis::up);
  if (!far) return {};
  // Sets y to exactly 0, which the computed hit may miss by rounding.
  return ray.at(*far) * Vec3(1, 0, 1);
}

void tools::pan(const Camera& camera, Vec3 held, Vec2 pixel) {
  // With `held` at x = 2 and x = 5 now under the pointer, the camera moves by -3.
  if (const std::optional<Vec3> under = groundAt(camera, pixel))
    camera.object().setPosition(camera.object().position() - (*under - held));
}
