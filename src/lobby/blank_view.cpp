#include "core/tables/lang.h"
#include "core/ui/ui_view.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

// A screen of the lobby that is still to be written. It is also the shortest example of a feature beside its view: it
// hears when it is opened, and turns to a page of its own.
struct BlankView : Component {
  LOCAL_COMPONENT(BlankView, Component)

  Ref<Text> Title;
  FIELDS(Title)

  void onCreated() override {
    view = object().get<UIView>();
    view->InitAction = [this](const std::string& data) { InitAction(data); };
  }
  void InitAction(const std::string&) { Title->setText(Lang::MSG("VIEW_" + object().name)); }
  void OnClickTurnPage() { view->PushView(1); }
  OPERATIONS(OnClickTurnPage)

 private:
  Ref<UIView> view;
};

}  // namespace
