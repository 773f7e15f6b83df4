#include "core/assets/resource_prefab.h"

REGISTER(ResourcePrefab)
