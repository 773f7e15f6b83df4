#include "opener/confinement.h"

#include <fcntl.h>
#include <malloc.h>
#include <seccomp.h>
#include <sys/resource.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <initializer_list>

#include "engine/base/budget.h"
#include "engine/opener/request.h"

namespace {

// A process that isn't confined must not open anything.
void demand(bool isDone) {
  if (!isDone) _exit(1);
}

void limit(decltype(RLIMIT_AS) what, rlim_t most) {
  const rlimit both{most, most};
  setrlimit(what, &both);
}

// The program and its libraries, which take no memory of their own.
rlim_t addressesInUse() {
  unsigned long pages = 0;
  if (FILE* const file = std::fopen("/proc/self/statm", "r")) {
    if (std::fscanf(file, "%lu", &pages) != 1) pages = 0;
    std::fclose(file);
  }
  return pages * rlim_t(sysconf(_SC_PAGESIZE));
}

// Whatever it does then. The system sends this signal when the other end closes. Libraries write their warnings there,
// which nobody reads: a full line must not stop them.
void endWithClient() {
  demand(fcntl(engine::opener::itsLife, F_SETOWN, getpid()) == 0 &&
         fcntl(engine::opener::itsLife, F_SETSIG, SIGKILL) == 0 &&
         fcntl(engine::opener::itsLife, F_SETFL, O_ASYNC | O_NONBLOCK) == 0);
}

// What remains is what working in memory takes. All else fails as if it weren't permitted.
void forbidCalls() {
  const scmp_filter_ctx filter = seccomp_init(SCMP_ACT_ERRNO(EPERM));
  demand(filter);
  for (const int call :
       {SCMP_SYS(read), SCMP_SYS(write), SCMP_SYS(pread64), SCMP_SYS(mmap), SCMP_SYS(munmap), SCMP_SYS(mremap),
        SCMP_SYS(madvise), SCMP_SYS(brk), SCMP_SYS(futex), SCMP_SYS(clock_gettime), SCMP_SYS(exit_group)})
    seccomp_rule_add(filter, SCMP_ACT_ALLOW, call, 0);
  demand(seccomp_load(filter) == 0);
  seccomp_release(filter);
}

}  // namespace

void confine() {
  limit(RLIMIT_AS, addressesInUse() + engine::budget::openingMemory);
  limit(RLIMIT_FSIZE, engine::budget::sharedMemory);
  limit(RLIMIT_CPU, engine::budget::secondsOfAProcess);
  limit(RLIMIT_NOFILE, 0);
  limit(RLIMIT_NPROC, 0);
  limit(RLIMIT_CORE, 0);
  endWithClient();
  forbidCalls();
}
