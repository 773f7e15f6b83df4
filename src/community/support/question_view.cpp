#include "community/support/question_view.h"

#include "core/ui/ui_view.h"
#include "engine/scene/scene_object.h"
#include "lobby/ui_view_manager.h"

using namespace engine;

REGISTER(QuestionView)

QuestionView& QuestionView::of(const Component& part) { return *part.object().getInParents<QuestionView>(); }

// Begins with the FAQ, or with the data `review` with the form alone.
void QuestionView::onCreated() {
  const Ref<UIView> view = object().get<UIView>();
  view->InitAction = [view](const std::string& purpose) {
    view->GoViewDirect(int(purpose.empty() ? SubView::FAQ : SubView::Send), purpose);
    view->ClearViewData();
  };
}

void QuestionView::pushView(SubView view, const std::string& data) {
  object().get<UIView>()->PushView(int(view), data);
}

void QuestionView::popView() { UIViewManager::Instance()->PopView(); }
