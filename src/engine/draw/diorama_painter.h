// Paints dioramas into bitmaps on the CPU, so that they look the same on every machine.
#pragma once

#include "engine/draw/camera_view.h"
#include "engine/draw/diorama.h"
#include "engine/draw/diorama_frame.h"
#include "engine/draw/raster.h"

#include <cstddef>
#include <vector>

namespace engine {

// The buffers are kept between frames, to avoid allocations, and shared by all painters, as only one paints at a time.
class DioramaPainter {
 public:
  void paint(const Diorama& diorama, const CameraView& view, Bitmap& target);

 private:
  struct Entry {
    int step;
    float distance;
    std::size_t number;  // things at the same distance are drawn in this order
    void (*paint)(const DioramaFrame& frame, const void* item);
    const void* item;
  };

  template <auto paintItem, class Item>
  void add(const Item& item, int step, float distance);
  void collect(const DioramaFrame& frame);

  static Raster raster_;
  static ShapeScratch scratch_;
  static std::vector<Entry> entries_;
};

}  // namespace engine
