// Completes the steps of tutorials, for the tour, tests and benches.
#pragma once

#include <functional>

namespace engine {
class App;
}

// Waits until the current step can be completed, also through a battle. False if no tutorial is left.
bool awaitStep(engine::App& app);
// Presses what the step highlights, or else anywhere. If it offers two heroes, chooses the left one.
void completeStep(engine::App& app);
// Completes all steps. `atEachStep` is called before each step is completed.
void followTutorial(engine::App& app, const std::function<void(int step)>& atEachStep = {});
