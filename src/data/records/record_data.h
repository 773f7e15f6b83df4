// Base class of the records that a device keeps of an account. Each kind has a file of its own.
#pragma once

#include <string>
#include <vector>

#include "data/records/record_types.h"
#include "engine/data/json.h"

class RecordData {
 public:
  // The number is part of the file's name.
  enum Kind { GetInfo = 0, New = 1, Lock = 2, Event = 3, Notice = 4, Analysis = 5, ScanInfo = 6 };

  virtual ~RecordData() = default;

  // Replaces the records by those of the present account; reads files of earlier versions if necessary.
  virtual void load();
  virtual void Save() = 0;

  // Returns the part of file names that identifies the account: a hash of its server and nickname.
  static std::string getUserCode();
  // Until the player chooses a server from the list, the names of the account's files are made without the server's
  // name. Renames these files, unless the account already has files for the chosen server.
  static void takeOverUnnamedServer();
  // Deletes the files of an account that the player gives up, as a new account of the same name must start without
  // records.
  static void deleteFilesOfAccount();
  static std::string getFileName(int version, Kind kind);
  static std::string getFileNameVer3(int version, Kind kind);  // with a file for each language
  static std::string getOldFileName(Kind kind);

 protected:
  explicit RecordData(Kind kindOfData) : kind(kindOfData) {}

  // The file format of earlier versions, with all kinds in one file.
  struct FileData {
    std::vector<RecordTypes::GetInfo> getInfoList;
    std::vector<std::vector<int>> newCheckList;
    std::vector<int> eventRecordList;
    FIELDS(getInfoList, newCheckList, eventRecordList)
  };

  virtual std::string fileName() const { return getFileName(2, kind); }
  virtual bool hasOldFiles() const { return false; }
  virtual void forget() = 0;
  virtual engine::JsonError dataLoading(const std::string& text) = 0;
  virtual void oldDataLoading(const FileData& /*all*/) {}

  // Writes the file atomically. On failure it logs the reason and returns false; the next save then writes the data.
  static bool Save(const std::string& fileName, const std::string& text);

  const Kind kind;
  std::string path;  // the account's file; empty before the login
};
