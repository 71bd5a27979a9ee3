// A growing row of bits with a compact text form. The town's grid keeps in it which of its tiles hold a wall, one bit
// for each tile, and the game server gets the text.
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
  // Stands on the first bit. Throws when the text is damaged.
  explicit BitStream(std::string_view a_hexData);

  // Two upper-case hexadecimal digits for each byte; bit n is bit n mod 8 of its byte, counted from the lowest.
  std::string EncodedString() const;
  // Meant for a new stream. Reads small letters too.
  void SetEncodedString(std::string_view a_hexData);

  // Throws when the position lies behind the last block.
  void SetPosition(int32_t a_bitPos);
  // Bits that were never written are 0. Reading goes on to the end of the block only; behind it, it throws until
  // SetPosition is called.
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
