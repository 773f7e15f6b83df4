#include "community/book/book_hero_record_panel.h"

#include "battle/hud/skill_panel.h"
#include "community/book/book_hero_facts.h"
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "data/player/record_lines.h"
#include "engine/ui/gauge.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_skill_panel.h"

using namespace engine;

REGISTER(BookBattleKind)
REGISTER(BookHeroRecordPanel)

void BookBattleKind::SetData(const RecordLine& line) {
  JoinRecordText->setText(line.text);
  Won->setFill(line.won);
}

void BookHeroRecordPanel::SetData(const SharedRef<HeroData>& hero) {
  Facts->SetData(*hero);
  Skills->SetData(hero);
  Skills->OnClickPassiveSkillButton();
  Skills->AdditionalSkillPanel1->SetUnlock();
  Skills->AdditionalSkillPanel2->SetUnlock();
  HeroRecord::Request(whileAlive([this, id = hero->ID()] { showRecord(*HeroData::GET(id)); }));
}

void BookHeroRecordPanel::showRecord(const HeroData& hero) {
  const std::vector<RecordLine> lines = recordLines(hero);
  for (std::size_t i = 0; i < Battles.size(); ++i) Battles[i]->SetData(lines.at(i));
}
