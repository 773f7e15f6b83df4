// pack SOURCE TARGET: packs the content folders in SOURCE into the packages that the patch server offers.
#include <cstdio>
#include <exception>

#include "engine/data/pack.h"

int main(int count, char** arguments) {
  if (count != 3) {
    std::fputs("usage: pack SOURCE TARGET\n", stderr);
    return 2;
  }
  try {
    std::printf("%d packages written\n", engine::packContent(arguments[1], arguments[2]));
    return 0;
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "pack: %s\n", problem.what());
    return 1;
  }
}
