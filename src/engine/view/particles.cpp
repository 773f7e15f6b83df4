#include "engine/view/particles.h"

#include <cmath>

#include "engine/base/random.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(ParticleSystem)
REGISTER(TrailRenderer)

namespace {

constexpr std::size_t mostParticles = 5000;  // of one system; the densest has about 200
constexpr float leastStep = 0.05f;           // between two points of a trail

}  // namespace

void ParticleSystem::play() {
  if (!sending_) {
    time_ = 0;
    due_ = float(burst);
  }
  playing_ = sending_ = true;
}

void ParticleSystem::stop() { sending_ = false; }

void ParticleSystem::clear() {
  particles_.clear();
  time_ = due_ = 0;
}

void ParticleSystem::onEnabled() {
  Renderer::onEnabled();
  if (playOnCreation) play();
}

void ParticleSystem::onFrame() {
  if (!playing_) return;
  const float passed = gameClock().frameTime * simulationSpeed;
  for (Particle& p : particles_) {
    p.age += passed;
    p.velocity.y -= gravity * passed;
    p.position += p.velocity * passed;
    p.angle += turning * passed;
  }
  std::erase_if(particles_, [](const Particle& p) { return p.age >= p.life; });
  if (!sending_) return;
  time_ += passed;
  due_ += rate * passed;
  for (; due_ >= 1 && particles_.size() < mostParticles; --due_) send();
  due_ -= std::floor(due_);
  if (time_ < duration) return;
  time_ = 0;
  due_ += float(burst);
  sending_ = loop;
}

void ParticleSystem::send() {
  const float toward = randomFloat(0, 360), aslant = randomFloat(0, spread);
  const Quat turned = aboutAxis(axis::up, toward) * aboutAxis(axis::forward, aslant);
  const Vec3 start = area * Vec3(randomFloat(-0.5f, 0.5f), randomFloat(-0.5f, 0.5f), randomFloat(-0.5f, 0.5f));
  Particle p{start, turned * axis::up * speed, 0, lifetime * randomFloat(0.8f, 1.2f), randomFloat(0, 360)};
  if (inWorld) {
    p.position = object().toWorld(start) - worldOrigin();
    p.velocity = object().rotation() * p.velocity;
  }
  particles_.push_back(p);
}

void ParticleSystem::show(Diorama& diorama, const CameraView&) const {
  static constexpr const CardPicture& (*pictures[])() = {marks::disc, marks::spark, marks::scrap, marks::drop};
  if (sprite && !picture_) picture_ = CardPicture::of(sprite->bitmap());
  Coloring colors = coloring();
  const Color begin = colors.tint;
  const Vec3 origin = worldOrigin();
  colors.additive = additive;
  for (const Particle& p : particles_) {
    const float share = p.age / p.life;
    colors.tint = lerp(begin, colorAtEnd, share);
    const float size = lerp(sizeAtStart, sizeAtEnd, share) * object().scale().x;
    diorama.marks.push_back({sprite ? picture_.get() : &pictures[int(mark)](),
                             inWorld ? origin + p.position : object().toWorld(p.position),
                             {size, size},
                             p.angle,
                             colors});
  }
}

void TrailRenderer::onEnabled() {
  Renderer::onEnabled();
  clear();
}

void TrailRenderer::onFrame() {
  const double now = gameClock().gameTime;
  std::erase_if(points_, [&](const Point& p) { return now - p.since > double(time); });
  const Vec3 here = object().position() - worldOrigin();
  if (points_.empty() || distance(points_.back().position, here) >= leastStep) points_.push_back({here, now});
}

void TrailRenderer::show(Diorama& diorama, const CameraView&) const {
  ribbon_.clear();
  const Color tint = coloring().tint;
  const double now = gameClock().gameTime;
  const auto add = [&](Vec3 position, double since) {
    const float left = time > 0 ? 1 - float(now - since) / time : 0;
    ribbon_.push_back({position, width * left, tint.withAlpha(tint.a * left)});
  };
  const Vec3 origin = worldOrigin();
  for (const Point& p : points_) add(origin + p.position, p.since);
  add(object().position(), now);
  if (ribbon_.size() > 1) diorama.ribbons.push_back({ribbon_});
}

}  // namespace engine
