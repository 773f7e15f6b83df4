// Shows one of the agreements in the player's language, a paragraph at a time.
#pragma once

#include "engine/scene/component.h"

class TermsOfUse : public engine::Component {
  COMPONENT(TermsOfUse, engine::Component)

  engine::Ref<engine::SceneObject> text;  // the pattern of a paragraph
  engine::Ref<engine::SceneObject> contents;
  bool isTermsOfUse = true;  // else how personal data are used
  FIELDS(text, contents, isTermsOfUse)

  void Close();
  OPERATIONS(Close)

  // In front of a screen, or of everything when none is given.
  static engine::Ref<TermsOfUse> OPEN(const engine::Ref<engine::SceneObject>& parent = {});

  void onCreated() override;
};
