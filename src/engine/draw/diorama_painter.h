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

  int divide(Rect area, Bitmap& target);
  template <auto paintItem, class Item>
  void add(const Item& item, int step, float distance);
  void collect(const DioramaFrame& frame);

  // Some rows of the picture. Each strip is painted as if it were alone, so their number changes no pixel.
  struct Strip {
    Raster raster;
    ShapeScratch scratch;
  };
  static std::vector<Strip> strips_;
  static std::vector<Entry> entries_;
};

}  // namespace engine
