// Particle systems and trails.
#pragma once

#include <memory>

#include "engine/view/renderer.h"

namespace engine {

class ParticleSystem : public Renderer {
  COMPONENT(ParticleSystem, Renderer)

  enum class Mark { disc, spark, scrap, drop };
  Mark mark = Mark::disc;
  Ref<Sprite> sprite;  // in place of a mark
  bool playOnCreation = true;
  bool loop = true;
  float duration = 1;  // seconds of emission; then a loop starts again
  float simulationSpeed = 1;
  float rate = 20;        // particles per second
  int burst = 0;          // particles emitted at once at each start
  float lifetime = 0.8f;  // seconds that a particle lives, ±20 %
  float speed = 1.5f;
  float spread = 40;  // largest angle to the object's up axis, in degrees
  Vec3 area{0};       // size of the box round the object in which particles start
  float gravity = 0;  // units a second², downward
  float turning = 0;  // degrees a second
  float sizeAtStart = 0.15f, sizeAtEnd = 0.05f;
  Color colorAtEnd{1, 1, 1, 0};  // `color` is the colour at the start
  bool additive = false;
  bool inWorld = true;  // otherwise particles move with the object
  FIELDS(mark, sprite, playOnCreation, loop, duration, simulationSpeed, rate, burst, lifetime, speed, spread, area,
         gravity, turning, sizeAtStart, sizeAtEnd, colorAtEnd, additive, inWorld)

  void play();
  void pause() { playing_ = false; }
  void stop();   // emits no more; existing particles live to their end
  void clear();  // removes all particles
  // Whether it still emits, or particles are left; false while paused.
  bool isPlaying() const { return playing_ && (sending_ || !particles_.empty()); }
  int count() const { return int(particles_.size()); }

  void onEnabled() override;
  void onFrame() override;
  void show(Diorama& diorama, const CameraView& view) const override;

 private:
  struct Particle {
    Vec3 position, velocity;
    float age, life, angle;
  };
  void send();

  std::vector<Particle> particles_;
  bool playing_ = false, sending_ = false;
  float time_ = 0;  // seconds since the start of this round
  float due_ = 0;   // particles to be emitted, with a fraction
  mutable std::shared_ptr<const CardPicture> picture_;
};

// A ribbon behind a moving object.
class TrailRenderer : public Renderer {
  COMPONENT(TrailRenderer, Renderer)

  float time = 0.4f;  // seconds until a point is gone
  float width = 0.2f;
  FIELDS(time, width)

  void clear() { points_.clear(); }

  void onEnabled() override;
  void onFrame() override;
  void show(Diorama& diorama, const CameraView& view) const override;

 private:
  struct Point {
    Vec3 position;
    double since;
  };
  std::vector<Point> points_;  // the oldest first
  mutable std::vector<RibbonPoint> ribbon_;
};

}  // namespace engine
