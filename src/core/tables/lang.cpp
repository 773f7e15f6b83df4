#include "core/tables/lang.h"

#include "core/assets/resources.h"
#include "core/base/engine_extensions.h"
#include "core/base/setting_manager.h"
#include "core/tables/missing_text.h"
#include "core/tables/text_numbers.h"
#include "engine/base/log.h"
#include "engine/base/utf16.h"
#include "engine/data/own_packages.h"
#include "engine/data/pictures.h"

using namespace engine;

REGISTER(Lang)

namespace {

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
  for (std::size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
    text.replace(at, from.size(), to);
}

// Whether a Korean word ends in a consonant. A syllable consists of two sounds, or three if it ends in a consonant.
bool endsInConsonant(std::string_view text) {
  std::size_t last = text.size();
  while (last > 0 && (text[--last] & 0xC0) == 0x80) {
  }
  std::string_view end = text.substr(last);
  if (end.empty()) return false;
  constexpr char32_t first = 0xAC00, end_ = 0xD7A3, sounds = 28;
  const char32_t character = takeCharacter(end);
  return character >= first && character <= end_ && (character - first) % sounds != 0;
}

std::string scriptKey(std::string_view scriptName, std::string_view propertyName, int id) {
  std::string key;
  key.reserve(scriptName.size() + propertyName.size() + 13);
  return key.append(scriptName).append("_").append(propertyName).append("_").append(std::to_string(id));
}

}  // namespace

std::string Lang::MSG(std::string_view key) { return MSG(key, SettingManager::Instance()->getLocal()); }
std::string Lang::MSG(std::string_view key, int local) { return text(Instance()->uiMsg, key, local); }

std::string Lang::ERROR_MSG(std::string_view code) { return MSG("ERROR_" + std::string(code)); }
std::string Lang::ERROR_MSG(int code) { return ERROR_MSG(std::to_string(code)); }

std::string Lang::SCRIPT_MSG(std::string_view scriptName, std::string_view propertyName, int id) {
  const int local = SettingManager::Instance()->getLocal();
  return text(Instance()->scriptMsg, scriptKey(scriptName, propertyName, id), local);
}

std::string Lang::MSG_PATCH(std::string_view scriptName, std::string_view propertyName, int id) {
  return MSG(scriptKey(scriptName, propertyName, id));
}

std::string Lang::text(const Texts& texts, std::string_view key, int local) {
  const auto found = texts.find(key);
  if (found != texts.end()) return withNumbers(found->second.at(std::size_t(local)), local);
  if (whenTextIsMissing) whenTextIsMissing(key);
  return "";
}

void Lang::onStarted() {
  if (!IsLoadingDescPatch) GetPatchMsg();
}

bool Lang::init() {
  if (!IsLoadingDescPatch) GetPatchMsg();
  const bool screens = GetMsg(), tables = GetScriptMsg();
  readTags();
  return screens && tables;
}

void Lang::GetPatchMsg() {
  IsLoadingDescPatch = true;
  read(EngineExtensions::readStreamingFile(PATCH_MSG_NAME + std::string(".csv")), PATCH_MSG_NAME, uiMsg);
}

bool Lang::GetMsg() {
  const bool isThere = readContent(UI_MSG_NAME, uiMsg);
  if (OwnPackages::kept()) GetPatchMsg();  // these texts always come with the program, not from a server
  return isThere;
}
bool Lang::GetScriptMsg() { return !scriptMsg.empty() || readContent(SCRIPT_MSG_NAME, scriptMsg); }

// On a third-party server, texts of screens come from the program, like the screens; the server only adds texts that
// the program lacks, such as new errors. For the tables, the server's texts win. Of two texts with the same key, the
// one read later wins.
bool Lang::readContent(const char* fileName, Texts& texts) {
  const Ref<TextAsset> file = Resources::Load<TextAsset>(fileName);
  if (!file) return logError(std::string(fileName) + ": there is no such file"), false;
  const std::optional<std::string> own = OwnPackages::text(fileName + std::string(".csv"));
  const bool isOfScreens = std::string_view(fileName) == UI_MSG_NAME;
  if (own && !isOfScreens) read(*own, fileName, texts);
  read(file->text, fileName, texts);
  if (own && isOfScreens) read(*own, fileName, texts);
  return true;
}

// Reads up to the first empty line.
void Lang::read(std::string_view lines, const char* fileName, Texts& texts) {
  bool hasTold = false;  // warn only once: on a third-party server all texts may lack a language
  for (int number = 1; !lines.empty() && lines.front() != '\n'; ++number) {
    std::string line(lines.substr(0, lines.find('\n')));
    lines.remove_prefix(std::min(line.size() + 1, lines.size()));
    std::erase(line, '\r');
    replaceAll(line, "<c/>", ",");
    line.erase(0, line.find('"') + 1);
    if (!line.empty()) line.pop_back();  // the closing quote
    if (line.empty()) continue;

    constexpr std::string_view between = "\",\"";
    std::size_t begin = std::min(line.find(between), line.size());
    auto& entry = texts[line.substr(0, begin)];
    for (std::string& text : entry) {
      if (begin == line.size()) {
        if (!std::exchange(hasTold, true))
          logWarning(std::string(fileName) + ", line " + std::to_string(number) + ": too few texts");
        break;
      }
      begin += between.size();
      const std::size_t end = std::min(line.find(between, begin), line.size());
      text = line.substr(begin, end - begin);
      replaceAll(text, "<br>", "\n");
      begin = end;
    }
  }
}

void Lang::readTags() {
  for (std::size_t i = 0; i < tags.size(); ++i) {
    const std::string key = "TAG" + std::to_string(i + 1);
    tags[i] = {MSG(key), MSG(key + "_1"), MSG(key + "_2")};
  }
}

std::string Lang::particle(int tag, std::string_view word) {
  const Tag& particles = Instance()->tags.at(std::size_t(tag));
  return endsInConsonant(word) ? particles.afterConsonant : particles.afterOther;
}

// Replaces all marks of one kind by the particle that fits the word before the first of them.
std::string Lang::ToHangle(std::string message) {
  for (const Tag& tag : Instance()->tags) {
    const std::size_t first = tag.mark.empty() ? message.npos : message.find(tag.mark);
    if (first == message.npos) continue;
    const bool consonant = endsInConsonant(std::string_view(message).substr(0, first));
    replaceAll(message, tag.mark, consonant ? tag.afterConsonant : tag.afterOther);
  }
  return message;
}
