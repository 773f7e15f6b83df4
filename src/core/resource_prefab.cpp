#include "core/resource_prefab.h"

REGISTER(ResourcePrefab)
