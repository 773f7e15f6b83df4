// Shows one of the agreements in the player's language.
#pragma once

#include "core/base/game_object.h"

class TermsOfUse : public engine::Component {
  COMPONENT(TermsOfUse, engine::Component)

  GameObject text;  // template of a paragraph
  GameObject contents;
  bool isTermsOfUse = true;  // false: the agreement on personal data
  FIELDS(text, contents, isTermsOfUse)

  void Close();
  OPERATIONS(Close)

  // Opens it on `parent`; by default above everything else in the scene.
  static engine::Ref<TermsOfUse> OPEN(const GameObject& parent = {});

  void onCreated() override;
};
