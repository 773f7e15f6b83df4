// Another colour for what a figure wears.
#pragma once

#include "engine/draw/bitmap.h"

namespace engine {

// The mask is found in the picture: the hue that covers most of it, those of skin, wood and gold aside. Its lights and
// folds stay. The dye's alpha says how much of it is taken.
Bitmap dyed(const Bitmap& figure, Color dye);

}  // namespace engine
