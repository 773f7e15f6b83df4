// Components for effect templates. They use the engine's random numbers, not those of the recorded battle.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/audio/sound_clip.h"
#include "engine/data/template.h"

// Hides its object `delayTime` seconds after each activation.
class DelayHideObject : public engine::Component {
  COMPONENT(DelayHideObject, engine::Component)

  float delayTime = 0.5f;
  FIELDS(delayTime)

  void onEnabled() override { after(delayTime, &DelayHideObject::hide); }
  void onDisabled() override { cancel(&DelayHideObject::hide); }

 private:
  void hide();
};

// Fades the opacity of its renderer's material through a list of steps.
class EffactAlphFader : public engine::Component {
  COMPONENT(EffactAlphFader, engine::Component)

  std::vector<float> timeArray;       // seconds of each step; the first is ignored
  std::vector<float> tintColorArray;  // opacity at the end of each step
  float startAlpha = 0;
  FIELDS(timeArray, tintColorArray, startAlpha)

  void FadeTintColor();
  OPERATIONS(FadeTintColor)

  void onStarted() override;

 private:
  engine::Sequence fade();
  void setAlpha(float alpha);

  engine::SequenceHandle fading;
};

// Creates arrows at random places in its box, in waves. After `totalTime`, it returns them and itself to the pool.
class RandomCreaeter : public engine::Component {
  COMPONENT(RandomCreaeter, engine::Component)

  struct Range {
    float xMin = 0, xMax = 0, yMin = 0, yMax = 0, zMin = 0, zMax = 0;
    FIELDS(xMin, xMax, yMin, yMax, zMin, zMax)
  };

  Range createRange;     // of an arrow's angles, in degrees
  int createCount = 0;   // number of waves
  int maxOnceCount = 0;  // arrows in a wave: at least one, and fewer than this
  engine::Ref<engine::Template> arrow;
  float createTime = 0, totalTime = 0;
  FIELDS(createRange, createCount, maxOnceCount, arrow, createTime, totalTime)

  // Starts at each activation, because the object may be reused by the pool.
  void onEnabled() override;

 private:
  struct PooledInstance {
    GameObject arrow;
    int use;
  };

  engine::Sequence sendWaves();
  engine::Sequence leaveInTime();
  void createArrow();
  void returnArrows();

  std::vector<PooledInstance> arrows;
};

// Throws debris in random directions, with one of several sounds.
class ExplosionObject : public engine::Component {
  COMPONENT(ExplosionObject, engine::Component)

  engine::Vec3 Force{0};  // maximum per axis, in both directions
  engine::Ref<engine::Template> Objcet;
  int Num = 0;
  int Scale = 20, ScaleMin = 10;  // range of the pieces' size; with a Scale of 0 they keep their template's
  std::vector<engine::Ref<engine::SoundClip>> Sounds;
  float LifeTimeObject = 2;
  float postitionoffset = 2;  // tenths of a unit
  bool random = false;        // a random number of pieces, fewer than Num
  FIELDS(Force, Objcet, Num, Scale, ScaleMin, Sounds, LifeTimeObject, postitionoffset, random)

  void onStarted() override;

 private:
  void throwPiece() const;
};
