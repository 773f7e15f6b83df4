#include "engine/net/http_server.h"

#include "net_fixture.h"

using namespace engine;
using namespace std::chrono_literals;

class HttpServerTest : public NetTest {};

TEST_F(HttpServerTest, ErrorStatusCodes) {
  handler = [](const auto& request) -> HttpServer::Response {
    if (request.path == "/broken") throw std::runtime_error("oh");
    return {};
  };
  server.setLargestBody(1 << 20);
  const std::string large(8 << 20, 'x');
  const http::Options brokenForm{.headers = {{"Content-Type", "multipart/form-data; boundary=mark"}}};
  const std::pair<http::Request, int> cases[] = {
      {http::get(url("/broken")), 500},
      {http::get(url("/a/..%2Fb")), 400},
      {http::post(url("/"), {{"a", "b"}}, brokenForm), 400},
      {http::post(url("/"), {{"a", large}}), 413},
      {http::get(url("/fine")), 200},
  };
  until([] { return !http::busy(); });
  for (const auto& [request, status] : cases) EXPECT_EQ(request.status(), status) << request.error();

  const int port = server.port();
  EXPECT_THROW(HttpServer([](const auto&) { return HttpServer::Response{}; }, port), std::exception);
}

TEST_F(HttpServerTest, EndlessLineIsRejected) {
  const RawClient endless(server.port());
  endless.say("POST / HTTP/1.1\r\nHost: here\r\nTransfer-Encoding: chunked\r\n\r\n1;" + std::string(100'000, 'a'));
  until([&] { return endless.isAnswered(); });
}

TEST_F(HttpServerTest, RunsOnAThreadOfItsOwn) {
  handler = [](const auto&) { return HttpServer::Response{.body = "from afar"}; };
  std::thread thread([&] { server.run(); });
  const auto request = http::get(url("/"));
  while (!request.done()) {
    http::wait(10s);
    http::poll();
  }
  server.stop();
  thread.join();
  EXPECT_EQ(request.body(), "from afar");
}
