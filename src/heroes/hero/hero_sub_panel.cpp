#include "heroes/hero/hero_sub_panel.h"

#include "engine/scene/scene_object.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero_face.h"
#include "heroes/hero_list_for_panel.h"

using namespace engine;

REGISTER(HeroSubPanel)

HeroBookView& HeroSubPanel::HeroBook() const { return *object().getInParents<HeroBookView>(); }

void HeroSubPanel::onCreated() { listen(HeroListForPanel::OnChangeSelectedHeroEvent, &HeroSubPanel::heroSelected); }

void HeroSubPanel::onEnabled() {
  heroData = HeroBook().LastUpdateHeroData;
  reset();
}

void HeroSubPanel::Show() {
  if (activeAndEnabled()) turnTo(HeroBook().LastUpdateHeroData);
  open();
}

void HeroSubPanel::heroSelected(const Ref<HeroFace>& face) {
  if (isOpen() && face == HeroBook().HeroList->SelectedHeroFace) turnTo(face->heroData());
}

void HeroSubPanel::turnTo(SharedRef<HeroData> hero) {
  leaveHero();
  heroData = std::move(hero);
  reset();
}

void HeroSubPanel::closed() { HeroBook().CloseSubPanel(*this); }
