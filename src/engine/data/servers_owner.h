// Whether packages come from our own server or from somebody else's.
#pragma once

#include "engine/data/assets.h"
#include "engine/opener/sender.h"

namespace engine {

void setServersOwner(opener::Sender owner);
// Archives come from the server, folders lie on this machine.
opener::Sender senderOf(const FileSource& files);

}  // namespace engine
