// Templates and scenes as files: JSON with one block for each object.
//
//   { "name": "Notices",
//     "Column": { "spacing": 16 },
//     "NoticeBoard": { "NoticeTitle": ["Newest"] },         a component by class name, with its fields
//     "children": [
//       { "name": "Heading", "Text": { "text": "Notices" } },
//       { "name": "Newest", "use": "NoticeTitle",           begins as a copy of another template
//         "Button": { "click": "NoticeBoard.OnClickNoticeText(0)" } } ] }
//
// Lower-case keys belong to the object: name, active, tag, layer, position, rotation (degrees), scale, use, children.
// If the template of `use` has a child of the same name, a block in `children` changes that child and adds none.
//
// References to objects are paths from the object itself or from the top; "Rows/*" in a list means all children of
// "Rows". Assets are named by their path. References that the file doesn't mention are set to the object with the
// field's name; `null` prevents that.
// A click names an operation. The nearest component that has it is called, searched upwards first and then anywhere.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"

namespace engine {

// A template as an asset. Its object is never active; it is only copied.
class Template : public Object {
 public:
  static std::unique_ptr<Template> read(std::string_view bytes, const std::string& path);
  ~Template() override;

  Ref<SceneObject> object;
};

// Returns the template of that path from the loaded packages or the built-in assets; null if there is none.
Ref<SceneObject> findTemplate(std::string_view path);

// Builds the object that `json` describes below `parent`. Parts with errors are left out, and each error is logged.
// Returns null if the text isn't valid JSON.
Ref<SceneObject> buildObjects(std::string_view json, const std::string& name, SceneObject& parent);

// Builds the scene of that name below `root`. Its file has the ending "scene", and its block lists the scene's objects
// as children. Returns false if there is no such file.
bool buildScene(const std::string& name, const Ref<SceneObject>& root);

}  // namespace engine
