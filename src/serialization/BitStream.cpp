/*
 * Stores bits in blocks of 1024 bytes and accesses them at a cursor made of a block index and a
 * bit position within that block. Writing bits or decoding text goes through CurrentByte() and
 * then Advance(), which adds a block when the cursor reaches the end of one. Reading moves the
 * cursor without growing the stream. m_length follows the highest bit written and decides how many
 * bytes the text form contains.
 */
#include "serialization/BitStream.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <stdexcept>

#include "foundation/Errors.h"
#include "foundation/text/Numbers.h"

namespace qorv {

BitStream::BitStream(std::string_view a_hexData) : BitStream() {
  SetEncodedString(a_hexData);
  // Decoding leaves the cursor after the last byte, so it is moved back for reading.
  SetPosition(0);
}

std::string BitStream::EncodedString() const {
  std::string text;
  // Rounds up to whole bytes: 9 bits need 2 bytes, or 4 digits. Decoding that text gives a length
  // of 16, since the filling bits count, too.
  const int32_t bytes = (m_length + 7) / 8;
  text.reserve(2 * static_cast<size_t>(bytes));
  for (int32_t i = 0; i < bytes; ++i) {
    text += fmt::format("{:02X}", m_blocks[i / c_bytesPerBlock][i % c_bytesPerBlock]);
  }
  return text;
}

void BitStream::SetEncodedString(std::string_view a_hexData) {
  if (a_hexData.size() % 2 != 0) throw std::invalid_argument("The text of a bit stream has an odd number of digits.");
  for (size_t i = 0; i < a_hexData.size(); i += 2) {
    uint32_t byte = 0;
    if (!TryParseHex(a_hexData.substr(i, 2), byte))
      throw std::invalid_argument("The text of a bit stream contains an invalid digit.");
    CurrentByte() = static_cast<uint8_t>(byte);
    Advance(8);
  }
  m_length = static_cast<int32_t>(a_hexData.size() * 4);
}

void BitStream::SetPosition(int32_t a_bitPos) {
  // Tests against the allocated blocks and not the length: with one block, 8191 is valid and 8192
  // throws.
  if (a_bitPos < 0 || static_cast<size_t>(a_bitPos / c_bitsPerBlock) >= m_blocks.size()) {
    throw IndexOutOfRange(fmt::format("Bit {} lies outside of the stream.", a_bitPos));
  }
  m_currentBlock = static_cast<size_t>(a_bitPos / c_bitsPerBlock);
  m_bitPos = a_bitPos % c_bitsPerBlock;
}

bool BitStream::ReadBit() {
  const bool state = CurrentByte() >> (m_bitPos % 8) & 1;
  ++m_bitPos;
  return state;
}

bool BitStream::ReadBit(int32_t a_bitPos) {
  SetPosition(a_bitPos);
  return ReadBit();
}

void BitStream::WriteBit(bool a_state) {
  // Position 10 lies in byte 1 and has the mask 1 << 2 = 4.
  const uint8_t mask = static_cast<uint8_t>(1 << (m_bitPos % 8));
  uint8_t& byte = CurrentByte();
  byte = a_state ? byte | mask : byte & ~mask;
  const int32_t position = static_cast<int32_t>(m_currentBlock) * c_bitsPerBlock + m_bitPos;
  // Overwriting an earlier bit must not shorten the stream.
  m_length = std::max(m_length, position + 1);
  Advance(1);
}

// The reference is valid until a block is added, which may move the others in memory.
uint8_t& BitStream::CurrentByte() {
  if (m_bitPos >= c_bitsPerBlock) throw IndexOutOfRange("The end of the block is reached.");
  return m_blocks[m_currentBlock][m_bitPos / 8];
}

void BitStream::Advance(int32_t a_bits) {
  m_bitPos += a_bits;
  CheckToEnlargeBuffer();
}

void BitStream::CheckToEnlargeBuffer() {
  if (m_bitPos < c_bitsPerBlock) return;
  m_blocks.emplace_back();
  m_currentBlock = m_blocks.size() - 1;
  m_bitPos = 0;
}

}  // namespace qorv
