#include "foundation/math/Int32_Extension.h"

#include <cstring>

#include "foundation/Errors.h"
#include "foundation/files/Endian.h"

namespace qorv {

template <class Byte>
static Byte* FourBytes(std::span<Byte> a_bytes, int32_t a_offset) {
  if (a_offset < 0 || a_bytes.size() < size_t{4} + static_cast<size_t>(a_offset)) {
    throw IndexOutOfRange("No four bytes at " + std::to_string(a_offset));
  }
  return a_bytes.data() + a_offset;
}

void Int32_Extension::CopyToBytes(int32_t a_source, std::span<uint8_t> a_dest, int32_t a_offset) {
  const int32_t bytes = Endian::Swap(true, a_source);
  std::memcpy(FourBytes(a_dest, a_offset), &bytes, sizeof bytes);
}

int32_t Int32_Extension::IntAtOffset(std::span<const uint8_t> a_source, int32_t a_offset) {
  int32_t bytes;
  std::memcpy(&bytes, FourBytes(a_source, a_offset), sizeof bytes);
  return Endian::Swap(true, bytes);
}

}  // namespace qorv
