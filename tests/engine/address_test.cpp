#include "engine/net/address.h"

#include <gtest/gtest.h>

using engine::http::Address;

TEST(Address, ServerNameIsNormalized) {
  const std::pair<const char*, const char*> cases[] = {
      {"https://game.example/ZQ1/", "game.example"},
      {"HTTPS://Game.Example.:443", "game.example"},
      {"http://game.example", "game.example"},
      {"http://game.example:8088/", "game.example:8088"},
      {"http://127.0.0.1:8088/", "localhost:8088"},
      {"http://LocalHost:8088", "localhost:8088"},
      {"http://127.1:8088", "localhost:8088"},
      {"http://[::1]:8088/", "localhost:8088"},
      {"ws://0.0.0.0", "localhost"},
      {"http://127.0.0.1.evil.example/", "127.0.0.1.evil.example"},
      {"http://127.evil.example/", "127.evil.example"},
      {"http://127.1.2.3.4/", "127.1.2.3.4"},
  };
  for (const auto& [text, server] : cases) {
    const std::optional<Address> address = Address::read(text);
    ASSERT_TRUE(address) << text;
    EXPECT_EQ(address->server(), server) << text;
  }
}

TEST(Address, ParsesHostPortAndPath) {
  const std::optional<Address> chat = Address::read("ws://game.example:81/Chat?ticket=7");
  ASSERT_TRUE(chat);
  EXPECT_EQ(chat->port + chat->path + chat->query, "81/Chatticket=7");
  for (const char* wrong : {"", "ws://", "game.example", "http://game.example:70000/", "http://rowan@game.example/",
                            "http://@game.example/", "http://game.example/#top", "http://game.example/a b",
                            "http://game.example/\r\nHost: other", "http://a\\b/", "http://game.example:80:81/"})
    EXPECT_FALSE(Address::read(wrong)) << wrong;
}
