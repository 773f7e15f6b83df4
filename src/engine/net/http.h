// Web requests. They travel on a thread of their own; replies arrive inside poll(), once a frame, on the main thread.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/net/form.h"

namespace engine::http {

struct Transfer;  // a request's state, shared by its handles

// One request. Copies speak of the same one; it goes on when nobody holds a copy, and its reply lives as long as the
// last. One made by itself is no request: done, and failed.
class Request {
 public:
  Request();
  explicit Request(std::shared_ptr<Transfer> shared);

  bool done() const;
  bool failed() const { return !error().empty(); }
  const std::string& error() const;       // empty when all is well; an HTTP status from 400 on is an error too
  int status() const;                     // 0 before there is a reply
  bool isReached() const;                 // whether there was anybody at all
  const std::string& refusedKey() const;  // of one who was there in the place of the server (engine/net/server_key.h)
  const std::string& body() const;
  std::optional<std::string> header(std::string_view name) const;  // see findHeader
  float progress() const;                                          // of the reply, 0 to 1

  void cancel();  // fails it at once unless it is done; whenDone is not called

 private:
  std::shared_ptr<Transfer> transfer_;
};

struct Options {
  Fields headers = {};
  std::function<void(const Request&)> whenDone = {};  // called inside poll(), also after a failure
  std::chrono::milliseconds timeLimit{0};             // for the whole exchange; 0: none
  std::size_t mostBytes = SIZE_MAX;  // it fails as soon as more comes, or more than any may have (engine/base/budget.h)
};

Request get(const std::string& address, Options options = {});
Request post(const std::string& address, const Fields& form, Options options = {});
// A multipart form: the fields, then each picture (PNG bytes) as a file named after its field.
Request postPictures(const std::string& address, const Fields& form, const Fields& pictures, Options options = {});

void poll();
bool busy();                                // whether requests are under way
void wait(std::chrono::milliseconds most);  // until poll() has a reply; returns at once unless busy
void cancelAll();

}  // namespace engine::http
