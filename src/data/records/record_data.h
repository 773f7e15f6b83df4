// One kind of what a device keeps of an account, in a file of its own.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/records/record_types.h"
#include "engine/data/json.h"

class RecordData {
 public:
  // Part of the file's name.
  enum Kind { GetInfo = 0, New = 1, Lock = 2, Event = 3, Notice = 4, Analysis = 5, ScanInfo = 6 };

  virtual ~RecordData() = default;

  // Forgets what is there and reads what the account has, if need be from the files of earlier versions. A damaged file
  // is set aside.
  virtual void load();
  virtual void Save() = 0;

  // Names everything that this device keeps of the account: a number made of its server and nickname.
  static std::string getUserCode();
  // Until the player chooses a server from the list, it has no name. An account without files under the name takes
  // those along.
  static void takeOverUnnamedServer();
  // For an account that is given up: whoever begins anew under its name has received nothing, and knows no story.
  static void deleteFilesOfAccount();
  static std::string getFileName(int version, Kind kind);
  static std::string getFileNameVer3(int version, Kind kind);  // another in each language
  static std::string getOldFileName(Kind kind);

 protected:
  explicit RecordData(Kind kindOfData) : kind(kindOfData) {}

  // The file in which all kinds stood together once.
  struct FileData {
    std::vector<RecordTypes::GetInfo> getInfoList;
    std::vector<std::vector<int>> newCheckList, lockList;
    std::vector<int> eventRecordList;
    FIELDS(getInfoList, newCheckList, lockList, eventRecordList)
  };

  virtual std::string fileName() const { return getFileName(2, kind); }
  virtual bool hasOldFiles() const { return false; }
  virtual void forget() = 0;
  virtual engine::JsonError dataLoading(const std::string& text) = 0;
  virtual void oldDataLoading(const FileData& /*all*/) {}

  static std::string Load(const std::string& fileName);  // empty when there is none
  // Replaces the file whole. False, with the reason in the log, when the disk refuses; it goes with the next save then.
  static bool Save(const std::string& fileName, const std::string& text);

  const Kind kind;
  std::string path;  // of the account whose data this is; empty before the login, and when it can't be read

 private:
  using Take = std::function<engine::JsonError(const std::string& text)>;
  static bool read(const std::string& fileName, const Take& take);
};
