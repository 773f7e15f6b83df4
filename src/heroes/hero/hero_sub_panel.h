// Base of the hero screen's panels for skin, spray and upgrade. An open panel follows the selected hero, and resets for
// each.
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
  virtual void heroShown() {}  // called when the hero screen is refreshed
  OPERATIONS(OnClickApply, OnClickCancel)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override { leaveHero(); }

 protected:
  HeroBookView& HeroBook() const;
  // Whether the panel is open and shows that hero.
  bool shows(const engine::SharedRef<HeroData>& hero) const {
    return activeAndEnabled() && isOpen() && hero == heroData;
  }

  engine::SharedRef<HeroData> heroData;  // never nullptr while the panel is open

 private:
  virtual void reset() {}
  virtual void leaveHero() {}
  void heroSelected(const engine::Ref<HeroFace>& face);
  void turnTo(engine::SharedRef<HeroData> hero);
  void closed() override;
};
