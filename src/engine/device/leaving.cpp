#include "engine/device/leaving.h"

#include <SDL2/SDL.h>
#include <sys/time.h>

#include <csignal>
#include <cstdlib>
#include <utility>

namespace engine::leaving {

namespace {

itimerval patience{};
bool isWatching = false;
void (*tellLoop[NSIG])(int) = {};  // SDL's own handlers

void leave(int) { std::_Exit(EXIT_SUCCESS); }

void hear(int signal) {
  begin();
  tellLoop[signal](signal);
}

// Whoever started the program may have told it to overlook one.
void listenTo(int signal) {
  struct sigaction sdls{};
  sigaction(signal, nullptr, &sdls);
  if (sdls.sa_handler == SIG_DFL || sdls.sa_handler == SIG_IGN) return;
  tellLoop[signal] = sdls.sa_handler;
  std::signal(signal, hear);
}

}  // namespace

void watch(std::chrono::milliseconds longest) {
  patience.it_value = {longest.count() / 1000, longest.count() % 1000 * 1000};
  if (std::exchange(isWatching, true)) return;
  std::signal(SIGALRM, leave);
  for (const int signal : {SIGINT, SIGTERM}) listenTo(signal);
}

void begin() {
  itimerval left{};
  if (isWatching && getitimer(ITIMER_REAL, &left) == 0 && !timerisset(&left.it_value))
    setitimer(ITIMER_REAL, &patience, nullptr);
}

bool heed() {
  const std::unique_lock speaking(display, std::try_to_lock);
  if (!speaking) return false;
  if (!isWatching) return true;
  SDL_PumpEvents();  // what it hears waits for the next frame
  if (SDL_HasEvent(SDL_QUIT)) begin();
  return true;
}

}  // namespace engine::leaving
