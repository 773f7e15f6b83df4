// Gives an object a shape that others can touch, and that queries find.
#pragma once

#include "engine/physics/solid.h"
#include "engine/scene/component.h"

namespace engine {

// Base of the shapes below. Changes take effect at once, as does a new position of the object.
class Collider : public Component {
  COMPONENT(Collider, Component)

  bool trigger = false;  // reports contacts, but stops nothing
  FIELDS(trigger, (center_, "center"))

  Vec3 center() const { return center_; }  // in the object, scaled with it
  void setCenter(Vec3 center) { change(center_, center); }

  // Returns the shape in the world, also while the collider is disabled.
  virtual Solid solid() const = 0;
  Bounds bounds() const { return solid().bounds(); }
  Vec3 closestPoint(Vec3 point) const { return solid().closestPoint(point); }

  void onEnabled() override;
  void onDisabled() override;

 protected:
  template <class T>
  void change(T& field, const T& value) {
    if (field == value) return;
    field = value;
    reshaped();
  }
  Solid placedSolid() const;  // only centre and axes are set

 private:
  void reshaped();

  Vec3 center_{0};
};

class SphereCollider : public Collider {
  COMPONENT(SphereCollider, Collider)
  FIELDS((radius_, "radius"))

  float radius() const { return radius_; }
  void setRadius(float radius) { change(radius_, radius); }
  Solid solid() const override;

 private:
  float radius_ = 0.5f;
};

// A capsule along its object's y axis.
class CapsuleCollider : public Collider {
  COMPONENT(CapsuleCollider, Collider)
  FIELDS((radius_, "radius"), (height_, "height"))

  float radius() const { return radius_; }
  void setRadius(float radius) { change(radius_, radius); }
  float height() const { return height_; }  // with both caps
  void setHeight(float height) { change(height_, height); }
  Solid solid() const override;

 private:
  float radius_ = 0.5f;
  float height_ = 2;
};

class BoxCollider : public Collider {
  COMPONENT(BoxCollider, Collider)
  FIELDS((size_, "size"), (hollow_, "hollow"))

  Vec3 size() const { return size_; }
  void setSize(Vec3 size) { change(size_, size); }
  // A room: only its six walls are there. One of these bounds a battlefield.
  bool hollow() const { return hollow_; }
  void setHollow(bool hollow) { change(hollow_, hollow); }
  Solid solid() const override;

 private:
  Vec3 size_{1};
  bool hollow_ = false;
};

// A round room, upright in its object: only its wall, floor and ceiling are there. One of these bounds an arena.
class RoundWall : public Collider {
  COMPONENT(RoundWall, Collider)
  FIELDS((radius_, "radius"), (height_, "height"))

  float radius() const { return radius_; }
  void setRadius(float radius) { change(radius_, radius); }
  float height() const { return height_; }
  void setHeight(float height) { change(height_, height); }
  Solid solid() const override;

 private:
  float radius_ = 10;
  float height_ = 50;
};

}  // namespace engine
