#include "engine/data/draw_ahead.h"

#include <malloc.h>

#include <future>
#include <memory>

#include "engine/base/worker.h"

namespace engine {

namespace {

std::unique_ptr<Worker> worker;

// Configures malloc for pictures, which allocate and free megabytes. Blocks of up to 8 MB reuse memory, because new
// pages are slow: with a mapping of its own for each picture, a view takes several times as long to open. Larger blocks
// get one, as they would fragment the heap. All threads share one arena.
void arrangeMemory() {
  mallopt(M_ARENA_MAX, 1);
  mallopt(M_MMAP_THRESHOLD, 8 << 20);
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
  // Deferred: runs on the first thread that waits for the result.
  const auto picture = std::make_shared<std::shared_future<PackedBitmap>>(std::async(std::launch::deferred, draw));
  worker->add([wanted = std::weak_ptr(picture)] {
    if (const auto stillWanted = wanted.lock()) stillWanted->wait();
  });
  return [picture] { return picture->get(); };
}

bool isAllDrawnAhead() { return worker && worker->isIdle(); }

}  // namespace engine
