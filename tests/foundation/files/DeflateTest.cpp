#include "foundation/files/Deflate.h"

#include <gtest/gtest.h>

namespace qorv {
namespace {

TEST(Deflate, ReturnsExactlyTheRequestedLength) {
  std::string bytes(100'000, 'a');
  std::string stream = Deflate::Compress(bytes);
  EXPECT_EQ(stream.substr(0, 2), "\x78\x9C") << "the head of level 6";
  EXPECT_LT(stream.size(), 1000u);
  EXPECT_EQ(Deflate::Decompress(stream, 100'000), bytes);
  EXPECT_EQ(Deflate::Decompress(stream, 5), "aaaaa");
  EXPECT_EQ(Deflate::Decompress(stream, 100'001), std::nullopt);
  EXPECT_EQ(Deflate::Decompress(Deflate::Compress(""), 0), "");
}

TEST(Deflate, RejectsDamagedStreams) {
  std::string stream = Deflate::Compress("some text that is long enough");
  EXPECT_EQ(Deflate::Decompress(stream, -1), std::nullopt);
  EXPECT_EQ(Deflate::Decompress(stream, INT32_MAX), std::nullopt);
  EXPECT_EQ(Deflate::Decompress(stream.substr(0, 10), 29), std::nullopt);
  EXPECT_EQ(Deflate::Decompress("plain", 5), std::nullopt);
  EXPECT_EQ(Deflate::Decompress("", 1), std::nullopt);
}

}  // namespace
}  // namespace qorv
