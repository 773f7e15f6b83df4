// Developer scene with pages that show everything that the engine draws. Opened with --scene Gallery.
#include <cmath>

#include "app/loading_scene_prefab.h"
#include "community/book/book_panel.h"
#include "core/assets/resources.h"
#include "core/ui/widgets/combo_box.h"
#include "core/ui/widgets/touch_panels.h"
#include "data/player/hero_data.h"
#include "data/player/ui_data_manager.h"
#include "engine/draw/card_picture.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/view/camera.h"
#include "engine/view/renderer.h"

using namespace engine;

namespace {

struct Gallery : Component {
  LOCAL_COMPONENT(Gallery, Component)

  std::vector<GameObject> pages;
  GameObject Dark;
  FIELDS(pages, Dark)

  void open(int page) {
    for (int i = 0; i < int(pages.size()); ++i) pages[std::size_t(i)]->setActive(i == page);
  }
  void darken(bool on) { Dark->setActive(on); }
  OPERATIONS(open, darken)
};

// Shows two combo boxes, which are made by code as templates can't contain them.
struct ComboBoxes : Component {
  LOCAL_COMPONENT(ComboBoxes, Component)

  void onStarted() override {
    shelves.emplace(object(), Rect{0, 0, 200, 56}, std::vector<std::string>{"History", "Mythology", "Literature"});
    objects.emplace(object(), Rect{212, 0, 200, 56}, std::vector<GameObject>{findPath("Camera"), findPath("World")});
  }
  void onFrame() override {
    shelves->Show();
    objects->Show();
  }

 private:
  std::optional<StringComboBox<ComboBoxes>> shelves;
  std::optional<ObjectComboBox<GameObject>> objects;
};

// Shows `screen` after a press on its touch panel.
struct Curtain : Component {
  LOCAL_COMPONENT(Curtain, Component)

  GameObject screen;
  FIELDS(screen)

  void onStarted() override {
    object().getInChildren<TouchPanel>()->TouchUp = [this] { screen->setActive(true); };
  }
};

// Loads the tables when its page is first shown.
struct Tables : Component {
  LOCAL_COMPONENT(Tables, Component)

  void onCreated() override {
    if (!UIDataManager::Instance()->CheckInitSuccess()) UIDataManager::Instance()->Init();
  }
};

struct HeroCard : Component {
  LOCAL_COMPONENT(HeroCard, Component)

  int hero = 0;
  FIELDS(hero)

  void onStarted() override {
    if (!HeroData::GET(hero)) HeroData::INIT({}, {});  // hero data normally comes with the login
    copy(Resources::Load<SceneObject>("BookPanel"), object())->get<BookPanel>()->SetData(hero);
  }
};

// Shows the loading panel, whose tips can be paged through.
struct TipBook : Component {
  LOCAL_COMPONENT(TipBook, Component)

  void onEnabled() override {
    if (!panel) panel = copy(Resources::Load<SceneObject>("LoadingScenePrefab"))->get<LoadingScenePrefab>();
    panel->object().setActive(true);
    panel->SettingGameStart();
  }
  void onDisabled() override {
    if (panel) panel->object().setActive(false);
  }

 private:
  Ref<LoadingScenePrefab> panel;
};

// Shows a new copy of its page each time, because many tweens start from where the last run left their object.
struct Anew : Component {
  LOCAL_COMPONENT(Anew, Component)

  GameObject page;
  FIELDS(page)

  void show() {
    if (shown) shown->setActive(false);
    destroy(shown);
    shown = copy(page, page->parent());
    shown->setActive(true);
  }
  OPERATIONS(show)

  void onEnabled() override { show(); }

 private:
  GameObject shown;
};

// Places an interface element above a figure of the world.
struct OverFigure : Component {
  LOCAL_COMPONENT(OverFigure, Component)

  std::string figure;
  float height = 1.7f;
  FIELDS(figure, height)

  void onFrame() override {
    const GameObject target = findPath(figure);
    const Ref<Camera> camera = Camera::main();
    if (!target || !camera) return;
    const Vec3 pixel = camera->toScreen(target->position() + axis::up * height);
    object().setPosition(Vec3(canvasPoint(Vec2(pixel.x, pixel.y)), 0));
  }
};

// Draws the textures of its material on top of each other, each repeated within the card.
struct LayeredCard : Renderer {
  LOCAL_COMPONENT(LayeredCard, Renderer)

  Ref<Texture> back, middle, front;
  FIELDS(back, middle, front)

  void onStarted() override {
    material().textures = {{"_Tex1", back}, {"_Tex2", middle}, {"_Mask1", front}};
    for (const auto& [name, texture] : material().textures) {
      pictures.push_back(CardPicture::of(texture->bitmap()));
      material().tilings[name] = {0, 0, 3, 1};
    }
  }
  void show(Diorama& diorama, const CameraView&) const override {
    auto picture = pictures.begin();
    for (const auto& [name, tiling] : shownMaterial()->tilings)
      diorama.cards.push_back({.picture = (picture++)->get(),
                               .position = object().position(),
                               .rotation = object().rotation(),
                               .size = {3, 1},
                               .window = {tiling.x, tiling.y, tiling.z, tiling.w}});
  }

 private:
  std::vector<std::shared_ptr<const CardPicture>> pictures;
};

// Moves its object in circles, to show its trail.
struct Circling : Component {
  LOCAL_COMPONENT(Circling, Component)

  float radius = 1, height = 1;
  FIELDS(radius, height)

  void onFrame() override {
    const float angle = float(gameClock().gameTime) * pi;
    object().setLocalPosition(
        {radius * std::cos(angle), height + 0.3f * std::sin(2 * angle), radius * std::sin(angle)});
  }
};

}  // namespace
