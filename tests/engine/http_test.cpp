#include "engine/net/http.h"

#include <gmock/gmock.h>

#include "net_fixture.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

class Http : public NetTest {};

TEST_F(Http, GetReturnsBodyAndHeaders) {
  HttpServer::Request received;
  handler = [&](const auto& request) {
    received = request;
    return HttpServer::Response{.body = "hello", .headers = {{"Set-Cookie", "a=1; Path=/"}, {"Set-Cookie", "b=2"}}};
  };
  int calls = 0;
  const auto request = http::get(url("/some%20file?x=1&y=a+b"), {.headers = {{"Cookie", "session=7; lang=en"}},
                                                                 .whenDone = [&](const http::Request& done) {
                                                                   ++calls;
                                                                   EXPECT_TRUE(done.done());
                                                                 }});
  EXPECT_FALSE(request.done());
  until([&] { return request.done(); });

  EXPECT_EQ(request.error(), "");
  EXPECT_EQ(request.status(), 200);
  EXPECT_EQ(request.body(), "hello");
  EXPECT_EQ(request.header("SET-COOKIE"), "a=1; Path=/,b=2");
  EXPECT_EQ(request.header("Missing"), std::nullopt);
  EXPECT_EQ(calls, 1);

  EXPECT_EQ(received.method, "GET");
  EXPECT_EQ(received.path, "/some file");
  EXPECT_THAT(received.query, ElementsAre(Pair("x", "1"), Pair("y", "a b")));
  EXPECT_THAT(received.cookies, ElementsAre(Pair("session", "7"), Pair("lang", "en")));
}

TEST_F(Http, PostsFormsInOrder) {
  HttpServer::Request received;
  handler = [&](const auto& request) {
    received = request;
    return HttpServer::Response{};
  };
  const http::Fields form = {{"z", "a&b=c +%41"}, {"a", ""}, {"이름", "첫째\r\n둘째"}, {"m", "1"}};
  const auto plain = http::post(url("/"), form);
  until([&] { return plain.done(); });
  EXPECT_EQ(received.method, "POST");
  EXPECT_EQ(received.form, form);
  EXPECT_THAT(received.body, testing::StartsWith("z=a%26b%3Dc%20%2B%2541&a=&%EC%9D%B4"));

  const std::string png("\x89PNG\r\n--\0\r\n\r\n", 14);
  const auto pictures = http::postPictures(url("/"), form, {{"shot", png}, {"empty", ""}});
  until([&] { return pictures.done(); });
  EXPECT_EQ(received.form, form);
  ASSERT_EQ(received.files.size(), 2u);
  EXPECT_EQ(received.files[0].name, "shot");
  EXPECT_EQ(received.files[0].fileName, "shot.png");
  EXPECT_EQ(received.files[0].type, "image/png");
  EXPECT_EQ(received.files[0].content, png);
  EXPECT_EQ(received.files[1].content, "");
}

TEST_F(Http, FailuresAreReported) {
  handler = [](const auto&) { return HttpServer::Response{.status = 404, .body = "no such thing"}; };
  const auto missing = http::get(url("/?password=secret"));
  until([&] { return missing.done(); });
  EXPECT_TRUE(missing.failed());
  EXPECT_EQ(missing.status(), 404);
  EXPECT_EQ(missing.body(), "no such thing");

  const auto cutOff = http::get("http://" + peer.address);
  until([&] { return peer.received.ends_with("\r\n\r\n"); });
  peer.write("HTTP/1.1 200 OK\r\nContent-Length: 8\r\n\r\nhalf");
  until([&] { return cutOff.progress() > 0; });
  EXPECT_EQ(cutOff.progress(), 0.5f);
  peer.closeConnection();
  until([&] { return cutOff.done(); });
  EXPECT_TRUE(cutOff.failed() && !cutOff.isReached());

  const auto refused = http::get("http://127.0.0.1:1/");
  const auto late = http::get("http://" + peer.address, {.timeLimit = 1ms});
  const auto nonsense = http::get("no address");
  until([&] { return !http::busy(); });
  for (const auto& request : {refused, late, nonsense, http::Request()}) {
    EXPECT_TRUE(request.done());
    EXPECT_TRUE(request.failed());
    EXPECT_EQ(request.status(), 0);
  }
  EXPECT_EQ(logged.size(), 5u);
  for (const std::string& line : logged) EXPECT_THAT(line, Not(HasSubstr("secret")));
}

TEST_F(Http, ParallelRequests) {
  handler = [](const auto& request) { return HttpServer::Response{.body = request.path}; };
  std::vector<http::Request> requests;
  int calls = 0;
  for (int i = 0; i < 20; ++i)
    requests.push_back(http::get(url("/" + std::to_string(i)), {.whenDone = [&](const auto&) { ++calls; }}));
  http::get(url("/"), {.whenDone = [&](const auto&) { ++calls; }});  // continues without a handle
  requests[7].cancel();
  EXPECT_TRUE(requests[7].failed());
  until([&] { return !http::busy(); });
  for (int i = 0; i < 20; ++i) EXPECT_EQ(requests[i].body(), i == 7 ? "" : "/" + std::to_string(i));
  EXPECT_EQ(calls, 20);
}

TEST_F(Http, ProxyExceptions) {
  const std::string here = url("/").substr(url("/").rfind(':'));
  const std::string nowhere = "http://255.255.255.255/";  // no connection leads there
  const struct {
    std::string address, exceptions;
    bool isProxied;
  } cases[] = {
      {"http://127.0.0.1" + here, "", false},
      {"http://localhost" + here, "corp.example", false},
      {"http://127.1" + here, "*", false},
      {"http://[::1]:1/", "", false},
      {"http://far.example/", "corp.example", true},
      {nowhere, "", true},
      {nowhere, "corp.example,255.255.255.255", false},
      {nowhere, "*", false},
  };
  setenv("http_proxy", ("http://" + peer.address).c_str(), 1);
  for (const auto& [address, exceptions, isProxied] : cases) {
    setenv("no_proxy", exceptions.c_str(), 1);
    peer.received.clear();
    http::Request request = http::get(address);
    until([&] { return request.done() || !peer.received.empty(); });
    EXPECT_EQ(!peer.received.empty(), isProxied) << address << " but for " << exceptions;
    EXPECT_EQ(request.status() == 404, address.ends_with(here)) << address;
    request.cancel();
    peer.closeConnection();
  }
  unsetenv("http_proxy");
  unsetenv("no_proxy");
}

// A callback that throws affects nothing else, and callbacks may send and cancel requests.
TEST_F(Http, CallbacksMaySendAndCancelRequests) {
  handler = [](const auto&) { return HttpServer::Response{}; };
  http::Request next, other = http::get("http://" + peer.address);
  http::get(url("/"), {.whenDone = [&](const auto&) {
              other.cancel();
              next = http::get(url("/"));
              throw std::runtime_error("oh");
            }});
  until([&] { return !http::busy(); });
  EXPECT_EQ(next.status(), 200);
  EXPECT_EQ(other.error(), "cancelled");
  EXPECT_THAT(logged, ElementsAre("oh"));
}
