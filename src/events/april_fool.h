// The April fool's page of the event popup. Its targets are the count of battles, the button for the gift, and the text
// that names the day's mode. The box is a button of the lobby, which only its template knows.
#pragma once

#include "events/event_pages.h"

void OnInitActionAprilFool(const CommonEventManager::Targets& list);
void OnClickActionAprilFool(const CommonEventManager::Targets& list);
