// A growing sequence of bits with a compact text form. The town's grid uses it to send the server which tiles have a
// wall, one bit per tile.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

class BitStream {
 public:
  static constexpr int32_t c_bytesPerBlock = 1024;
  static constexpr int32_t c_bitsPerBlock = 8 * c_bytesPerBlock;

  BitStream() : m_blocks(1) {}
  // The position is the first bit. Throws std::invalid_argument for an invalid text.
  explicit BitStream(std::string_view a_hexData);

  // Two upper-case hexadecimal digits per byte. Bit n is bit n % 8 of its byte, counted from the lowest.
  std::string EncodedString() const;
  // Only for a new stream. Accepts lower-case digits, too.
  void SetEncodedString(std::string_view a_hexData);

  // Throws IndexOutOfRange if the position is after the last block.
  void SetPosition(int32_t a_bitPos);
  // Bits that were never written are 0. Reading stops at the end of the current block: ReadBit() then throws
  // IndexOutOfRange until SetPosition is called.
  bool ReadBit();
  bool ReadBit(int32_t a_bitPos);
  void WriteBit(bool a_state);

 private:
  using Block = std::array<uint8_t, c_bytesPerBlock>;

  uint8_t& CurrentByte();
  void Advance(int32_t a_bits);
  void CheckToEnlargeBuffer();

  std::vector<Block> m_blocks;
  size_t m_currentBlock = 0;
  int32_t m_bitPos = 0;  // within the block
  int32_t m_length = 0;  // of the whole stream
};

}  // namespace qorv
