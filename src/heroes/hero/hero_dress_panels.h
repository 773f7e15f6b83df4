// The panels in which a hero tries on skins and sprays. The hero itself wears what is tried on, so that the viewer
// shows it; unless Apply succeeds, closing the panel restores what the hero wore.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "heroes/hero/hero_sub_panel.h"

class SprayPanel;

// Base of both panels. Ids are those of skins or sprays; 0: none.
class HeroDressPanel : public HeroSubPanel {
  COMPONENT(HeroDressPanel, HeroSubPanel)

  void OnClickApply() override;
  void OnClickCancel() override;

  GameObject contentTransform;
  engine::Ref<engine::Text> Choice;  // name of the skin or spray that is tried on
  GameObject Cost;                   // what a change uses up; empty for skins
  engine::Ref<engine::Button> Apply;
  FIELDS((contentTransform, "Content"), Choice, Cost, Apply)

 protected:
  using Answer = std::function<void(bool succeeded)>;

  void tryOn(int id);
  void scrollTo(const engine::SceneObject& cell);

 private:
  virtual int worn(const HeroData&) const { return 0; }
  virtual void wear(HeroData&, int /*id*/) const {}
  virtual bool isOwned(int /*id*/) const { return false; }
  virtual void request(int /*id*/, Answer) const {}
  virtual void fillCells() {}  // also presses the cell of what the hero wears

  void reset() override;
  void leaveHero() override;
  void putOn(HeroData& hero, int id);
  void repaintFaces(const engine::SharedRef<HeroData>& hero) const;
  void changed(int id);

  int oldID = 0;    // what the hero wears according to the server
  int shownID = 0;  // what the model shows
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
