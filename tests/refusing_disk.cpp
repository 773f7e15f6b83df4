#include "refusing_disk.h"

#include <sqlite3.h>

#include <new>

namespace {

RefusingDisk* disk = nullptr;
sqlite3_vfs* usual = nullptr;

// SQLite allocates the memory for both files, with the real one behind this one.
struct File : sqlite3_file {
  sqlite3_file* real() const { return reinterpret_cast<sqlite3_file*>(const_cast<File*>(this) + 1); }
};
const File& fileOf(sqlite3_file* file) { return *static_cast<File*>(file); }

template <auto method, class... Arguments>
int pass(sqlite3_file* file, Arguments... arguments) {
  sqlite3_file* const real = fileOf(file).real();
  return (real->pMethods->*method)(real, arguments...);
}

template <auto method, class... Arguments>
int passUnlessRefused(sqlite3_file* file, Arguments... arguments) {
  return disk->refusesNext() ? SQLITE_IOERR_WRITE : pass<method>(file, arguments...);
}

using M = sqlite3_io_methods;

void passBarrier(sqlite3_file* file) { fileOf(file).real()->pMethods->xShmBarrier(fileOf(file).real()); }

const M methods{.iVersion = 2,
                .xClose = pass<&M::xClose>,
                .xRead = pass<&M::xRead, void*, int, sqlite3_int64>,
                .xWrite = passUnlessRefused<&M::xWrite, const void*, int, sqlite3_int64>,
                .xTruncate = passUnlessRefused<&M::xTruncate, sqlite3_int64>,
                .xSync = passUnlessRefused<&M::xSync, int>,
                .xFileSize = pass<&M::xFileSize, sqlite3_int64*>,
                .xLock = pass<&M::xLock, int>,
                .xUnlock = pass<&M::xUnlock, int>,
                .xCheckReservedLock = pass<&M::xCheckReservedLock, int*>,
                .xFileControl = pass<&M::xFileControl, int, void*>,
                .xSectorSize = pass<&M::xSectorSize>,
                .xDeviceCharacteristics = pass<&M::xDeviceCharacteristics>,
                .xShmMap = pass<&M::xShmMap, int, int, int, void volatile**>,
                .xShmLock = pass<&M::xShmLock, int, int, int>,
                .xShmBarrier = passBarrier,
                .xShmUnmap = pass<&M::xShmUnmap, int>,
                .xFetch = nullptr,
                .xUnfetch = nullptr};

int open(sqlite3_vfs*, const char* name, sqlite3_file* opened, int flags, int* outFlags) {
  const File& file = *new (opened) File();
  const int result = usual->xOpen(usual, name, file.real(), flags, outFlags);
  opened->pMethods = file.real()->pMethods ? &methods : nullptr;
  return result;
}

sqlite3_vfs refusing;

}  // namespace

RefusingDisk::RefusingDisk() {
  usual = sqlite3_vfs_find(nullptr);
  refusing = *usual;
  refusing.szOsFile += int(sizeof(File));
  refusing.zName = "refusing";
  refusing.xOpen = open;
  disk = this;
  sqlite3_vfs_register(&refusing, 1);
}

RefusingDisk::~RefusingDisk() {
  sqlite3_vfs_unregister(&refusing);
  disk = nullptr;
}

bool RefusingDisk::refusesNext() {
  const int number = ++writes_;
  return number >= first_ && number <= last_;
}
