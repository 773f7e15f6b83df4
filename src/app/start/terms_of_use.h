// Shows one of the agreements in the player's language, a paragraph at a time.
#pragma once

#include "core/base/game_object.h"

class TermsOfUse : public engine::Component {
  COMPONENT(TermsOfUse, engine::Component)

  GameObject text;  // the pattern of a paragraph
  GameObject contents;
  bool isTermsOfUse = true;  // else how personal data are used
  FIELDS(text, contents, isTermsOfUse)

  void Close();
  OPERATIONS(Close)

  // In front of a screen, or of everything when none is given.
  static engine::Ref<TermsOfUse> OPEN(const GameObject& parent = {});

  void onCreated() override;
};
