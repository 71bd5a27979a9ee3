/*
 * Checks the packing of single bits into hexadecimal text and back. Reading and writing share one
 * position, which each call moves on by one bit.
 */
#include "serialization/BitStream.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "foundation/Errors.h"

namespace qorv {
namespace {

TEST(BitStream, WritesAndReadsBits) {
  BitStream written;
  for (int tile = 0; tile < 100; ++tile) written.WriteBit(tile % 3 == 0);
  // The lowest bit of a byte comes first: tiles 0, 3 and 6 give 1 + 8 + 64 = 0x49. The last four
  // tiles give 0x09.
  EXPECT_EQ(written.EncodedString(), "49922449922449922449922409");

  BitStream read("49922449922449922449922409");
  for (int tile = 0; tile < 100; ++tile) EXPECT_EQ(read.ReadBit(tile), tile % 3 == 0) << tile;
  // The text fills 13 bytes, or bits 0 to 103. Later bits of the block read as false.
  EXPECT_FALSE(read.ReadBit(104));
  read.SetPosition(98);
  EXPECT_FALSE(read.ReadBit());
  EXPECT_TRUE(read.ReadBit());
}

TEST(BitStream, GrowsByBlocks) {
  BitStream stream;
  EXPECT_EQ(stream.EncodedString(), "");
  for (int bit = 0; bit < BitStream::c_bitsPerBlock; ++bit) stream.WriteBit(true);
  EXPECT_EQ(stream.EncodedString(), std::string(2048, 'F'));
  stream.WriteBit(true);
  EXPECT_EQ(stream.EncodedString(), std::string(2048, 'F') + "01");
  EXPECT_EQ(BitStream(stream.EncodedString()).EncodedString(), stream.EncodedString());

  stream.SetPosition(2);
  // Overwrites bit 2 in place, turning FF into FB without shortening the text.
  stream.WriteBit(false);
  EXPECT_EQ(stream.EncodedString().substr(0, 4), "FBFF");
}

TEST(BitStream, ThrowsAfterEndOfBlock) {
  BitStream stream("00");
  EXPECT_THROW(stream.ReadBit(BitStream::c_bitsPerBlock), IndexOutOfRange);
  EXPECT_THROW(stream.ReadBit(-1), IndexOutOfRange);
  // Leaves the position at the end of the block, so the next read and write both throw.
  EXPECT_FALSE(stream.ReadBit(BitStream::c_bitsPerBlock - 1));
  EXPECT_THROW(stream.ReadBit(), IndexOutOfRange);
  EXPECT_THROW(stream.WriteBit(true), IndexOutOfRange);
}

TEST(BitStream, RejectsInvalidText) {
  // A space before a digit is accepted, so " 4" becomes 04, but two spaces are not.
  EXPECT_EQ(BitStream("ab 4").EncodedString(), "AB04");
  for (const char* damaged : {"abc", "0x", "  ", "-1"}) {
    EXPECT_THROW(BitStream stream(damaged), std::invalid_argument) << damaged;
  }
}

}  // namespace
}  // namespace qorv
