// Texts that are shipped with the program, because they are shown before the content is downloaded.
#include "app/start/patch_hero_script.h"
#include "app/start/terms_of_use.h"
#include "core/base/engine_extensions.h"
#include "core/base/setting_manager.h"
#include "core/tables/lang.h"
#include "core/tables/tooltip_script.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game_test.h"

using namespace engine;

namespace {

using ShippedTextsTest = GameTest;

}  // namespace

// The rows return their texts in the language of the settings, so the language is switched before
// each pass through the tables.
TEST_F(ShippedTextsTest, TextsExistInAllLanguages) {
  // If a table failed to load, its loop below might have nothing to check and would pass, so the
  // test stops here.
  ASSERT_TRUE(PatchHeroQAScript::INIT() && PatchHeroTitleScript::INIT() && TooltipScript::INIT());
  Lang::Instance()->GetPatchMsg();
  const auto expectTexts = [&](const std::vector<std::string>& texts) {
    for (const std::string& text : texts) EXPECT_NE(text, "");
  };
  for (const Lang::Language language : Lang::langValues) {
    SettingManager::Instance()->settingData.local = language;
    // The legal texts are separate files for each language, whose names end with the name of the
    // language.
    for (const std::string document : {"desc_tos_", "desc_cud_", "desc_tow_"})
      expectTexts({EngineExtensions::readStreamingFile(document + nameOf(language) + ".txt")});
    for (const auto& row : PatchHeroQAScript::GET_LIST())
      expectTexts({row->question(), row->answer1(), row->answer2()});
    for (const auto& row : PatchHeroTitleScript::GET_LIST()) {
      expectTexts({row->result()});
      EXPECT_EQ(row->desc().size(), 3u);
    }
    for (const auto& row : TooltipScript::GET_LIST()) {
      expectTexts({row->text()});
      // The tooltip's picture must be built into the program as well, because its number is used
      // to find it by name.
      EXPECT_TRUE(loadBuiltin<Sprite>("patch_" + std::to_string(row->image)));
    }
  }
  // Each type of question needs exactly eleven questions.
  for (const int quiz : PatchHeroQAScript::GetQuestionTypeList()) EXPECT_EQ(PatchHeroQAScript::Get(quiz).size(), 11u);
}

TEST_F(ShippedTextsTest, TermsOfUseAreSplitIntoParagraphs) {
  Lang::Instance()->GetPatchMsg();
  create("PopCanvas")->add<Canvas>();
  for (const Lang::Language language : Lang::langValues) {
    SettingManager::Instance()->settingData.local = language;
    const Ref<TermsOfUse> terms = TermsOfUse::OPEN();
    EXPECT_EQ(terms->contents->childCount(), 1 + 7);  // the template, and the paragraphs
    // Child 0 is the template, so this is the first paragraph. A line break in it would mean that
    // the text wasn't split.
    EXPECT_EQ(terms->contents->child(1)->get<Text>()->text().find('\n'), std::string::npos);
    // Closed before the language changes, so that the next round opens the terms anew.
    terms->Close();
  }
}
