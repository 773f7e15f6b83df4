// Tests and roads that are about something else begin in a lobby with nothing in front of it.
#pragma once

namespace engine {
class App;
}

// Closes, one after the other, whatever has opened by itself since the login.
void closeLoginPopups(engine::App& app);
