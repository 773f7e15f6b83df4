#include "community/book/book_panel.h"

#include <algorithm>

#include "community/book/book_change_effect.h"
#include "core/tables/lang.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_script.h"
#include "data/tables/pattern_script.h"
#include "data/tables/skin_script.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_texts.h"

using namespace engine;

REGISTER(BookPanel)

namespace {

constexpr int shownRank = 99;
enum InfoStep { numbers, features, skills, infoSteps = 4 };  // the fourth step shows the skills again

std::string heading(const std::string& text) {
  return "<size=18>" + ZQColor::SetColorHtml(ZQColor::YELLOW, text) + "</size>";
}

}  // namespace

void BookPanel::SetData(int unitId) {
  UnitScript = StageUnitScript::GET(unitId);
  activeSkinID = 0;
  FloorImage->setSprite(UnitScript->GetFloorImage());
  HeroName->setText(UnitScript->name);
  HeroImage->setSprite(UnitScript->GetHeroImage(0));
  InfoTitles->setText(StageUnitScript::GET_BASIC_ABILITY_TITLES());
  InfoValues->setText(basicValuesText(UnitScript->GetAbilityForUI(shownRank), false));
}

void BookPanel::OnClickHeroImage() {
  const std::vector<TableRow<SkinScript>> skins = SkinScript::GET_LIST_FROM_HERO(UnitScript->id);
  const auto next = std::ranges::find_if(skins, [this](const auto& skin) { return skin->ID > activeSkinID; });
  const bool isDressed = next != skins.end();
  if (isDressed || activeSkinID > 0) ChangeEffect->play();
  activeSkinID = isDressed ? (*next)->ID : 0;
  HeroName->setText(isDressed ? (*next)->GetNameWithColor() : UnitScript->name);
  HeroImage->setSprite(UnitScript->GetHeroImage(activeSkinID));
}

void BookPanel::OnClickInfoBox() {
  infoStep = (infoStep + 1) % infoSteps;
  for (const Ref<Text>& label : {HeroName, InfoTitles, InfoValues}) label->object().setActive(infoStep == numbers);
  InfoDesc->object().setActive(infoStep != numbers);
  InfoDesc->object().parent()->rectangle()->setAnchoredPosition(Vec2(0));
  if (infoStep == features) InfoDesc->setText(featureText());
  if (infoStep == skills) InfoDesc->setText(skillsText());
}

std::string BookPanel::featureText() const {
  const StageUnitScript& unit = *UnitScript;
  const std::string text =
      format("{0}\n- {1} / {2}\n- {3}\n- {4}", heading(Lang::MSG("HERO_FEATURE")), unit.GetFeatureString(),
             unit.GetAtkTypeString(), format(Lang::MSG("RESISTANCE_DESC"), Lang::MSG(nameOf(unit.resistance))),
             Lang::MSG(format("HERO_CHAIN_{0}", int(unit.chain_kind))));
  const TableRow<PatternScript> pattern = PatternScript::GET(unit.pattern_id);
  if (!pattern) return text;
  return format("{0}\n\n{1}\n- {2}", text, heading(format("{0} \"{1}\"", Lang::MSG("PATTERN"), pattern->GetName())),
                pattern->GetDesc());
}

std::string BookPanel::skillsText() const {
  const HeroData& hero = *HeroData::GET(UnitScript->id);
  std::string text;
  for (const HeroSkill* skill :
       {&hero.GetPassiveSkill(), &hero.GetFixedSkill(), &hero.GetAdditionalSkill1(), &hero.GetAdditionalSkill2()})
    text += (text.empty() ? "" : "\n\n") + skillDesc(*skill, 1);  // at rank 1, as every player gets the hero
  return text;
}

std::string BookPanel::skillDesc(const HeroSkill& skill, int rank) {
  std::string text =
      format("<size=18>{0}</size>\n- {1}\n", skill.GetSkillNameWithBattlePoint(), skill.GetSkillDesc(rank));
  if (skill.Buff1) text += "+ " + skill.Buff1->BuffToString();
  if (skill.Buff1 && skill.Buff2) text += "\n+ " + skill.Buff2->BuffToString();
  return text;
}
