#include "engine/motion/curve_writer.h"

#include "engine/ui/canvas.h"

namespace engine {

namespace {

using Ease = Curve::Ease;
using Property = Curve::Property;

float eased(Ease ease, float t) {
  switch (ease) {
    case Ease::linear: return t;
    case Ease::in: return t * t;
    case Ease::out: return t * (2 - t);
    case Ease::smooth: return t * t * (3 - 2 * t);
    case Ease::back: return 1 + (t - 1) * (t - 1) * (2.7f * (t - 1) + 1.7f);
    case Ease::jump: return t < 1 ? 0.f : 1.f;
  }
  return t;
}

Vec3 valueOf(const Curve::Key& key) {
  if (key.value.size() >= 3) return {key.value[0], key.value[1], key.value[2]};
  return Vec3(key.value.empty() ? 0 : key.value[0]);
}

Vec3 valueAt(const std::vector<Curve::Key>& keys, float time) {
  auto next = keys.begin();
  while (next != keys.end() && !(next->time > time)) ++next;
  if (next == keys.begin()) return valueOf(*next);
  const Curve::Key& last = *std::prev(next);
  if (next == keys.end()) return valueOf(last);
  const float t = eased(next->ease, (time - last.time) / (next->time - last.time));
  return valueOf(last) + (valueOf(*next) - valueOf(last)) * t;
}

// Applies a curve's value to the value that the object has at rest.
Vec4 moved(Property property, Vec4 rest, Vec3 by) {
  switch (property) {
    case Property::position: return rest + Vec4(by, 0);
    case Property::scale: return rest * Vec4(by, 0);
    case Property::rotation: {
      const Quat q = Quat(rest.w, rest.x, rest.y, rest.z) * fromEuler(by);
      return {q.x, q.y, q.z, q.w};
    }
    case Property::alpha: break;
  }
  return Vec4(by, 0);
}

bool nearly(Vec4 a, Vec4 b) {
  const Vec4 d = a - b;
  return d.x * d.x + d.y * d.y + d.z * d.z + d.w * d.w < 1e-6f;
}

}  // namespace

// The property that a curve changes. The alpha is that of an interface element with all that it holds.
class CurveWriter::Target {
 public:
  Target(SceneObject& object, Rest& rest) : object_(object), property_(rest.property) {
    if (property_ != Property::alpha || !object.rectangle()) return;
    if (!rest.group) rest.group = object.getOrAdd<CanvasGroup>();
    alpha_ = &rest.group->alpha;
  }

  Vec4 read() const {
    const Rectangle* const element = object_.rectangle();
    switch (property_) {
      case Property::position: return element ? Vec4(element->shift(), 0, 0) : Vec4(object_.localPosition(), 0);
      case Property::scale: return Vec4(object_.localScale(), 0);
      case Property::rotation: {
        const Quat q = object_.localRotation();
        return {q.x, q.y, q.z, q.w};
      }
      case Property::alpha: break;
    }
    return Vec4(alpha_ ? *alpha_ : 1, 0, 0, 0);
  }

  void put(Vec4 value) const {
    Rectangle* const element = object_.rectangle();
    switch (property_) {
      case Property::position: return element ? element->setShift(Vec2(value)) : object_.setLocalPosition(Vec3(value));
      case Property::scale: return object_.setLocalScale(Vec3(value));
      case Property::rotation: return object_.setLocalRotation(Quat(value.w, value.x, value.y, value.z));
      case Property::alpha: break;
    }
    if (alpha_) *alpha_ = value.x;
  }

 private:
  SceneObject& object_;
  Property property_;
  float* alpha_ = nullptr;
};

void CurveWriter::write(SceneObject& animated, const Motion& motion, float time) {
  for (const Curve& curve : motion.curves) {
    SceneObject* const object = curve.path.empty() ? &animated : animated.find(curve.path).get();
    if (!object || curve.keys.empty()) continue;
    Rest& rest = restOf(*object, curve.property);
    const Target target(*object, rest);
    const Vec4 now = target.read();
    if (!nearly(now, rest.written)) rest.value = now;
    target.put(moved(curve.property, rest.value, valueAt(curve.keys, time)));
    rest.written = target.read();
  }
}

void CurveWriter::putBack() {
  for (Rest& rest : rests_) {
    SceneObject* const object = rest.object.get();
    if (!object) continue;
    const Target target(*object, rest);
    if (nearly(target.read(), rest.written)) target.put(rest.value);
  }
  rests_.clear();
}

CurveWriter::Rest& CurveWriter::restOf(SceneObject& object, Property property) {
  for (Rest& rest : rests_)
    if (rest.property == property && rest.object.get() == &object) return rest;
  Rest& made = rests_.emplace_back(Rest{&object, property, {}, {}, {}});
  made.value = made.written = Target(object, made).read();
  return made;
}

}  // namespace engine
