#include <gtest/gtest.h>

#include <array>
#include <string>
#include <vector>

#include "foundation/files/Endian.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/ids/CRC.h"
#include "foundation/ids/HashAlgorithms.h"
#include "foundation/math/FixedMath.h"

namespace qorv {
namespace {

TEST(HashAlgorithms, CalculatesKnownHashes) {
  const struct {
    const char* text;
    uint32_t djb, ap;
    int32_t elf;
  } cases[] = {
      {"", 0, 0, 0},
      {"abc", 193485963, 1635866907, 26499},
      {"a long name that fills all bits", 1368096109, 558199312, 132707315},
      {"ü€😀", 2106521738, 486412482, 4115920},  // hashes UTF-16 code units, not bytes
  };
  for (const auto& test : cases) {
    EXPECT_EQ(HashAlgorithms::DJBHash(test.text), test.djb) << test.text;
    EXPECT_EQ(HashAlgorithms::MakeStringID(test.text), test.djb) << test.text;
    EXPECT_EQ(HashAlgorithms::APHash(test.text), test.ap) << test.text;
    EXPECT_EQ(HashAlgorithms::ELFHash(test.text), test.elf) << test.text;
  }
  const std::vector<uint8_t> bytes = {'a', 'b', 'c'};
  EXPECT_EQ(HashAlgorithms::DJBHash(bytes), 193485963u);
  EXPECT_EQ(HashAlgorithms::DJBHash(std::vector<uint8_t>()), 0u);
}

TEST(CRC, ContinuesFromEarlierRemainder) {
  const std::vector<uint8_t> bytes = {'a', 'b', 'c'};
  EXPECT_EQ(CRC::CalcCRC32(bytes), 0xCA6598D0u);
  EXPECT_EQ(~CRC::CalcCRC32(bytes, 0xFFFFFFFF), 0x352441C2u);
  EXPECT_EQ(CRC::CalcCRC32("abc"), 0xCA6598D0u);
  EXPECT_EQ(CRC::CalcCRC32("c", CRC::CalcCRC32("ab")), 0xCA6598D0u);
  EXPECT_EQ(CRC::CalcCRC32("š"), CRC::CalcCRC32("a"));  // only the low byte of U+0161 counts

  const std::vector<uint8_t> widened = {'a', 0, 0, 0};
  EXPECT_EQ(CRC::CalcCRC32(uint8_t{'a'}), CRC::CalcCRC32(widened));
  EXPECT_EQ(CRC::CalcCRC32(std::vector<uint32_t>{'a', 7}), CRC::CalcCRC32(7u, CRC::CalcCRC32('a')));
}

TEST(CRC, CalculatesRemainderOfFile) {
  const std::string path = Folders::Files() + "/crc";
  const std::string content(1500, 'x');
  Files::Replace(path, content);
  EXPECT_EQ(CRC::CalcCRC32OfFile(path), CRC::CalcCRC32(content));
  Files::Delete(path);
  EXPECT_EQ(CRC::CalcCRC32OfFile(path), 0u);
  EXPECT_EQ(CRC::CalcCRC32OfFile(Folders::Files()), 0u);
}

// The server replays battles with the same tables.
TEST(CRC, MatchesKnownTablesOfFixedMath) {
  uint32_t sines = 0;
  for (const FixedValue sine : FixedMath::s_sinTable) sines = CRC::CalcCRC32(sine.m_rawValue, sines);
  EXPECT_EQ(sines, 0x7AC4AD67u);
  uint32_t arctangents = 0;
  for (const auto& row : FixedMath::s_atan2Table) {
    for (const int32_t angle : row) arctangents = CRC::CalcCRC32(angle, arctangents);
  }
  EXPECT_EQ(arctangents, 0x92D43B8Cu);
}

TEST(Endian, SwapsBytesForOtherByteOrder) {
  EXPECT_EQ(Endian::Swap(true, 0x01020304), 0x01020304);
  EXPECT_EQ(Endian::Swap(false, 0x01020304), 0x04030201);
  EXPECT_EQ(Endian::Swap(false, int16_t{0x0180}), int16_t(0x8001));
  EXPECT_EQ(Endian::Swap(false, uint64_t{1}), uint64_t{1} << 56);
  std::array<uint8_t, 3> bytes = {1, 2, 3};
  Endian::Swap(false, bytes);
  EXPECT_EQ(bytes, (std::array<uint8_t, 3>{3, 2, 1}));
}

}  // namespace
}  // namespace qorv
