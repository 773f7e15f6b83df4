/*
 * Keeps account of HTTP requests from send to reply, while the transfers themselves run elsewhere.
 * send() puts a transfer into the pending set and starts it; poll() collects the finished ones in
 * `arrived` and passes those that are due to finish(), which publishes the reply and calls
 * whenDone. A Request is a handle that shares the transfer, so its copies see the same state.
 * Replies and their callbacks come only through poll(), so it has to be called repeatedly. Leaving
 * the pending set marks the end of a request, whether by finish() or cancel().
 */
#include "engine/net/http.h"

#include <algorithm>
#include <set>

#include "engine/base/log.h"
#include "engine/net/address.h"
#include "engine/net/http_transfer.h"
#include "engine/net/server_key.h"

namespace engine::http {

namespace {

// The set shares ownership, so a request goes on even if the caller drops its Request.
std::set<std::shared_ptr<Transfer>>& pendingTransfers() {
  static std::set<std::shared_ptr<Transfer>> transfers;
  return transfers;
}

std::function<NetworkFault(const std::string&)> faults;
std::vector<std::shared_ptr<Transfer>> arrived;  // finished, but their replies may not be due yet (NetworkFault::isDue)

Request send(Transfer::Kind kind, const std::string& address, const Fields& form, const Fields& pictures,
             Options options) {
  const auto transfer = std::make_shared<Transfer>();
  transfer->kind = kind;
  transfer->address = address;
  transfer->form = form;
  transfer->pictures = pictures;
  transfer->options = std::move(options);
  if (const std::optional<Address> to = Address::read(address)) transfer->serverKey = expectedKeyOf(*to);
  // The fault is chosen once, here; a later setNetworkFaults() doesn't affect requests already
  // sent.
  if (faults) transfer->fault = faults(address);
  pendingTransfers().insert(transfer);
  // A transfer that skips the network still waits in `arrived` for poll(), so whenDone never runs
  // before the caller has its Request.
  if (transfer->fault.reachesServer)
    startTransfer(transfer);
  else
    arrived.push_back(transfer);
  return Request(transfer);
}

void finish(const std::shared_ptr<Transfer>& transfer) {
  // Also reached when a callback earlier in the same poll() has cancelled this transfer, which
  // poll() still holds in its `due` list.
  if (pendingTransfers().erase(transfer) == 0) return;  // the request was cancelled
  transfer->reply = std::move(transfer->incoming);
  transfer->done = true;
  // A simulated error or body replaces the whole reply, headers included, even if the server has
  // answered.
  if (const NetworkFault& fault = transfer->fault; !fault.error.empty() || !fault.body.empty())
    transfer->reply = {.status = 200, .error = fault.error, .body = fault.body, .isReached = true};

  // The log gets the address without its query, which may hold a player's data.
  const std::string place = transfer->address.substr(0, transfer->address.find_first_of("?#"));
  const Reply& reply = transfer->reply;
  if (!reply.error.empty()) logWarning(place + ": " + reply.error);
  // Taking the callback out first makes it run once and frees what it captured afterwards. A
  // callback that holds its own Request would otherwise keep the transfer alive in a cycle.
  if (const auto call = std::exchange(transfer->options.whenDone, nullptr))
    guarded("reply of " + place, [&] { call(Request(transfer)); });
}

}  // namespace

Request::Request() : transfer_(std::make_shared<Transfer>()) {
  transfer_->done = true;
  transfer_->reply.error = "no request";
}

Request::Request(std::shared_ptr<Transfer> shared) : transfer_(std::move(shared)) {}

bool Request::done() const { return transfer_->done; }
const std::string& Request::error() const { return transfer_->reply.error; }
int Request::status() const { return transfer_->reply.status; }
bool Request::isReached() const { return transfer_->reply.isReached; }
bool Request::isKeyRefused() const { return transfer_->reply.isKeyRefused; }
const std::string& Request::body() const { return transfer_->reply.body; }
float Request::progress() const { return done() ? 1 : transfer_->progress.load(); }

std::optional<std::string> Request::header(std::string_view name) const {
  return findHeader(transfer_->reply.headers, name);
}

void Request::cancel() {
  // Once a request has finished or been cancelled this does nothing, so a reply that has been
  // delivered stays intact.
  if (pendingTransfers().erase(transfer_) == 0) return;
  transfer_->done = true;
  transfer_->reply.error = "cancelled";
  transfer_->options.whenDone = nullptr;
  transfer_->cancelled = true;
  // The transfer may already have arrived and be waiting to become due; left here, it would
  // distort the count in busy().
  std::erase(arrived, transfer_);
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

void setNetworkFaults(std::function<NetworkFault(const std::string&)> given) { faults = std::move(given); }

void poll() {
  for (const auto& transfer : takeFinishedTransfers()) arrived.push_back(transfer);
  const auto isDue = [](const auto& transfer) { return !transfer->fault.isDue || transfer->fault.isDue(); };
  // Moves the due transfers to the back, keeping the order within both groups: with A and C due,
  // A, B, C becomes B, A, C.
  const auto firstDue = std::stable_partition(arrived.begin(), arrived.end(), std::not_fn(isDue));
  // The due ones are copied and removed before any callback runs, because a callback may send or
  // cancel requests and so change `arrived`.
  const std::vector<std::shared_ptr<Transfer>> due(firstDue, arrived.end());
  arrived.erase(firstDue, arrived.end());
  for (const auto& transfer : due) finish(transfer);
}

// Arrived transfers stay pending until finish(). With three pending and three arrived, only isDue
// holds them back, and waiting for the network would bring nothing.
bool busy() { return pendingTransfers().size() > arrived.size(); }

void wait(std::chrono::milliseconds most) {
  if (busy()) waitForTransfers(most);
}

void cancelAll() {
  while (!pendingTransfers().empty()) Request(*pendingTransfers().begin()).cancel();
}

}  // namespace engine::http
