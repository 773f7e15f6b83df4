// A disk under the server's database that refuses what it is told to:
//
//   RefusingDisk disk;          // before the database is opened
//   disk.refuse(3);             // the third write from now on
#pragma once

#include <atomic>
#include <cerrno>
#include <cstdint>

class RefusingDisk {
 public:
  RefusingDisk();
  ~RefusingDisk();

  int writes() const { return writes_; }  // and flushes, so far
  void refuse(int which, int many = 1) {
    first_ = writes_ + which;
    last_ = first_ + many - 1;
  }
  void refuseAll() { refuse(1, 1'000'000'000); }
  void obey() { first_ = last_ = 0; }
  int cause = ENOSPC;  // of files that can't grow
  // For files to grow. Without others, room that a file gives back can be used again.
  void leave(std::int64_t bytes, bool hasOthers = true) {
    room_ = bytes;
    hasOthers_ = hasOthers;
  }

  bool refusesNext();
  bool gives(std::int64_t bytes);
  void takeBack(std::int64_t bytes) {
    if (!hasOthers_) room_ += bytes;
  }

 private:
  std::atomic<int> writes_ = 0, first_ = 0, last_ = 0;
  std::atomic<std::int64_t> room_ = INT64_MAX;
  std::atomic<bool> hasOthers_ = true;
};

// The first base of a test with a server, which finds the disk then.
struct WithDisk {
  RefusingDisk disk;
};
