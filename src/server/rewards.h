#pragma once
#include "server/account.h"
namespace rewards {
Goods attendance(int day);
}
