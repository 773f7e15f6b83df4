// What the player sees of the world: the cameras paint one after the other, by their depth.
#pragma once

#include "engine/draw/camera_view.h"
#include "engine/draw/diorama.h"
#include "engine/draw/screen_filter.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"

namespace engine {

class Camera : public Component {
  COMPONENT(Camera, Component)

  float fieldOfView = 40;      // vertical, in degrees
  float orthographicSize = 0;  // half the height in sight; 0: perspective
  float nearPlane = 0.1f, farPlane = 1000;
  int depth = 0;                // the lowest paints first; cameras with canvases paint after all others
  LayerMask mask = everyLayer;  // the layers in sight
  Background::Kind background = Background::Kind::sky;
  Color sky = Background().top, horizon = Background().horizon;
  FIELDS(fieldOfView, orthographicSize, nearPlane, farPlane, depth, mask, background, sky, horizon)

  void setLayerVisible(int layer, bool on);

  // Screen points are pixels from the lower left; z is the distance along the line of sight.
  Vec3 toScreen(Vec3 world) const { return view().toScreen(world); }
  Vec3 toWorld(Vec3 screen) const { return view().toWorld(screen); }
  Ray rayThrough(Vec2 screen) const { return view().rayThrough(screen); }
  CameraView view() const;

  // Paints what the camera sees over the picture. Its background and its things can be painted apart, with the
  // interface between them.
  enum class Part { All, Background, Things };
  void paint(Bitmap& picture, Part part = Part::All) const;
  // Returns the active cameras by depth, the lowest first.
  static std::vector<Ref<Camera>> inOrder();

  // Returns the active camera tagged "MainCamera", or else the one with the lowest depth; null if there are no cameras.
  static Ref<Camera> main();
  // The size of the picture in pixels, on which toScreen, toWorld and rayThrough depend.
  static void setPictureSize(Vec2 pixels);
  static Vec2 pictureSize();

  void onEnabled() override;
  void onDisabled() override;
};

// Light and fog, for all cameras. Without such a component there is soft daylight.
class Surroundings : public Component {
  COMPONENT(Surroundings, Component)

  Vec3 sunDirection = Light().direction;
  Color sun = Light().color, ambient = Light().ambient;
  Color fog = Fog().color;
  float fogStart = 0, fogEnd = 0;  // distances; no fog if both are equal
  FIELDS(sunDirection, sun, ambient, fog, fogStart, fogEnd)

  void onEnabled() override;
  void onDisabled() override;
};

// A filter for the whole picture of the world while it is active. Filters are applied in the order of their activation.
class ScreenEffect : public Component {
  COMPONENT(ScreenEffect, Component)

  ScreenFilter::Kind kind = ScreenFilter::Kind::tint;
  float strength = 1;
  Color color{1, 1, 1, 1};
  FIELDS(kind, strength, color)

  static void applyAll(Bitmap& picture);

  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace engine
