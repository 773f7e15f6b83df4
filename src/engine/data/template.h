// Templates and scenes as files: JSON, one object a block.
//
//   { "name": "Settings",
//     "Column": { "spacing": 16 },
//     "SettingOption": { "title": "Title" },              a component by class name, with its fields
//     "children": [
//       { "name": "Title", "Text": { "text": "Sound" } },
//       { "name": "Close", "use": "controls/button",      begins as a copy of another template
//         "Button": { "click": "SettingOption.OnClickClose(3)" } } ] }
//
// Lower-case keys belong to the object: name, active, tag, layer, position, rotation (degrees), scale, use, children.
// Children with the name of one that `use` brought change that one.
//
// References are paths from the object itself, or from the top; "Rows/*" in a list means all children; assets go by
// their path. A reference that the file leaves out takes the object of the same name; `null` leaves it none.
// A click names an operation of the nearest component, upwards and then anywhere, that has it.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/data/assets.h"
#include "engine/scene/scene_object.h"

namespace engine {

// A template as an asset; the object itself is never active, and copies are made of it.
class Template : public Object {
 public:
  static std::unique_ptr<Template> read(std::string_view bytes, const std::string& path);
  ~Template() override;

  Ref<SceneObject> object;
};

// The template of that path, from the loaded packages or what is built in; none when there is none.
Ref<SceneObject> findTemplate(std::string_view path);

// Builds what a text describes below `parent`. What is wrong in it is skipped and told in the log, a line each; a text
// that is no JSON gives none.
Ref<SceneObject> buildObjects(std::string_view json, const std::string& name, SceneObject& parent);

// Scenes are files with the ending "scene", whose block lists the scene's objects as children; they come from the
// loaded packages or from what is built in, by name.
bool buildScene(const std::string& name, const Ref<SceneObject>& root);

}  // namespace engine
