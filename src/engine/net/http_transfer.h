// Carries HTTP requests by libcurl, on a thread of its own. Only http.cpp includes this.
#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "engine/net/http.h"
#include "engine/net/network_faults.h"

namespace engine::http {

struct Reply {
  int status = 0;
  std::string error;
  std::string body;
  Fields headers;
  bool isReached = false, isKeyRefused = false;
};

struct Transfer {
  enum class Kind { Get, Form, Multipart };

  // The request; constant once it has started.
  Kind kind = Kind::Get;
  std::string address;
  Fields form;
  Fields pictures;
  Options options;  // whenDone belongs to the main thread
  NetworkFault fault;
  std::string serverKey;  // see expectedKeyOf

  // Belongs to the network thread until the transfer is finished.
  Reply incoming;

  // These belong to the main thread.
  bool done = false;
  Reply reply;

  // These are shared by both threads.
  std::atomic<float> progress = 0;
  std::atomic<bool> cancelled = false;
};

void startTransfer(std::shared_ptr<Transfer> transfer);
void stopCancelledTransfers();
std::vector<std::shared_ptr<Transfer>> takeFinishedTransfers();
void waitForTransfers(std::chrono::milliseconds most);  // returns once one is finished

}  // namespace engine::http
