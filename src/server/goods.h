// Goods: what the server adds to an account or takes from it.
#pragma once

#include "data/player/add_resource_data.h"

using Goods = AddResourceData;
