// Reads HTTP headers, cookies and forms, and writes forms.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine::http {

using Fields = std::vector<std::pair<std::string, std::string>>;  // in order; a name may come twice

// Returns the value of the first field with exactly this name; nullptr if there is none.
const std::string* find(const Fields& fields, std::string_view name);
// Returns the value of a header, found without regard to case. The values of repeated headers are joined with ",".
std::optional<std::string> findHeader(const Fields& headers, std::string_view name);

std::string urlEncoded(std::string_view text);
std::string urlDecoded(std::string_view text);  // a "+" reads as a space

std::string writeForm(const Fields& fields);  // "name=value&name=value"
Fields readForm(std::string_view text);
Fields readCookies(std::string_view header);  // the value of a request's "Cookie" header

struct File {
  std::string name;  // of the form field
  std::string fileName;
  std::string type;
  std::string content;
};

struct MultipartForm {
  Fields fields;
  std::vector<File> files;
};

// `contentType` names the boundary between the parts. Returns nullopt if it or the body can't be read.
std::optional<MultipartForm> readMultipart(std::string_view body, std::string_view contentType);

}  // namespace engine::http
