// Lets chosen writes of the server's database fail:
//
//   RefusingDisk disk;          // before the database is opened
//   disk.refuse(3);             // only the third write from now
#pragma once

#include <atomic>

class RefusingDisk {
 public:
  RefusingDisk();
  ~RefusingDisk();

  int writes() const { return writes_; }  // number of writes and flushes so far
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

// First base class of a test with a server, so that the disk exists before the server starts.
struct WithDisk {
  RefusingDisk disk;
};
