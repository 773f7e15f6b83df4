#include "engine/net/address.h"

#include <curl/curl.h>

#include <memory>

namespace engine::http {

std::optional<Address> Address::read(const std::string& text) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
  if (text.find('\0') != text.npos || curl_url_set(url.get(), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK) return {};
  const auto part = [&url](CURLUPart which) {
    char* found = nullptr;
    curl_url_get(url.get(), which, &found, 0);
    std::string value = found ? found : "";
    curl_free(found);
    return value;
  };
  return Address{part(CURLUPART_SCHEME), part(CURLUPART_HOST), part(CURLUPART_PATH),
                 text.find_first_of("@?#") != text.npos};
}

}  // namespace engine::http
