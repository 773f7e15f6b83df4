/*
 * Takes HTTP text apart by cutting pieces off the front of a string_view. takeUntil() does the
 * cutting for headers, cookies, URL-encoded forms and header parameters, and each reader loops
 * until its view is empty. readMultipart() builds on these helpers but searches for the boundary
 * itself, and gives up on the whole body at the first malformed part. The results are copies, so
 * they may outlive the text they were read from.
 */
#include "engine/net/form.h"

#include <algorithm>
#include <charconv>

#include "engine/base/text.h"

namespace engine::http {

namespace {

constexpr std::string_view lineEnd = "\r\n";
constexpr std::string_view headersEnd = "\r\n\r\n";
constexpr std::size_t mostParts = 1000, longestPartHead = 8192;  // of a multipart form; the latter in bytes

// Takes the text up to the next `separator` off the front of `rest`; all of it when there is none.
std::string_view takeUntil(std::string_view& rest, std::string_view separator) {
  // With "a=1&b=2" and "&" this returns "a=1" and leaves "b=2". Without a separator, `end` is
  // npos, which substr() takes as "up to the end", but remove_prefix() needs the real size.
  const auto end = rest.find(separator);
  const std::string_view taken = rest.substr(0, end);
  rest.remove_prefix(end == rest.npos ? rest.size() : end + separator.size());
  return taken;
}

// Returns a parameter of a header such as `form-data; name="picture"; filename="picture.png"`.
std::optional<std::string> parameter(std::string_view header, std::string_view name) {
  // Drops the leading value, such as "form-data", which is no parameter.
  takeUntil(header, ";");
  while (!header.empty()) {
    std::string_view value = trimmed(takeUntil(header, ";"));
    // The call cuts the name and "=" off, so below this line `value` holds only what stands behind
    // them.
    if (!sameIgnoringCase(takeUntil(value, "="), name)) continue;
    // The size check matters for a lone quote, which is both first and last character; it stays as
    // it is.
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    return std::string(value);
  }
  return std::nullopt;
}

Fields readHeaders(std::string_view text) {
  Fields headers;
  while (!text.empty()) {
    std::string_view line = takeUntil(text, lineEnd);
    const std::string_view name = takeUntil(line, ":");
    headers.emplace_back(name, trimmed(line));
  }
  return headers;
}

}  // namespace

const std::string* find(const Fields& fields, std::string_view name) {
  const auto found = std::ranges::find(fields, name, &Fields::value_type::first);
  return found == fields.end() ? nullptr : &found->second;
}

// A header that is present but empty gives "", while a missing one gives nullopt. Two headers with
// "a" and "b" give "a,b".
std::optional<std::string> findHeader(const Fields& headers, std::string_view name) {
  std::optional<std::string> joined;
  for (const auto& [key, value] : headers) {
    if (!sameIgnoringCase(key, name)) continue;
    joined = joined ? *joined + "," + value : value;
  }
  return joined;
}

std::string urlEncoded(std::string_view text) {
  constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
  constexpr std::string_view digits = "0123456789ABCDEF";
  std::string encoded;
  encoded.reserve(text.size());
  for (const char c : text) {
    if (plain.find(c) != plain.npos) {
      encoded += c;
    } else {
      // char may be signed, and a negative value would give a negative index into `digits`. The
      // byte 0xC3 becomes "%C3": 0xC3 >> 4 is 12, 0xC3 & 15 is 3.
      const auto byte = static_cast<unsigned char>(c);
      encoded += {'%', digits[byte >> 4], digits[byte & 15]};
    }
  }
  return encoded;
}

std::string urlDecoded(std::string_view text) {
  std::string decoded;
  decoded.reserve(text.size());
  for (std::size_t i = 0; i < text.size(); ++i) {
    unsigned char byte = 0;
    // Decodes only if two characters follow and from_chars consumes both as hex digits. "%41"
    // gives "A"; "%4G" and a final "%4" stay as they are.
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(&text[i + 1], &text[i] + 3, byte, 16).ptr == &text[i] + 3) {
      decoded += char(byte);
      i += 2;
    } else {
      decoded += text[i] == '+' ? ' ' : text[i];
    }
  }
  return decoded;
}

std::string writeForm(const Fields& fields) {
  std::string text;
  for (const auto& [name, value] : fields) {
    if (!text.empty()) text += '&';
    text += urlEncoded(name) + '=' + urlEncoded(value);
  }
  return text;
}

Fields readForm(std::string_view text) {
  Fields fields;
  while (!text.empty()) {
    // Splitting comes before decoding, so an encoded "%26" or "%3D" ends up inside a name or value
    // instead of separating fields. A piece without "=" becomes a name with an empty value.
    std::string_view value = takeUntil(text, "&");
    const std::string_view name = takeUntil(value, "=");
    fields.emplace_back(urlDecoded(name), urlDecoded(value));
  }
  return fields;
}

Fields readCookies(std::string_view header) {
  Fields cookies;
  while (!header.empty()) {
    std::string_view value = trimmed(takeUntil(header, ";"));
    // Only the first "=" separates: "a=b=c" gives the name "a" and the value "b=c". Values aren't
    // URL-decoded.
    const std::string_view name = takeUntil(value, "=");
    if (!name.empty()) cookies.emplace_back(name, value);
  }
  return cookies;
}

std::optional<MultipartForm> readMultipart(std::string_view body, std::string_view contentType) {
  const auto boundary = parameter(contentType, "boundary");
  if (!boundary) return std::nullopt;
  const std::string mark = "--" + *boundary;
  // The line end before a boundary belongs to the boundary, not to the content. The first boundary
  // has none before it, so it is matched with `mark` alone.
  const std::string nextMark = std::string(lineEnd) + mark;

  if (!body.starts_with(mark)) return std::nullopt;
  body.remove_prefix(mark.size());
  MultipartForm form;
  // At the top of each round `body` begins just behind a boundary: either "--" or a line end and
  // the part's headers must follow.
  while (!body.starts_with("--")) {  // "--" stands behind the last part
    const auto headerEnd = body.find(headersEnd);
    if (!body.starts_with(lineEnd) || headerEnd == body.npos || headerEnd > longestPartHead) return std::nullopt;
    // Checked before the part is added, so a form with exactly `mostParts` parts is still read.
    if (form.fields.size() + form.files.size() == mostParts) return std::nullopt;
    const auto start = headerEnd + headersEnd.size();
    const auto end = body.find(nextMark, start);
    if (end == body.npos) return std::nullopt;
    const Fields headers = readHeaders(body.substr(0, headerEnd));
    std::string content(body.substr(start, end - start));
    body.remove_prefix(end + nextMark.size());

    const std::string disposition = findHeader(headers, "Content-Disposition").value_or("");
    const auto name = parameter(disposition, "name");
    if (!name) return std::nullopt;
    // The mere presence of a file name makes the part a file; `filename=""` counts too.
    if (const auto fileName = parameter(disposition, "filename"))
      form.files.push_back({*name, *fileName, findHeader(headers, "Content-Type").value_or(""), std::move(content)});
    else
      form.fields.emplace_back(*name, std::move(content));
  }
  return form;
}

}  // namespace engine::http
