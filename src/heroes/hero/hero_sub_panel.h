// What the hero screen's panels for skin, spray and upgrade share. An open one follows the hero that is selected, and
// begins anew with each.
#pragma once

#include "core/ui/animated_panel.h"
#include "engine/base/ref.h"

class HeroBookView;
class HeroData;
class HeroFace;

class HeroSubPanel : public AnimatedPanel {
  COMPONENT(HeroSubPanel, AnimatedPanel)

  void Show();
  void Hide() { close(); }
  virtual void OnClickApply() {}
  virtual void OnClickCancel() { Hide(); }
  virtual void heroShown() {}  // the screen has just shown the hero as it is
  OPERATIONS(OnClickApply, OnClickCancel)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override { leaveHero(); }

 protected:
  HeroBookView& HeroBook() const;
  // Whether the panel is open, and about that hero.
  bool shows(const engine::SharedRef<HeroData>& hero) const {
    return activeAndEnabled() && isOpen() && hero == heroData;
  }

  engine::SharedRef<HeroData> heroData;  // there is one while the panel shows

 private:
  virtual void reset() {}
  virtual void leaveHero() {}
  void heroSelected(const engine::Ref<HeroFace>& face);
  void turnTo(engine::SharedRef<HeroData> hero);
  void closed() override;
};
