#include "data/user_data.h"

REGISTER(UserData)
