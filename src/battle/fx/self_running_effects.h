// What an effect's template can do by itself. The dice are the engine's: none of this belongs to the recorded battle.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/audio/sound_clip.h"
#include "engine/data/template.h"

// Hides its object soon after each showing.
class DelayHideObject : public engine::Component {
  COMPONENT(DelayHideObject, engine::Component)

  float delayTime = 0.5f;
  FIELDS(delayTime)

  void onEnabled() override { after(delayTime, &DelayHideObject::hide); }
  void onDisabled() override { cancel(&DelayHideObject::hide); }

 private:
  void hide();
};

// Leads the opacity of its renderer's material through a list of steps.
class EffactAlphFader : public engine::Component {
  COMPONENT(EffactAlphFader, engine::Component)

  std::vector<float> timeArray;       // seconds of each step; the first takes none
  std::vector<float> tintColorArray;  // the opacity at its end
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

// Scatters arrows within its box, wave after wave, and then goes with them.
class RandomCreaeter : public engine::Component {
  COMPONENT(RandomCreaeter, engine::Component)

  struct Range {
    float xMin = 0, xMax = 0, yMin = 0, yMax = 0, zMin = 0, zMax = 0;
    FIELDS(xMin, xMax, yMin, yMax, zMin, zMax)
  };

  Range createRange;     // of an arrow's angles
  int createCount = 0;   // waves
  int maxOnceCount = 0;  // a wave has fewer, but at least one
  engine::Ref<engine::Template> arrow;
  float createTime = 0, totalTime = 0;
  FIELDS(createRange, createCount, maxOnceCount, arrow, createTime, totalTime)

  // At each use, for it may come from the pool.
  void onEnabled() override;

 private:
  struct Loan {
    GameObject arrow;
    int use;
  };

  engine::Sequence sendWaves();
  engine::Sequence leaveInTime();
  void createArrow();
  void returnArrows();

  std::vector<Loan> arrows;
};

// Throws debris about, with one of several sounds.
class ExplosionObject : public engine::Component {
  COMPONENT(ExplosionObject, engine::Component)

  engine::Vec3 Force{0};  // at most, either way
  engine::Ref<engine::Template> Objcet;
  int Num = 0;
  int Scale = 20, ScaleMin = 10;  // with a Scale of 0 the pieces keep their template's
  std::vector<engine::Ref<engine::SoundClip>> Sounds;
  float LifeTimeObject = 2;
  float postitionoffset = 2;  // in tenths
  bool random = false;        // fewer than Num
  FIELDS(Force, Objcet, Num, Scale, ScaleMin, Sounds, LifeTimeObject, postitionoffset, random)

  void onStarted() override;

 private:
  void throwPiece() const;
};
