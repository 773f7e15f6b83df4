// Everything that a header needs to declare a component: its base class, references to scene objects, and forward
// declarations of the engine's classes. The .cpp includes the headers of those that it uses.
#pragma once

#include "engine/scene/component.h"

namespace engine {
class Animator;
class App;
class Body;
class Button;
class Camera;
class Canvas;
class CanvasGroup;
class Clip;
class ClipPlayer;
class ClipState;
class Collider;
class Dropdown;
class FigureRenderer;
class FileSource;
class Gauge;
class Graphic;
class Image;
class LineRenderer;
class List;
class Material;
class NavAgent;
class NavObstacle;
class Package;
class PackageManifest;
class Panel;
class ParticleSystem;
class Rectangle;
class Renderer;
class RingRenderer;
class SceneObject;
class ScreenEffect;
class ScrollView;
class Showcase;
class Slider;
class Spotlight;
class Sprite;
class Template;
class Text;
class TextAsset;
class TextInput;
class Texture;
class Toggle;
struct Place;
struct SoundClip;
}  // namespace engine

using GameObject = engine::Ref<engine::SceneObject>;
