#include "engine/net/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <exception>
#include <unordered_map>

#include "engine/base/log.h"

namespace engine::http {

namespace {

constexpr long mostRedirects = 10;
constexpr std::size_t largestBody = std::size_t(1) << 30;  // far above any content package

template <auto release>
struct Release {
  template <class Resource>
  void operator()(Resource* resource) const {
    release(resource);
  }
};

// What a request needs only while it is under way.
struct Wire {
  std::string form;
  char errorText[CURL_ERROR_SIZE] = "";
  std::unique_ptr<curl_slist, Release<curl_slist_free_all>> headers;
  std::unique_ptr<curl_mime, Release<curl_mime_free>> parts;
  std::unique_ptr<CURL, Release<curl_easy_cleanup>> handle{curl_easy_init()};  // last: it uses the others until it goes
};

}  // namespace

struct Transfer {
  std::unique_ptr<Wire> wire = {};  // none when done
  std::string address = {};         // for the log: without the query, which may hold a player's data
  std::function<void(const Request&)> whenDone = {};

  int status = 0;
  std::string error = {};
  std::string body = {};
  Fields headers = {};
};

namespace {

struct Client {
  CURLM* multi = nullptr;
  std::unordered_map<CURL*, std::shared_ptr<Transfer>> underWay;
};

// Never destroyed: what requests hold may be older than the first of them.
Client& client() {
  static Client& shared = *[] {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    return new Client{curl_multi_init(), {}};
  }();
  return shared;
}

std::size_t receive(const char* bytes, std::size_t, std::size_t count, Transfer* transfer) {
  std::string& body = transfer->body;
  if (count > largestBody - body.size()) return 0;  // which fails the request
  if (body.empty()) {
    curl_off_t length = 0;
    curl_easy_getinfo(transfer->wire->handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    body.reserve(std::size_t(std::clamp<curl_off_t>(length, 0, largestBody)));
  }
  body.append(bytes, count);
  return count;
}

std::shared_ptr<Transfer> prepare(const std::string& address, Options options) {
  auto transfer = std::make_shared<Transfer>();
  transfer->address = address.substr(0, address.find_first_of("?#"));
  transfer->whenDone = std::move(options.whenDone);
  transfer->wire = std::make_unique<Wire>();
  Wire& wire = *transfer->wire;

  // Without the last line a large form would wait a second for the server to ask for its body.
  options.headers.emplace_back("Expect", "");
  for (const auto& [name, value] : options.headers) {
    const std::string line = name + ": " + value;
    wire.headers.reset(curl_slist_append(wire.headers.release(), line.c_str()));
  }

  CURL* const handle = wire.handle.get();
  curl_easy_setopt(handle, CURLOPT_URL, address.c_str());
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(handle, CURLOPT_MAXREDIRS, mostRedirects);
  curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, long(options.timeLimit.count()));
  curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // cancelling doesn't wait for a name that is being looked up
  curl_easy_setopt(handle, CURLOPT_HTTPHEADER, wire.headers.get());
  curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, wire.errorText);
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &receive);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
  return transfer;
}

Request send(std::shared_ptr<Transfer> transfer) {
  CURL* const handle = transfer->wire->handle.get();
  curl_multi_add_handle(client().multi, handle);
  client().underWay[handle] = transfer;
  return Request(std::move(transfer));
}

void takeOffTheWire(Transfer& transfer) {
  CURL* const handle = transfer.wire->handle.get();
  curl_multi_remove_handle(client().multi, handle);
  transfer.wire.reset();
  client().underWay.erase(handle);
}

void readReply(Transfer& transfer, CURLcode result) {
  CURL* const handle = transfer.wire->handle.get();
  long status = 0;
  curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
  transfer.status = int(status);
  constexpr int lastReply = -1;  // after redirects
  for (const curl_header* header = nullptr;
       (header = curl_easy_nextheader(handle, CURLH_HEADER, lastReply, const_cast<curl_header*>(header)));)
    transfer.headers.emplace_back(header->name, header->value);

  if (result != CURLE_OK)
    transfer.error = *transfer.wire->errorText ? transfer.wire->errorText : curl_easy_strerror(result);
  else if (status >= 400)
    transfer.error = "HTTP status " + std::to_string(status);
}

void finish(std::shared_ptr<Transfer> transfer, CURLcode result) {
  readReply(*transfer, result);
  takeOffTheWire(*transfer);
  if (!transfer->error.empty()) logWarning(transfer->address + ": " + transfer->error);
  if (const auto call = std::exchange(transfer->whenDone, nullptr))
    guarded("reply of " + transfer->address, [&] { call(Request(transfer)); });
}

}  // namespace

Request::Request() {
  static const auto none = std::make_shared<Transfer>(Transfer{.error = "no request"});
  transfer = none;
}

Request::Request(std::shared_ptr<Transfer> shared) : transfer(std::move(shared)) {}

bool Request::done() const { return !transfer->wire; }
const std::string& Request::error() const { return transfer->error; }
int Request::status() const { return transfer->status; }
const std::string& Request::body() const { return transfer->body; }
std::optional<std::string> Request::header(std::string_view name) const { return findHeader(transfer->headers, name); }

float Request::progress() const {
  if (done()) return 1;
  CURL* const handle = transfer->wire->handle.get();
  curl_off_t length = 0;
  curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
  return length <= 0 ? 0 : std::min(1.f, float(transfer->body.size()) / float(length));
}

void Request::cancel() {
  if (done()) return;
  takeOffTheWire(*transfer);
  transfer->error = "cancelled";
  transfer->whenDone = nullptr;
}

Request get(const std::string& address, Options options) { return send(prepare(address, std::move(options))); }

Request post(const std::string& address, const Fields& form, Options options) {
  auto transfer = prepare(address, std::move(options));
  Wire& wire = *transfer->wire;
  wire.form = writeForm(form);
  curl_easy_setopt(wire.handle.get(), CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(wire.form.size()));
  curl_easy_setopt(wire.handle.get(), CURLOPT_POSTFIELDS, wire.form.c_str());
  return send(std::move(transfer));
}

Request postPictures(const std::string& address, const Fields& form, const Fields& pictures, Options options) {
  auto transfer = prepare(address, std::move(options));
  Wire& wire = *transfer->wire;
  wire.parts.reset(curl_mime_init(wire.handle.get()));
  const auto addPart = [&](const std::string& name, const std::string& content) {
    curl_mimepart* const part = curl_mime_addpart(wire.parts.get());
    curl_mime_name(part, name.c_str());
    curl_mime_data(part, content.data(), content.size());
    return part;
  };
  for (const auto& [name, value] : form) addPart(name, value);
  for (const auto& [name, png] : pictures) {
    curl_mimepart* const part = addPart(name, png);
    curl_mime_filename(part, (name + ".png").c_str());
    curl_mime_type(part, "image/png");
  }
  curl_easy_setopt(wire.handle.get(), CURLOPT_MIMEPOST, wire.parts.get());
  return send(std::move(transfer));
}

void poll() {
  int number = 0;
  curl_multi_perform(client().multi, &number);
  while (const CURLMsg* const message = curl_multi_info_read(client().multi, &number))
    if (message->msg == CURLMSG_DONE) finish(client().underWay.at(message->easy_handle), message->data.result);
}

bool busy() { return !client().underWay.empty(); }

void wait(std::chrono::milliseconds most) {
  if (busy()) curl_multi_poll(client().multi, nullptr, 0, int(most.count()), nullptr);
}

void cancelAll() {
  while (busy()) Request(client().underWay.begin()->second).cancel();
}

}  // namespace engine::http
