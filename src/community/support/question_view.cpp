#include "community/support/question_view.h"

#include "core/ui/ui_view.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(QuestionView)

QuestionView& QuestionView::of(const Component& part) { return *part.object().getInParents<QuestionView>(); }

// Always begins with the FAQ. With the data `review` it opens the form on top of it.
void QuestionView::onCreated() {
  const Ref<UIView> view = object().get<UIView>();
  view->InitAction = [view](const std::string& purpose) {
    view->GoViewDirect(int(SubView::FAQ));
    view->ClearViewData();
    if (!purpose.empty()) view->PushViewDirect(int(SubView::Send), purpose);
  };
}

void QuestionView::pushView(SubView view, const std::string& data) {
  object().get<UIView>()->PushView(int(view), data);
}

void QuestionView::popView() { object().get<UIView>()->DoPopView(); }
