// Paints dioramas into pixels, on the processor alone, the same on every machine.
#pragma once

#include "engine/draw/camera_view.h"
#include "engine/draw/diorama.h"
#include "engine/draw/diorama_frame.h"
#include "engine/draw/raster.h"

#include <cstddef>
#include <vector>

namespace engine {

// Its memory is kept, so that painting every frame no longer allocates, and shared, since one paints after the other.
class DioramaPainter {
 public:
  void paint(const Diorama& diorama, const CameraView& view, Bitmap& target);

 private:
  struct Entry {
    int step;
    float distance;
    std::size_t number;  // keeps things at one distance in the order of their lists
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
