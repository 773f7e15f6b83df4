#include "engine/net/http_server.h"

#include "net_fixture.h"

using namespace engine;
using namespace std::chrono_literals;

class HttpServerTest : public NetTest {};

TEST_F(HttpServerTest, AnswersWhatItCantServe) {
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
      {http::post(url("/"), http::Fields(2000)), 400},
      {http::get(url("/fine")), 200},
  };
  until([] { return !http::busy(); });
  for (const auto& [request, status] : cases) EXPECT_EQ(request.status(), status) << request.error();

  const int port = server.port();
  EXPECT_THROW(HttpServer([](const auto&) { return HttpServer::Response{}; }, port), std::exception);
}

TEST_F(HttpServerTest, ALineWithoutEndIsRefused) {
  const RawCaller endless(server.port());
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

TEST_F(HttpServerTest, SilentCallersShutNobodyOut) {
  handler = [](const auto&) { return HttpServer::Response{.body = "come in"}; };
  const RawCaller neighbour(server.port(), "127.0.0.2");
  std::vector<RawCaller> silent;
  for (int i = 0; i < 310; ++i) silent.emplace_back(server.port());
  const auto request = http::get(url("/"));
  until([&] { return request.done() && silent.front().isHungUp(); });
  EXPECT_EQ(request.body(), "come in");
  EXPECT_FALSE(silent.back().isHungUp());
  EXPECT_FALSE(neighbour.isHungUp()) << "it has waited longest, but has only one connection";
}

TEST_F(HttpServerTest, WhoWasHungUpOnIsNotWaitedFor) {
  const auto start = std::chrono::steady_clock::now();
  int served = 0;
  handler = [&](const auto&) {
    // The others of that network wait for it, and longer where the machine is busy.
    if (served++ == 0) std::this_thread::sleep_for(200ms + (std::chrono::steady_clock::now() - start));
    return HttpServer::Response{};
  };
  std::vector<RawCaller> callers;
  while (callers.size() < 299) {
    callers.emplace_back(server.port(), "127.0.0.2");
    server.poll();
  }
  for (const RawCaller& caller : callers) caller.say("GET / HTTP/1.1\r\n\r\n");
  while (callers.size() < 310) {
    server.poll();
    callers.emplace_back(server.port(), "127.0.0.2").say("GET / HTTP/1.1\r\n\r\n");
  }
  until([&] { return callers.back().isAnswered(); });
  EXPECT_LT(served, 310);
}

TEST_F(HttpServerTest, ANewcomerStaysAmongSilentCallersOfManyNetworks) {
  const auto callFrom = [this](int network) {
    const std::string address = "127.1." + std::to_string(network / 250) + "." + std::to_string(1 + network % 250);
    return RawCaller(server.port(), address.c_str());
  };
  std::vector<RawCaller> silent;
  for (int i = 0; i < 300; ++i) silent.push_back(callFrom(i));
  const RawCaller newcomer(server.port(), "127.0.0.2");
  for (int i = 300; i < 310; ++i) silent.push_back(callFrom(i));
  until([&] { return silent[8].isHungUp(); });
  EXPECT_FALSE(newcomer.isHungUp());
}
