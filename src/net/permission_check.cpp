#include "net/permission_check.h"

REGISTER(PermissionCheck)
