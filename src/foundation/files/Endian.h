// Converts numbers and bytes between this machine's byte order and a requested one.
#pragma once

#include <algorithm>
#include <bit>
#include <concepts>
#include <cstdint>
#include <span>
#include <type_traits>

namespace qorv {

class Endian {
 public:
  template <std::integral T>
  static constexpr T Swap(bool a_requestLittleEndian, T a_data) {
    static_assert(sizeof(T) == 2 || sizeof(T) == 4 || sizeof(T) == 8);
    if (IsNative(a_requestLittleEndian)) return a_data;
    const auto data = static_cast<std::make_unsigned_t<T>>(a_data);
    if constexpr (sizeof(T) == 2) return static_cast<T>(__builtin_bswap16(data));
    if constexpr (sizeof(T) == 4) return static_cast<T>(__builtin_bswap32(data));
    return static_cast<T>(__builtin_bswap64(data));
  }
  // Reverses the bytes in place if the byte orders differ.
  static void Swap(bool a_requestLittleEndian, std::span<uint8_t> a_Data) {
    if (!IsNative(a_requestLittleEndian)) std::reverse(a_Data.begin(), a_Data.end());
  }

 private:
  static constexpr bool IsNative(bool a_isLittle) { return a_isLittle == (std::endian::native == std::endian::little); }
};

}  // namespace qorv
