// A disk under the server's database that refuses what it is told to:
//
//   RefusingDisk disk;          // before the database is opened
//   disk.refuse(3);             // the third write from now on
#pragma once

#include <atomic>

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

  bool refusesNext();

 private:
  std::atomic<int> writes_ = 0, first_ = 0, last_ = 0;
};

// The first base of a test with a server, which finds the disk then.
struct WithDisk {
  RefusingDisk disk;
};
