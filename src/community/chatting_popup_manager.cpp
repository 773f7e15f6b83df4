/*
 * Registers ChattingPopupManager, whose methods have empty bodies in the header.
 */
#include "community/chatting_popup_manager.h"

REGISTER(ChattingPopupManager)
