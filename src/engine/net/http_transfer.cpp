#include "engine/net/http_transfer.h"

#include <curl/curl.h>

#include <algorithm>
#include <condition_variable>
#include <cstdlib>
#include <list>
#include <mutex>
#include <new>
#include <thread>

#include "engine/base/budget.h"
#include "engine/net/address.h"
#include "engine/net/encryption.h"
#include "engine/net/keepalive.h"

namespace engine::http {

namespace {

constexpr long mostRedirects = 10;
// After these errors the server counts as not reached: there was no connection, or it broke.
constexpr CURLcode notReached[] = {CURLE_COULDNT_RESOLVE_HOST, CURLE_COULDNT_CONNECT, CURLE_OPERATION_TIMEDOUT,
                                   CURLE_GOT_NOTHING,          CURLE_SEND_ERROR,      CURLE_RECV_ERROR,
                                   CURLE_PARTIAL_FILE};
constexpr int longestSleep = 60'000;  // milliseconds; new requests wake the thread

// Hosts that are reached without a proxy: those in the environment variable no_proxy, and this machine.
std::string hostsWithoutProxy() {
  const char* named = std::getenv("no_proxy");
  if (!named) named = std::getenv("NO_PROXY");
  if (!named || !*named) return thisMachine;
  return named == std::string_view("*") ? named : named + std::string(",") + thisMachine;
}

// Whether the TLS handshake failed because the connection broke. If OpenSSL has objected to what it received, the text
// names the routines that did, as in "error:0A00010B:SSL routines::wrong version number".
bool isHandshakeCutOff(CURLcode result, std::string_view errorText) {
  return result == CURLE_SSL_CONNECT_ERROR &&
         (errorText.find("routines") == errorText.npos || errorText.find("unexpected eof") != errorText.npos);
}

std::size_t receive(const char* bytes, std::size_t, std::size_t count, void* wire);

int onSocket(void*, curl_socket_t socket, curlsocktype) {
  enableKeepalive(socket);
  return CURL_SOCKOPT_OK;
}

CURLcode onEncryption(CURL*, void* context, void* verifier) {
  static_cast<PeerVerifier*>(verifier)->attachTo(static_cast<SSL_CTX*>(context));
  return CURLE_OK;
}

// A running transfer, as libcurl needs it.
struct CurlTransfer {
  CurlTransfer(CURLM* given, std::shared_ptr<Transfer> carried) : multi(given), transfer(std::move(carried)) {
    verifier.key = transfer->serverKey;
    if (const std::optional<Address> to = Address::read(transfer->address)) verifier.host = to->bareHost();
    // "Expect:" keeps libcurl from waiting a second before it sends a large form.
    for (const auto& [name, value] : transfer->options.headers) addHeader(name + ": " + value);
    addHeader("Expect:");

    set(CURLOPT_URL, transfer->address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
    set(CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, mostRedirects);
    set(CURLOPT_TIMEOUT_MS, long(transfer->options.timeLimit.count()));
    set(CURLOPT_DNS_CACHE_TIMEOUT, 0L);  // a friend's server may just have got a new IP address
    set(CURLOPT_QUICK_EXIT, 1L);         // cancelling doesn't wait for a name that is being looked up
    set(CURLOPT_HTTPHEADER, headers.get());
    set(CURLOPT_ERRORBUFFER, errorText);
    set(CURLOPT_WRITEFUNCTION, &receive);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_SOCKOPTFUNCTION, &onSocket);
    if (!verifier.key.empty()) {  // no certificate authorities are needed
      set(CURLOPT_CAINFO, static_cast<const char*>(nullptr));
      set(CURLOPT_CAPATH, static_cast<const char*>(nullptr));
    }
    set(CURLOPT_SSL_VERIFYHOST, 0L);  // the verifier checks it
    set(CURLOPT_SSL_CTX_DATA, &verifier);
    set(CURLOPT_SSL_CTX_FUNCTION, &onEncryption);
    if (transfer->kind == Transfer::Kind::Form) {
      form = writeForm(transfer->form);
      set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(form.size()));
      set(CURLOPT_POSTFIELDS, form.c_str());
    } else if (transfer->kind == Transfer::Kind::Multipart) {
      parts.reset(curl_mime_init(handle.get()));
      for (const auto& [name, value] : transfer->form) addPart(name, value);
      for (const auto& [name, png] : transfer->pictures) {
        curl_mimepart* const part = addPart(name, png);
        curl_mime_filename(part, (name + ".png").c_str());
        curl_mime_type(part, "image/png");
      }
      set(CURLOPT_MIMEPOST, parts.get());
    }
    curl_multi_add_handle(multi, handle.get());
  }

  ~CurlTransfer() { curl_multi_remove_handle(multi, handle.get()); }

  template <class Value>
  void set(CURLoption option, Value value) {
    curl_easy_setopt(handle.get(), option, value);
  }

  void addHeader(const std::string& line) { headers.reset(curl_slist_append(headers.release(), line.c_str())); }

  curl_mimepart* addPart(const std::string& name, const std::string& content) {
    curl_mimepart* const part = curl_mime_addpart(parts.get());
    curl_mime_name(part, name.c_str());
    curl_mime_data(part, content.data(), content.size());
    return part;
  }

  void readReply(CURLcode result) {
    Reply& reply = transfer->incoming;
    long status = 0;
    curl_easy_getinfo(handle.get(), CURLINFO_RESPONSE_CODE, &status);
    reply.status = int(status);
    reply.isKeyRefused = std::string_view(errorText).find("alert access denied") != std::string_view::npos;
    reply.isReached = !std::ranges::count(notReached, result) && !isHandshakeCutOff(result, errorText);
    constexpr int lastReply = -1;  // the last one after redirects
    for (curl_header* header = nullptr; (header = curl_easy_nextheader(handle.get(), CURLH_HEADER, lastReply, header));)
      reply.headers.emplace_back(header->name, header->value);

    if (refusal)
      reply.error = refusal;
    else if (result != CURLE_OK)
      reply.error = *errorText ? errorText : curl_easy_strerror(result);
    else if (status >= 400)
      reply.error = "HTTP status " + std::to_string(status);
  }

  CURLM* const multi;
  const std::shared_ptr<Transfer> transfer;
  bool finished = false;
  const char* refusal = nullptr;  // why the reply was broken off, if it was
  PeerVerifier verifier;
  std::string form;
  char errorText[CURL_ERROR_SIZE] = "";
  std::unique_ptr<curl_slist, Release<curl_slist_free_all>> headers;
  std::unique_ptr<curl_mime, Release<curl_mime_free>> parts;
  // Last, so that it is destroyed before the others, which it uses.
  std::unique_ptr<CURL, Release<curl_easy_cleanup>> handle{curl_easy_init()};
};

std::size_t receive(const char* bytes, std::size_t, std::size_t count, void* userData) {
  CurlTransfer& wire = *static_cast<CurlTransfer*>(userData);
  std::string& body = wire.transfer->incoming.body;
  const std::size_t most = wire.transfer->kind == Transfer::Kind::Get ? budget::package : budget::reply;
  if (count > most - body.size()) return wire.refusal = "it is longer than it may be", 0;
  curl_off_t length = 0;
  curl_easy_getinfo(wire.handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
  try {
    if (body.empty()) body.reserve(std::size_t(std::clamp<curl_off_t>(length, 0, curl_off_t(most))));
    body.append(bytes, count);
  } catch (const std::bad_alloc&) {  // exceptions must not pass through libcurl
    return 0;
  }
  if (length > 0) wire.transfer->progress = std::min(1.f, float(body.size()) / float(length));
  return count;
}

class Network {
 public:
  ~Network() {
    stopping_ = true;
    wake();
    thread_.join();
  }

  void start(std::shared_ptr<Transfer> transfer) {
    {
      const std::scoped_lock lock(mutex_);
      started_.push_back(std::move(transfer));
    }
    wake();
  }

  void wake() { curl_multi_wakeup(multi_.get()); }

  std::vector<std::shared_ptr<Transfer>> takeFinished() {
    const std::scoped_lock lock(mutex_);
    return std::exchange(finished_, {});
  }

  void wait(std::chrono::milliseconds most) {
    std::unique_lock lock(mutex_);
    somethingFinished_.wait_for(lock, most, [this] { return !finished_.empty(); });
  }

 private:
  static CURLM* openMulti() {
    curl_global_init(CURL_GLOBAL_DEFAULT);  // before the thread starts, so that libcurl's global state outlives it
    return curl_multi_init();
  }

  void run() {
    std::list<CurlTransfer> wires;
    while (!stopping_) {
      for (auto& transfer : takeStarted()) wires.emplace_back(multi_.get(), std::move(transfer));
      int number = 0;
      curl_multi_perform(multi_.get(), &number);
      while (const CURLMsg* const message = curl_multi_info_read(multi_.get(), &number))
        if (message->msg == CURLMSG_DONE) finish(message->easy_handle, message->data.result);
      wires.remove_if([](const CurlTransfer& wire) { return wire.finished || wire.transfer->cancelled; });
      curl_multi_poll(multi_.get(), nullptr, 0, longestSleep, nullptr);
    }
  }

  std::vector<std::shared_ptr<Transfer>> takeStarted() {
    const std::scoped_lock lock(mutex_);
    return std::exchange(started_, {});
  }

  void finish(CURL* handle, CURLcode result) {
    CurlTransfer* wire = nullptr;
    curl_easy_getinfo(handle, CURLINFO_PRIVATE, &wire);
    wire->readReply(result);
    wire->finished = true;
    const std::scoped_lock lock(mutex_);
    finished_.push_back(wire->transfer);
    somethingFinished_.notify_one();
  }

  const std::unique_ptr<CURLM, Release<curl_multi_cleanup>> multi_{openMulti()};
  std::atomic<bool> stopping_ = false;
  std::mutex mutex_;  // protects started_ and finished_
  std::condition_variable somethingFinished_;
  std::vector<std::shared_ptr<Transfer>> started_;
  std::vector<std::shared_ptr<Transfer>> finished_;
  std::thread thread_{[this] { run(); }};
};

Network& network() {
  static Network shared;
  return shared;
}

}  // namespace

void startTransfer(std::shared_ptr<Transfer> transfer) { network().start(std::move(transfer)); }
void stopCancelledTransfers() { network().wake(); }
std::vector<std::shared_ptr<Transfer>> takeFinishedTransfers() { return network().takeFinished(); }
void waitForTransfers(std::chrono::milliseconds most) { network().wait(most); }

}  // namespace engine::http
