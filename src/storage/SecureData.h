// Keeps a value encrypted in memory, for example a balance or a session token. Each read decrypts it and each write
// encrypts it again. Converts implicitly to and from the plain type:
//
//   SecureInt lives = 3;
//   lives = lives - 1;
#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/text/Decimal.h"

namespace qorv {

// The part of SecureDataT that does not depend on T.
class SecureData {
 public:
  const std::optional<std::string>& EncodedData() const { return m_EncodedData; }
  void SetEncodedData(std::optional<std::string> a_bytes) { m_EncodedData = std::move(a_bytes); }

 protected:
  void SetBytes(std::string_view a_plain);
  std::optional<std::string> Bytes() const;  // tries the GLOBAL key, then the DEVICE key

  // Numbers are little-endian. Strings are preceded by their length.
  static std::string ToBytes(std::integral auto a_value) {
    std::string bytes;
    for (size_t i = 0; i < sizeof a_value; ++i) bytes += static_cast<char>(static_cast<uint64_t>(a_value) >> (8 * i));
    return bytes;
  }
  static std::string ToBytes(bool a_value) { return ToBytes(static_cast<uint8_t>(a_value)); }
  static std::string ToBytes(float a_value) { return ToBytes(std::bit_cast<uint32_t>(a_value)); }
  static std::string ToBytes(double a_value) { return ToBytes(std::bit_cast<uint64_t>(a_value)); }
  static std::string ToBytes(const Decimal& a_value);
  static std::string ToBytes(const std::string& a_value);

  // Return false if a_bytes is too short or invalid.
  template <std::integral T>
  static bool FromBytes(std::string_view a_bytes, T& a_value) {
    if (a_bytes.size() < sizeof(T)) return false;
    uint64_t bits = 0;
    for (size_t i = 0; i < sizeof(T); ++i) bits |= uint64_t{static_cast<uint8_t>(a_bytes[i])} << (8 * i);
    a_value = static_cast<T>(bits);
    return true;
  }
  static bool FromBytes(std::string_view a_bytes, float& a_value);
  static bool FromBytes(std::string_view a_bytes, double& a_value);
  static bool FromBytes(std::string_view a_bytes, Decimal& a_value);
  static bool FromBytes(std::string_view a_bytes, std::string& a_value);

 private:
  std::optional<std::string> m_EncodedData;
};

template <class T>
class SecureDataT : public SecureData {
 public:
  SecureDataT() : SecureDataT(T{}) {}
  SecureDataT(const T& a_Data) { SetData(a_Data); }

  // Returns std::nullopt if the value cannot be decrypted, and for an empty string.
  std::optional<T> GetData() const {
    const std::optional<std::string> bytes = Bytes();
    T value{};
    if (!bytes || !FromBytes(*bytes, value)) return std::nullopt;
    return value;
  }
  void SetData(const T& a_Data) { SetBytes(ToBytes(a_Data)); }
  T Data() const { return GetData().value_or(T{}); }
  operator T() const { return Data(); }
};

using SecureBool = SecureDataT<bool>;
using SecureInt = SecureDataT<int32_t>;
using SecureLong = SecureDataT<int64_t>;
using SecureFloat = SecureDataT<float>;
using SecureDouble = SecureDataT<double>;
using SecureDecimal = SecureDataT<Decimal>;
using SecureString = SecureDataT<std::string>;

}  // namespace qorv
