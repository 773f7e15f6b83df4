#include "core/tables/lang.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

// Sets the object's label to a text of a data table.
struct ScriptTextManager : Component {
  LOCAL_COMPONENT(ScriptTextManager, Component)

  std::string scriptName, propertyName;
  int id = 0;
  FIELDS(scriptName, propertyName, id)

  void onStarted() override { object().get<Text>()->setText(Lang::SCRIPT_MSG(scriptName, propertyName, id)); }
};

}  // namespace
