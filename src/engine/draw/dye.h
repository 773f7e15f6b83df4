// Changes the colour of a figure's clothes.
#pragma once

#include "engine/draw/bitmap.h"

namespace engine {

// Dyes the hue that covers most of the picture, apart from those of skin, wood and gold. Light and folds stay visible.
// The dye's alpha is its strength.
Bitmap dyed(const Bitmap& figure, Color dye);

}  // namespace engine
