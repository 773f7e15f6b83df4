#include "modes/campaign/world/event_stage.h"

#include "lobby/not_yet.h"

REGISTER(EventStage)

void EventStage::OnClick() { TellNotYetWritten(); }
