// The way of web requests over the network: on a thread of their own, so that no frame waits. For http.cpp alone.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/net/http.h"
#include "engine/net/passage.h"

namespace engine::http {

struct Reply {
  int status = 0;
  std::string error;
  std::string body;
  Fields headers;
  std::string refusedKey;
  bool isReached = false;
};

struct Transfer {
  enum class Kind { Get, Form, Multipart };

  // What to send; fixed from the start on.
  Kind kind = Kind::Get;
  std::string address;
  Fields form;
  Fields pictures;
  Options options;  // of which whenDone is the main thread's
  Passage passage;
  std::string expectedKey;  // see expectedKeyOf

  // The network thread's, until it hands the transfer back.
  Reply incoming;

  // The main thread's.
  bool done = false;
  Reply reply;

  // Written by the one, read by the other.
  std::atomic<float> progress = 0;
  std::atomic<bool> cancelled = false;
};

void startTransfer(std::shared_ptr<Transfer> transfer);
void stopCancelledTransfers();
std::vector<std::shared_ptr<Transfer>> takeFinishedTransfers();
void waitForTransfers(std::chrono::milliseconds most);  // until one is finished

}  // namespace engine::http
