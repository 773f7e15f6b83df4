#include "community/book/book_hero_record_panel.h"

#include "battle/hud/skill_panel.h"
#include "community/book/book_hero_facts.h"
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_skill_panel.h"

using namespace engine;

REGISTER(BookHeroRecordPanel)

void BookHeroRecordPanel::SetData(const SharedRef<HeroData>& hero) {
  Facts->SetData(*hero);
  Skills->SetData(hero);
  Skills->OnClickPassiveSkillButton();
  Skills->AdditionalSkillPanel1->SetUnlock();
  Skills->AdditionalSkillPanel2->SetUnlock();
  JoinRecordText->setText("");
  HeroRecord::Request(
      whileAlive([this, id = hero->ID()] { JoinRecordText->setText(HeroData::GET(id)->GetRecordText()); }));
}
