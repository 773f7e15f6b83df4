#include "engine/net/http.h"

#include <set>

#include "engine/base/log.h"
#include "engine/net/http_transfer.h"

namespace engine::http {

namespace {

std::set<std::shared_ptr<Transfer>>& underWay() {
  static std::set<std::shared_ptr<Transfer>> transfers;
  return transfers;
}

Request send(Transfer::Kind kind, const std::string& address, const Fields& form, const Fields& pictures,
             Options options) {
  const auto transfer = std::make_shared<Transfer>();
  transfer->kind = kind;
  transfer->address = address;
  transfer->form = form;
  transfer->pictures = pictures;
  transfer->options = std::move(options);
  underWay().insert(transfer);
  startTransfer(transfer);
  return Request(transfer);
}

void finish(const std::shared_ptr<Transfer>& transfer) {
  if (underWay().erase(transfer) == 0) return;  // cancelled
  transfer->reply = std::move(transfer->incoming);
  transfer->done = true;

  // The query may hold a player's data.
  const std::string place = transfer->address.substr(0, transfer->address.find_first_of("?#"));
  if (!transfer->reply.error.empty()) logWarning(place + ": " + transfer->reply.error);
  if (const auto call = std::exchange(transfer->options.whenDone, nullptr))
    guarded("reply of " + place, [&] { call(Request(transfer)); });
}

}  // namespace

Request::Request() : transfer(std::make_shared<Transfer>()) {
  transfer->done = true;
  transfer->reply.error = "no request";
}

Request::Request(std::shared_ptr<Transfer> shared) : transfer(std::move(shared)) {}

bool Request::done() const { return transfer->done; }
const std::string& Request::error() const { return transfer->reply.error; }
int Request::status() const { return transfer->reply.status; }
const std::string& Request::body() const { return transfer->reply.body; }
float Request::progress() const { return done() ? 1 : transfer->progress.load(); }

std::optional<std::string> Request::header(std::string_view name) const {
  return findHeader(transfer->reply.headers, name);
}

void Request::cancel() {
  if (underWay().erase(transfer) == 0) return;
  transfer->done = true;
  transfer->reply.error = "cancelled";
  transfer->options.whenDone = nullptr;
  transfer->cancelled = true;
  stopCancelledTransfers();
}

Request get(const std::string& address, Options options) {
  return send(Transfer::Kind::Get, address, {}, {}, std::move(options));
}

Request post(const std::string& address, const Fields& form, Options options) {
  return send(Transfer::Kind::Form, address, form, {}, std::move(options));
}

Request postPictures(const std::string& address, const Fields& form, const Fields& pictures, Options options) {
  return send(Transfer::Kind::Multipart, address, form, pictures, std::move(options));
}

void poll() {
  for (const auto& transfer : takeFinishedTransfers()) finish(transfer);
}

bool busy() { return !underWay().empty(); }

void wait(std::chrono::milliseconds most) {
  if (busy()) waitForTransfers(most);
}

void cancelAll() {
  while (busy()) Request(*underWay().begin()).cancel();
}

}  // namespace engine::http
