#include "data/records/record_data.h"

#include <cstdint>
#include <regex>

#include "core/base/file_in_output.h"
#include "core/base/setting_manager.h"
#include "data/player/user_data.h"
#include "engine/base/bytes.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/utf16.h"
#include "net/credentials.h"

using namespace engine;

namespace {

// Returns the account's code for the client's own or the official server. Other names can easily get the same short
// hash, so third-party servers need another code.
std::string codeAt(const std::string& server) {
  const auto hash = [](const std::string& text) {
    std::uint32_t all = 0;
    for (const char16_t unit : toUtf16(text)) all = all * 31 + unit;
    return all;
  };
  return std::to_string(std::int32_t(hash(server) ^ hash(UserData::Instance()->Nickname)));
}

std::string codeAtThirdPartyServer(const std::string& server) {
  return contentHash(server + ' ' + UserData::Instance()->Nickname);
}

// Returns the names of the account's files, each with the position of the code in it. The code follows "RC" and a
// version, and precedes the digits of kind and language; or it follows a word.
std::vector<std::pair<std::string, std::size_t>> filesOf(const std::string& code) {
  const std::regex form("(RC[0-9])" + code + "[0-9]{0,2}(\\..*)?|([A-Za-z_]+)" + code + "(\\..*)?");
  std::vector<std::pair<std::string, std::size_t>> files;
  for (const std::string& name : listFiles(folders().data, "*" + code + "*"))
    if (std::smatch parts; std::regex_match(name, parts, form))
      files.emplace_back(name, parts.length(1) + parts.length(3));
  return files;
}

}  // namespace

void RecordData::load() {
  forget();
  path = fileName();
  const FileInOutput::Take own = [this](const std::string& text) { return dataLoading(text); };
  const FileInOutput::Take shared = [this](const std::string& text) {
    FileData all;
    JsonError error = fromJson(text, all);
    if (!error) oldDataLoading(all);
    return error;
  };
  const auto read = [](const std::string& name, const FileInOutput::Take& take) {
    return FileInOutput::read(name, take) == FileInOutput::Found::Record;
  };
  if (!read(path, own) && hasOldFiles() && !read(getOldFileName(kind), own))
    read(format("RC{0}{1}", 7, getUserCode()), shared);
}

bool RecordData::Save(const std::string& fileName, const std::string& text) {
  return fileName.empty() || guarded("saving " + fileName, [&] { FileInOutput::write(text, fileName); });
}

// Third-party servers choose the names of their players, and must not find one that leads to files of another server's
// account. So their code is a cryptographic hash.
std::string RecordData::getUserCode() {
  const std::string thirdParty = Credentials().thirdPartyServer();
  if (thirdParty.empty()) return codeAt(SettingManager::Instance()->settingData.server);
  return codeAtThirdPartyServer(thirdParty);
}

void RecordData::takeOverUnnamedServer() {
  if (!Credentials().thirdPartyServer().empty()) return;
  const std::string before = codeAt(""), code = getUserCode();
  if (!filesOf(code).empty()) return;
  for (const auto& [name, at] : filesOf(before))
    std::filesystem::rename(folders().data / name, folders().data / std::string(name).replace(at, before.size(), code));
}

void RecordData::deleteFilesOfAccount() {
  for (const auto& [name, at] : filesOf(getUserCode())) deleteFile(folders().data / name);
}

std::string RecordData::getFileName(int version, Kind kind) {
  return format("RC{0}{1}{2}", version, getUserCode(), int(kind));
}
std::string RecordData::getFileNameVer3(int version, Kind kind) {
  return getFileName(version, kind) + std::to_string(SettingManager::Instance()->getLocal());
}
std::string RecordData::getOldFileName(Kind kind) {
  return format("RC{0}{1}{2}{3}", 1, SettingManager::Instance()->settingData.server,
                toBase64(UserData::Instance()->Nickname), int(kind));
}
