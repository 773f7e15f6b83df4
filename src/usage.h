// What --help says. ./run reads it from here, so that it need not build first.
#pragma once

constexpr const char* usage = R"(usage: ./run [OPTION...]

  --size WIDTHxHEIGHT   of the window, from 640x360 to 7680x4320
  --full-screen         which F11 and Alt+Enter also switch on and off
  --data FOLDER         keeps settings and the local server's accounts there
  --server HOST:PORT/KEY  plays at a friend's server instead of its own; --serve prints that address there
  --serve PORT          is the server alone, also for friends, until it is interrupted
  --developer           anybody may log in as anybody, by nickname
  --scene NAME          opens another scene than the first, with all content at hand

  --tour FOLDER         plays by itself without a display and saves pictures there;
                        fails on any warning, missing text or fault of layout
  --road NAME           only this road of the tour
  --language CODE       only in that language
  --roads, --languages  list them

  --version
  --help
)";
