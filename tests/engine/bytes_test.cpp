#include "engine/base/bytes.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Bytes, HexBothWays) {
  EXPECT_EQ(toHex("\x0A\xFF"), "0AFF");
  EXPECT_EQ(toLowerHex("\x0A\xFF"), "0aff");
  EXPECT_EQ(fromHex("0aFF"), "\x0A\xFF");
  EXPECT_EQ(fromHex(""), "");
  for (const char* wrong : {"0", "0G", "0x", " 0A"}) EXPECT_EQ(fromHex(wrong), std::nullopt) << wrong;
}

TEST(Bytes, Base64BothWays) {
  const std::pair<std::string, std::string> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF", "+/8="}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(toBase64(bytes), text);
    EXPECT_EQ(fromBase64(text), bytes);
  }
  for (const char* wrong : {"Zg", "Zg=", "====", "Zg==Zg==", "Zm9 ", "Zm-v", "Zm9v\n"})
    EXPECT_EQ(fromBase64(wrong), std::nullopt) << wrong;
}

TEST(Bytes, Checksums) {
  EXPECT_EQ(crc32("123456789"), 0xCBF43926u);
  EXPECT_EQ(toHex(sha1("abc")), "A9993E364706816ABA3E25717850C26C9CD0D89D");
  EXPECT_EQ(contentHash("abc"), "ba7816bf8f01cfea414140de5dae2223");
}

TEST(Bytes, CompressionRoundTripAndDamage) {
  std::string large;
  for (int i = 0; i < 60'000; ++i) large += std::to_string(i) + ",";
  const struct {
    const char* name;
    std::string (*pack)(std::string_view);
    std::optional<std::string> (*unpack)(std::string_view, std::size_t);
  } kinds[] = {{"bzip2", packBzip2, unpackBzip2}, {"zlib", packZlib, unpackZlib}};
  for (const auto& kind : kinds) {
    SCOPED_TRACE(kind.name);
    for (const std::string& bytes : {std::string(), std::string("a\0b", 3), large})
      EXPECT_TRUE(kind.unpack(kind.pack(bytes), large.size()) == bytes);

    const std::string packed = kind.pack(large);
    EXPECT_TRUE(kind.unpack(packed, large.size()));
    EXPECT_FALSE(kind.unpack(packed, large.size() - 1));
    EXPECT_FALSE(kind.unpack(packed.substr(0, packed.size() - 1), large.size()));
    EXPECT_FALSE(kind.unpack("no packed bytes", large.size()));
    EXPECT_FALSE(kind.unpack("", large.size()));
    std::string damaged = packed;
    damaged[damaged.size() / 2] ^= 1;
    EXPECT_FALSE(kind.unpack(damaged, large.size()));
  }
}
