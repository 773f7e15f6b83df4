// A player who does as the tutorials say, for the tour, the tests and the benches.
#pragma once

#include <functional>

namespace engine {
class App;
}

// Until the step on the screen can be completed, or no tutorial is left; then false. It outlasts a battle.
bool awaitStep(engine::App& app);
// Touches what is lit, or else anywhere. Of two heroes it takes the left one.
void completeStep(engine::App& app);
// To the end of the tutorial. `atEachStep` is called before the touch.
void followTutorial(engine::App& app, const std::function<void(int step)>& atEachStep = {});
