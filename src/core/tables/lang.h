// All texts that the player reads, in the language of the settings. They come from three files: one is shipped beside
// the program, for texts that are needed before the content is downloaded; two belong to the content, for screens and
// for data tables.
// Each line is a text: "KEY","Korean","English","Spanish","Chinese", with <c/> for a comma and <br> for a line feed.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <unordered_map>

#include "core/base/singleton.h"

class Lang : public Singleton<Lang> {
  COMPONENT(Lang, Singleton<Lang>)

  enum Language { kor = 0, eng = 1, spa = 2, chi = 3 };
  static constexpr std::array langValues{kor, eng, spa, chi};
  static constexpr std::array deviceNames{"ko", "en", "es", "zh-Hans"};  // prefixes of the device's language code
  static_assert(deviceNames.size() == langValues.size());

  static constexpr const char* PATCH_MSG_NAME = "desc_patch";
  static constexpr const char* UI_MSG_NAME = "desc_ui";
  static constexpr const char* SCRIPT_MSG_NAME = "desc";

  // Return the text; empty if the key is missing.
  static std::string MSG(std::string_view key);
  static std::string MSG(std::string_view key, int local);
  static std::string ERROR_MSG(std::string_view code);  // returns the text for the server's error code
  static std::string ERROR_MSG(int code);
  // Returns a text of a table's row: the property "name" of row 7 of "spray" is "spray_name_7".
  static std::string SCRIPT_MSG(std::string_view scriptName, std::string_view propertyName, int id);
  // The same for tables that are needed before the content is downloaded.
  static std::string MSG_PATCH(std::string_view scriptName, std::string_view propertyName, int id);

  void GetPatchMsg();
  bool GetMsg();
  bool GetScriptMsg();
  // Loads the texts. Returns false if a text file of the content is missing.
  bool init();

  // Korean particles depend on the last sound of the word before them. Texts have a mark in their place, which the
  // texts TAG1 to TAG5 define. It is replaced by TAG1_1 after a word that ends in a consonant, and by TAG1_2 after any
  // other.
  static std::string ToHangle(std::string message);
  static std::string ToHangleConsonant1(std::string_view word) { return particle(0, word); }
  static std::string ToHangleConsonant2(std::string_view word) { return particle(1, word); }
  static std::string ToHangleConsonant3(std::string_view word) { return particle(2, word); }
  static std::string ToHangleConsonant4(std::string_view word) { return particle(3, word); }
  static std::string ToHangleConsonant5(std::string_view word) { return particle(4, word); }

  void onStarted() override;

 private:
  struct Hash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
  };
  using Texts = std::unordered_map<std::string, std::array<std::string, langValues.size()>, Hash, std::equal_to<>>;
  struct Tag {
    std::string mark, afterConsonant, afterOther;
  };

  static std::string text(const Texts& texts, std::string_view key, int local);
  static std::string particle(int tag, std::string_view word);
  static bool readContent(const char* fileName, Texts& texts);
  static void read(std::string_view lines, const char* fileName, Texts& texts);
  void readTags();

  Texts uiMsg;
  Texts scriptMsg;
  bool IsLoadingDescPatch = false;
  std::array<Tag, 5> tags;  // in the language that was set when they were loaded
};
