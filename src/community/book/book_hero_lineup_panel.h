// The board of a page: one hero, or the five of a line-up on a carousel, with the formation, and the hero's skins to
// try on.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "data/player/hero_info.h"
#include "engine/base/event.h"

class BookChangeEffect;
class HeroData;
class HeroFace;
class StageUnitScript;

class BookHeroLineupPanel : public engine::Component {
  COMPONENT(BookHeroLineupPanel, engine::Component)

  static constexpr int alone = -1;  // replaces the slot for a single hero
  // Sent with the slot in the middle and its hero.
  static inline engine::Event<int, const engine::SharedRef<HeroData>&> OnClickHeroPrevAction, OnClickHeroNextAction;

  void clear();
  void SetData(HeroInfo info, int index);
  void SetData(const std::vector<HeroInfo>& lineup, int itsFormation);
  // false: shows the reviewed hero again, without a skin that was tried on
  void SetDataBeforeMaintain(bool isBasicData);
  void SetHeroSkin(int skinId);  // an unknown skin: the hero's default clothes

  void OnClickHeroPrev() { step(-1); }
  void OnClickHeroNext() { step(1); }
  void OnClickSelectFomation();
  void DeactiveFomation();
  void OnClickFormationHero(int slot);
  OPERATIONS(OnClickHeroPrev, OnClickHeroNext, OnClickSelectFomation, DeactiveFomation, OnClickFormationHero)

  engine::Ref<engine::Image> FloorImage;
  std::vector<GameObject> FormationMini, FormationPanel;  // index: formation
  GameObject LeftHeroButton, RightHeroButton, SelectFormation, SkinScrollContent;
  std::vector<engine::Ref<engine::Image>> Heroes;  // index: slot
  // Clip "move2_3" moves the third hero to the middle in place of the second.
  engine::Ref<engine::Animator> HeroAnimator;
  engine::Ref<engine::Text> HeroName;
  engine::Ref<BookChangeEffect> ChangeHeroSkinEffect;
  FIELDS(FloorImage, FormationMini, FormationPanel, LeftHeroButton, RightHeroButton, SelectFormation, SkinScrollContent,
         Heroes, HeroAnimator, HeroName, ChangeHeroSkinEffect)

  void onPointerDown(const engine::PointerEvent& event) override;
  void onPointerUp(const engine::PointerEvent& event) override;

 private:
  void rest(int index);
  void turn(int from, int to);
  void step(int by);
  engine::Sequence arrive(int by);
  engine::Sequence MoveHero(int from, int to);
  void showArrows();
  engine::Image& middleFigure() const;
  void setHeroSkin(const StageUnitScript& unit);
  void onClickFace(const engine::Ref<HeroFace>& face);

  int nowHeroIndex = alone;
  std::vector<HeroInfo> lineupInfos;  // empty for a single hero
  HeroInfo shownInfo;
  engine::SharedRef<HeroData> SelectedHeroData;
  int formation = 0;
  GameObject selectFormation;  // the open plan of the formation; nullptr if it is closed
  std::vector<engine::Ref<HeroFace>> heroFaceList;
  engine::SequenceHandle moving;
  float startPosition = 0;  // x of the pointer when it was pressed, in pixels
};
