// opener: turns pictures and sounds into pixels and samples for the client, which starts it
// (engine/opener/opener.h). Whatever a file makes of it, it can do no harm: it reaches neither files nor the network.
#include <sys/mman.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <exception>
#include <new>
#include <string>
#include <vector>

#include "engine/audio/sound_file.h"
#include "engine/base/budget.h"
#include "engine/draw/picture_file.h"
#include "engine/opener/request.h"
#include "opener/clear_memory.h"
#include "opener/confinement.h"

using namespace engine;
using namespace engine::opener;

namespace {

// Within the memory that the client sees as well. What a file holds takes the place of the file.
void openPicture(const Request& request, char* shared, Reply& reply) {
  readPicture({shared, request.bytes}, request.width, request.height, [&](int width, int height) {
    reply.width = width;
    reply.height = height;
    return reinterpret_cast<std::uint32_t*>(shared);
  });
}

void openSound(const Request& request, char* shared, Reply& reply) {
  const std::vector<std::int16_t> samples = readSound({shared, request.bytes});
  reply.bytes = std::uint32_t(samples.size() * sizeof samples[0]);
  std::memcpy(shared, samples.data(), reply.bytes);
}

Reply answer(const Request& request, char* shared) {
  Reply reply;
  try {
    (request.kind == Request::Picture ? openPicture : openSound)(request, shared, reply);
  } catch (const std::bad_alloc&) {
    std::snprintf(reply.problem, sizeof reply.problem, "it takes too much memory");
  } catch (const std::exception& problem) {
    std::snprintf(reply.problem, sizeof reply.problem, "%s", problem.what());
  }
  return reply;
}

void tell(const Reply& reply) {
  if (write(itsLine, &reply, sizeof reply) != sizeof reply) _exit(1);
}

}  // namespace

int main() {
  clearMemory();
  void* const shared = mmap(nullptr, budget::sharedMemory, PROT_READ | PROT_WRITE, MAP_SHARED, itsMemory, 0);
  if (shared == MAP_FAILED) return 1;
  confine();
  tell({});
  for (Request request; read(itsLine, &request, sizeof request) == sizeof request;)
    tell(answer(request, static_cast<char*>(shared)));
  _exit(0);
}
