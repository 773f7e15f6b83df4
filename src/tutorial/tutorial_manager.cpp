#include "tutorial/tutorial_manager.h"

REGISTER(TutorialManager)
