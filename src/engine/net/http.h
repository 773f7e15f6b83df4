// The client's HTTP requests. They run on a thread of their own; replies arrive inside poll(), on the main thread.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/net/form.h"

namespace engine::http {

struct Transfer;

// Handle of a request. Copies share the request, which continues even if all of them are destroyed. A
// default-constructed handle has failed.
class Request {
 public:
  Request();
  explicit Request(std::shared_ptr<Transfer> shared);

  bool done() const;
  bool failed() const { return !error().empty(); }
  const std::string& error() const;  // empty if there is none; an HTTP status from 400 on is an error, too
  int status() const;                // 0 if there is no reply
  bool isReached() const;            // whether a server was reached; false after a timeout, too
  bool isKeyRefused() const;         // whether the server refused the client, which doesn't know its key (server_key.h)
  const std::string& body() const;
  std::optional<std::string> header(std::string_view name) const;  // see findHeader
  float progress() const;                                          // of the reply's download, 0 to 1

  void cancel();  // makes the request fail at once, unless it is done; whenDone isn't called

 private:
  std::shared_ptr<Transfer> transfer_;
};

struct Options {
  Fields headers = {};
  std::function<void(const Request&)> whenDone = {};  // called inside poll(), also after a failure
  std::chrono::milliseconds timeLimit{0};             // of the whole exchange; 0: no limit
};

Request get(const std::string& address, Options options = {});
Request post(const std::string& address, const Fields& form, Options options = {});
// A multipart form: the fields, then each picture (PNG bytes) as a file named after its field.
Request postPictures(const std::string& address, const Fields& form, const Fields& pictures, Options options = {});

void poll();
bool busy();                                // whether requests are pending
void wait(std::chrono::milliseconds most);  // until poll() has a reply; returns at once unless busy
void cancelAll();

}  // namespace engine::http
