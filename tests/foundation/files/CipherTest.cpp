/*
 * Checks encryption in blocks of 16 bytes, the CRC-32 and SHA-1 checksums and the creation of
 * identifiers, partly against known results. Decrypt returns an optional, which is empty when the
 * bytes cannot be decrypted.
 */
#include "foundation/files/Cipher.h"

#include <gtest/gtest.h>

#include "foundation/patterns/Pattern.h"

namespace qorv {
namespace {

constexpr Cipher::Key c_key = {0x2b, 0x7e, 0x15, 0x16, 0x28, 0xae, 0xd2, 0xa6,
                               0xab, 0xf7, 0x15, 0x88, 0x09, 0xcf, 0x4f, 0x3c};
// Starting value for the tests, and also the wrong key in RejectsDamagedBytes.
constexpr Cipher::Key c_start = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};

TEST(Cipher, MatchesPublishedTestVector) {
  const std::string plain = "\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a";
  std::string secret = Cipher::Encrypt(plain, c_key, c_start);
  EXPECT_EQ(secret.size(), 32u) << "a full block is followed by one of filling";
  EXPECT_EQ(secret.substr(0, 16), "\x76\x49\xab\xac\x81\x19\xb2\x46\xce\xe9\x8e\x9b\x12\xe9\x19\x7d");
  EXPECT_EQ(Cipher::Decrypt(secret, c_key, c_start), plain);
}

TEST(Cipher, EncryptsTextsOfAnyLength) {
  for (size_t length : {0, 1, 15, 16, 17, 1000}) {
    std::string plain(length, 'x');
    std::string secret = Cipher::Encrypt(plain, c_key, c_start);
    // Filling is always added, even to full blocks: 15 characters give 16 bytes, 16 give 32 and
    // 1000 give 1008.
    EXPECT_EQ(secret.size(), (length / 16 + 1) * 16);
    EXPECT_EQ(Cipher::Decrypt(secret, c_key, c_start), plain);
  }
}

TEST(Cipher, RejectsDamagedBytes) {
  std::string secret = Cipher::Encrypt("text", c_key, c_start);
  // Cutting one byte leaves 15, which is not a whole number of blocks. Empty input is refused too,
  // since even an empty text encrypts to one block.
  EXPECT_EQ(Cipher::Decrypt(secret.substr(1), c_key, c_start), std::nullopt);
  EXPECT_EQ(Cipher::Decrypt("", c_key, c_start), std::nullopt);
  EXPECT_EQ(Cipher::Decrypt(secret, c_start, c_start), std::nullopt);
  EXPECT_EQ(Cipher::Decrypt(secret, c_key, c_start), "text") << "a failure leaves nothing behind";
}

TEST(Cipher, CalculatesStandardChecksums) {
  EXPECT_EQ(Cipher::Crc32("123456789"), 0xCBF43926u);
  // A checksum can be continued piece by piece by passing the previous result, and an empty piece
  // changes nothing.
  EXPECT_EQ(Cipher::Crc32("789", Cipher::Crc32({}, Cipher::Crc32("123456"))), 0xCBF43926u);
  std::array<uint8_t, 20> digest = Cipher::Sha1("abc");
  EXPECT_EQ(digest[0], 0xA9);
  EXPECT_EQ(digest[19], 0x9D);
}

TEST(Cipher, GeneratesUniqueGuids) {
  std::string id = Cipher::NewGuid();
  // Requires lowercase hexadecimal digits in groups of 8, 4, 4, 4 and 12, without braces.
  EXPECT_TRUE(Pattern("^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$").IsIn(id)) << id;
  EXPECT_NE(id, Cipher::NewGuid());
}

}  // namespace
}  // namespace qorv
