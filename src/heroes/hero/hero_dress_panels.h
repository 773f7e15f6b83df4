// The panels in which a hero tries on skins and sprays. What is tried is put on the hero itself, so that the viewer
// shows it; every way out but a successful Apply puts back what the hero wore.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "heroes/hero/hero_sub_panel.h"

class SprayPanel;

// Skins and sprays go by their ids; 0 is none.
class HeroDressPanel : public HeroSubPanel {
  COMPONENT(HeroDressPanel, HeroSubPanel)

  void OnClickApply() override;
  void OnClickCancel() override;

  GameObject contentTransform;
  engine::Ref<engine::Text> Choice;  // the name of what is tried
  GameObject NotOwned;               // tells where to get it
  GameObject Cost;                   // what a change uses up; skins leave it empty
  FIELDS((contentTransform, "Content"), Choice, NotOwned, Cost)

 protected:
  using Answer = std::function<void(bool succeeded)>;

  void tryOn(int id);
  void scrollTo(const engine::SceneObject& cell);

 private:
  virtual int worn(const HeroData&) const { return 0; }
  virtual void wear(HeroData&, int /*id*/) const {}
  virtual bool isOwned(int /*id*/) const { return false; }
  virtual void request(int /*id*/, Answer) const {}
  virtual void fillCells() {}  // and presses the one that is worn

  void reset() override;
  void leaveHero() override;
  void putOn(HeroData& hero, int id);
  void repaintFaces(const engine::SharedRef<HeroData>& hero) const;
  void changed(int id);

  int oldID = 0;    // what the hero really wears
  int shownID = 0;  // what its figure does
};

class HeroSkinPanel : public HeroDressPanel {
  COMPONENT(HeroSkinPanel, HeroDressPanel)

 private:
  int worn(const HeroData& hero) const override;
  void wear(HeroData& hero, int id) const override;
  bool isOwned(int id) const override;
  void request(int id, Answer answer) const override;
  void fillCells() override;
  void showCell(int position, int skin, const std::string& faceKey);
  void pressed(const engine::Ref<HeroFace>& face, int skin);

  engine::Ref<HeroFace> selectedHeroFace;
};

class HeroSprayPanel : public HeroDressPanel {
  COMPONENT(HeroSprayPanel, HeroDressPanel)

  void onCreated() override;

 private:
  int worn(const HeroData& hero) const override;
  void wear(HeroData& hero, int id) const override;
  bool isOwned(int id) const override;
  void request(int id, Answer answer) const override;
  void fillCells() override;
  void pressed(const engine::Ref<SprayPanel>& cell);
  void showCounts();

  std::vector<engine::Ref<SprayPanel>> cells;
  engine::Ref<SprayPanel> selectedSprayPanel;
};
