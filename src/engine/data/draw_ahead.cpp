#include "engine/data/draw_ahead.h"

#include <malloc.h>

#include <future>
#include <memory>

#include "engine/base/worker.h"

namespace engine {

namespace {

std::unique_ptr<Worker> worker;

// Pictures come and go by the megabyte. Among the small things they would leave gaps that nothing fills again, so each
// large piece gets memory of its own, which the system takes back. The rest is kept, for all threads.
void arrangeMemory() {
  mallopt(M_ARENA_MAX, 1);
  mallopt(M_MMAP_THRESHOLD, 64 << 10);
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  mallopt(M_TOP_PAD, 4 << 20);
}

}  // namespace

DrawingAhead::DrawingAhead() {
  arrangeMemory();
  worker = std::make_unique<Worker>();
}

DrawingAhead::~DrawingAhead() { worker.reset(); }

std::function<PackedBitmap()> drawnAhead(std::function<PackedBitmap()> draw) {
  if (!worker) return draw;
  // Runs on the first thread that waits for it.
  const auto picture = std::make_shared<std::shared_future<PackedBitmap>>(std::async(std::launch::deferred, draw));
  worker->add([wanted = std::weak_ptr(picture)] {
    if (const auto stillWanted = wanted.lock()) stillWanted->wait();
  });
  return [picture] { return picture->get(); };
}

bool isAllDrawnAhead() { return worker && worker->isIdle(); }

}  // namespace engine
