// Panel of the camera editor.
#include <algorithm>
#include <stdexcept>

#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "engine/view/camera.h"
#include "tools/layout/map_tool_camera_manager.h"
#include "tools/tool_panel.h"

using namespace engine;

namespace {

// Holds no camera values of its own: the operations pass what was typed or chosen to the
// MapToolCameraManager on the same object, and refresh() copies the camera's state back into the
// fields.
struct CameraPanel : Component {
  LOCAL_COMPONENT(CameraPanel, Component)

  enum View { Widest, Usual, Closest };

  GameObject ground;
  Ref<Dropdown> scenes, maps, markers;
  Ref<TextInput> number;
  tools::NumberFields position, rotation;
  Ref<Slider> fov;
  Ref<Text> fovText, status;
  // Indexed by View, so it needs three texts in the order widest, usual, closest.
  std::vector<Ref<Text>> views;
  FIELDS(ground, scenes, maps, markers, number, position, rotation, fov, fovText, status, views)

  void onStarted() override {
    // link() later hands the chosen entry's number to SaveMapFile(), which uses it as an index
    // into the editor's file names, so the options must keep that order.
    maps->setOptions(editor().GetFileList());
    const std::vector<std::string>& names = editor().GetMapList();
    scenes->setOptions(names);
    scenes->setSelected(int(std::ranges::find(names, "stage_1") - names.begin()));
    showScene();
    load();
  }

  void onPointerDown(const PointerEvent& event) override {
    // Forgets the last press first; otherwise a drag that begins on another element would go on
    // moving the camera.
    held.reset();
    if (event.over != ground) return;
    // Entry 0 of the list means no marker, so the press starts a pan. With a marker chosen, a
    // press that hits no grid cell starts a pan too.
    const bool isPlaced = markers->selected() > 0 && editor().placeMarker(event.pixel);
    if (!isPlaced) held = tools::groundAt(camera(), event.pixel);
  }

  void onDrag(const PointerEvent& event) override {
    if (!held) return;
    tools::pan(camera(), *held, event.pixel);
    refresh();
  }

  void showScene() { editor().LoadMap(scenes->selected()); }

  // Entry 1 is the centre. Later entries count the side markers from 0, so entry 3 calls
  // SetHero(1).
  void chooseMarker() {
    if (markers->selected() == 1) editor().SetHero();
    if (markers->selected() > 1) editor().SetHero(markers->selected() - 2);
  }

  // Position and rotation are applied separately, so one that can't be read doesn't hold back the
  // other.
  void move() {
    if (const auto typed = tools::vectorIn(position)) camera().object().setPosition(*typed);
    if (const auto typed = tools::vectorIn(rotation)) camera().object().setRotation(fromEuler(*typed));
  }

  void zoom() {
    editor().SetCameraFOV(fov->value());
    fovText->setText(format("{0}°", fov->value()));
  }

  // Changes only the editor's values; the file stays as it is until save().
  void capture(int view) {
    if (view == Widest) editor().SaveMaxCamera();
    if (view == Usual) editor().SaveDefaultCamera(camera().fieldOfView);
    if (view == Closest) editor().SaveMinCamera(camera().fieldOfView);
    refresh();
  }

  void show(int view) {
    if (view == Widest) editor().SetMaxCamera();
    if (view == Usual) editor().SetDefaultCamera();
    if (view == Closest) editor().SetMinCamera();
    refresh();
  }

  void load() {
    tools::attempt(*status, [this] {
      // A widest view of 0 degrees marks a camera that has not been captured yet. cameraNumber()
      // can throw, so it is called inside attempt(), which has the status text at hand.
      const bool isNew = editor().LoadFile(cameraNumber()).MaxCameraFOV == 0;
      status->setText(format(isNew ? "Camera {0} is new: capture its views, and place its centre" : "Loaded camera {0}",
                             cameraNumber()));
    });
    refresh();
  }

  void save() {
    // An incomplete camera is written as well, so that its views can be captured in several
    // sittings; only the status line differs.
    tools::attempt(*status, [this] {
      const bool whole = isWhole(editor().SaveFile(cameraNumber()));
      status->setText(format(whole ? "Saved camera {0}" : "Saved camera {0}, but it lacks a view", cameraNumber()));
    });
  }

  void link() {
    tools::attempt(*status, [this] {
      // Checks the saved file and not the editor's values, so views that were captured but not
      // saved don't count.
      if (!isWhole(MapJsonManager::GetCameraJsonToFile(cameraNumber())))
        throw std::runtime_error("A battle needs all three views: capture and save them first");
      editor().SaveMapFile(maps->selected(), cameraNumber());
      status->setText(format("{0} has camera {1}", maps->option(maps->selected()), cameraNumber()));
    });
  }
  OPERATIONS(showScene, chooseMarker, move, zoom, capture, show, load, save, link)

 private:
  static bool isWhole(const MapJsonManager::CameraData& data) {
    return data.MaxCameraFOV > 0 && data.DefaultCameraFOV > 0 && data.MinCameraFOV > 0;
  }

  MapToolCameraManager& editor() const { return *object().get<MapToolCameraManager>(); }
  Camera& camera() const { return *editor().mainCamera; }

  int cameraNumber() const {
    // Text that isn't a number becomes -1, and so fails the same test as a negative number.
    const int typed = parseInt(number->text()).value_or(-1);
    if (typed < 0) throw std::runtime_error("A camera's number is a whole one, from 0");
    return typed;
  }

  void refresh() {
    tools::showVector(position, camera().object().position());
    tools::showVector(rotation, camera().object().euler());
    fov->setValue(camera().fieldOfView);
    views[Widest]->setText(format("Widest {0}°", editor().maxFov));
    views[Usual]->setText(format("Usual {0}°", editor().defaultFov));
    views[Closest]->setText(format("Closest {0}°", editor().minFov));
  }

  // Point of the ground that was under the pointer at the press; empty while no pan is under way.
  std::optional<Vec3> held;
};

}  // namespace
